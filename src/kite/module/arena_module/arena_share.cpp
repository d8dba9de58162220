#include "kite/module/arena_module/arena_share.h"

#include "kite/manager/arena/arena_manager.h"
#include "kite/manager/chat/chat_links.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/role/ids.h"

namespace kite {

SharePayload arenaSharePayload(const ArenaReportDetail& report, std::int32_t readType) {
  using namespace GameDef;
  const auto own = the<RoleManager>().getRoleId();
  const bool attacked = report.atkerId == own;
  const auto type = readType == ArenaReport ? (attacked ? SHARE_TYPE_11 : SHARE_TYPE_12)
                                            : (attacked ? SHARE_TYPE_24 : SHARE_TYPE_25);
  auto opponent = attacked ? report.defName : report.atkerName;
  // A robot travels as its id, so that each reader sees its name in their own language.
  if (attacked && isConfiguredId(report.defId)) opponent = "\\" + std::to_string(report.defId);
  return {type, {own, report.id, opponent, report.result, readType}};
}

// The fields of the link: kind 3, the sharer, the report, the visible text, the read type.
static const ChatLinkRow reportLink{'z', 3, [](const ChatLink& link) {
                                      the<ArenaManager>().reqArenaShareReportReq(
                                          link.id(2), link.id(3), link.value(5));
                                    }};

}  // namespace kite
