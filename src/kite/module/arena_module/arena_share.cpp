#include "kite/module/arena_module/arena_share.h"

#include "kite/kit/edition.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/role/ids.h"

namespace kite {
namespace {

constexpr int SHARE_TYPE_11 = 11, SHARE_TYPE_12 = 12, SHARE_TYPE_24 = 24, SHARE_TYPE_25 = 25;
constexpr std::int32_t payloadMessage = 2;

// A separator in a name would shift all fields behind it.
std::string asField(std::string name) {
  std::ranges::replace_if(name, [](char sign) { return std::string_view("#|<>").find(sign) != std::string_view::npos; }, ' ');
  return name;
}

}  // namespace

// The four opening texts begin with the "#" that ends the report id.
std::string arenaReportSpan(const ArenaLink& link) {
  const bool isArena = link.readType == ArenaReport, attackerWon = link.result == 1;
  const auto name = asField(link.opponent);
  const auto text = link.sharerAttacked
                        ? getLang(isArena ? "arena_1038" : "fair_42") + name +
                              getLang(attackerWon ? "arena_1036" : "arena_1037")
                        : getLang(isArena ? "arena_1041" : "fair_43") + name + getLang("arena_1042") +
                              getLang(attackerWon ? "arena_1039" : "arena_1040");
  return formatText("<z>3#%s#%s%s#%s</z>", link.sharerId, link.reportId, text, link.readType);
}

EventName::SHARE arenaShareMessage(const ArenaReportDetail& report, std::int32_t readType) {
  const auto own = the<RoleManager>().getRoleId();
  const bool attacked = report.atkerId == own;
  const auto& name = attacked ? report.defName : report.atkerName;
  if (!isAbroad() || isJapan()) {
    return {.message = arenaReportSpan({own, report.id, attacked, name, report.result, readType}),
            .type = isAbroad() ? payloadMessage : 0};
  }
  const int type = readType == ArenaReport ? (attacked ? SHARE_TYPE_11 : SHARE_TYPE_12)
                                           : (attacked ? SHARE_TYPE_24 : SHARE_TYPE_25);
  const auto opponentId = attacked ? report.defId : report.atkerId;
  const auto opponent = isConfiguredId(opponentId) ? "\\" + std::to_string(opponentId) : asField(name);
  return {.message = formatText("%s|%s|%s|%s|%s|%s", type, own, report.id, opponent, report.result, readType),
          .type = payloadMessage};
}

}  // namespace kite
