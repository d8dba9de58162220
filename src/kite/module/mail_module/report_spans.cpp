#include "kite/module/mail_module/report_spans.h"

#include "kite/manager/role/role_manager.h"
#include "kite/module/world_module/map_kinds.h"
#include "kite/rule/chat/markup.h"
#include "kite/rule/role/ids.h"

namespace kite {
namespace {

using std::to_string;

// An object goes by its id behind a backslash, so that each reader names it in their own language.
std::string nameField(std::int64_t id, const std::string& name) {
  return isConfiguredId(id) ? "\\" + to_string(id) : name;
}

}  // namespace

std::string reportSpan(const FightReportDetail& r, std::int64_t viewer) {
  const auto own = the<RoleManager>().getRoleId();
  const auto loss = formatNumber(double(r.zhansun)), merit = formatNumber(double(r.exploit));
  const auto id = to_string(r.id), type = to_string(r.type);
  const auto atkId = to_string(r.atkId), defId = to_string(r.defId);
  const auto attacker = nameField(r.atkId, r.atkName), defender = nameField(r.defId, r.defName);
  const auto field = nameField(r.battleFieldId, r.battleFieldName);
  const auto ofOthers = [&](bool forAttacker, bool withMerit) {
    std::vector<SpanValue> fields{forAttacker ? "4" : "5",
                                  forAttacker ? atkId : defId,
                                  id,
                                  defender,
                                  attacker,
                                  type,
                                  field,
                                  r.defJTName,
                                  r.atkJTName,
                                  loss,
                                  forAttacker ? defId : atkId};
    if (withMerit) fields.push_back(merit);
    return markupSpan('z', fields);
  };

  if (viewer != 0 && viewer != own)
    return viewer == r.atkId   ? ofOthers(true, false)
           : viewer == r.defId ? ofOthers(false, true)
                               : "";
  if (r.atkId == own)
    return markupSpan('z',
                      {"1", atkId, id, defender, type, field, r.defJTName, loss, defId, "", ""});
  if (r.defId == own)
    return markupSpan('z',
                      {"2", defId, id, attacker, type, field, r.atkJTName, loss, atkId, merit, ""});
  const bool isOurs = the<RoleManager>().getGroupName() == r.atkJTName;
  return ofOthers(isOurs, isOurs);
}

std::string reportSpan(const ScoutReportDetail& report) {
  return markupSpan('x', {"1", to_string(the<RoleManager>().getRoleId()), to_string(report.id),
                          nameField(report.targetId, report.name), to_string(report.lv),
                          tileText(report.pos), to_string(report.type)});
}

}  // namespace kite
