/*
 * Follows a link from its id to an action. The row in linkconfig names the kind of link and holds
 * default parameters; gotoLink finds the function for that kind and calls it with the row's
 * parameters and those that apply this time. Links arrive by direct call or through
 * guide_goto_link_event, and both take the same path.
 */
#include "kite/manager/main/link_manager.h"

#include "engine/log.h"
#include "kite/event/main/guide.h"
#include "kite/event/world/scene.h"
#include "kite/kit/screen/jump.h"
#include "kite/kit/text/typed_text.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/corps/joining.h"
#include "kite/message/main/notices.h"

namespace kite {
namespace {

// The window comes from the row even when the caller brings parameters, so a caller can change
// what the window receives but not which one opens.
void linkOpenModule(const LinkParams& row, const LinkParams& given) {
  openByName(row.module, {given.data.begin(), given.data.end()});
}

void linkReqJoinTeam(const LinkParams&, const LinkParams& given) {
  const auto fields = getStringSplit(given.team, "#");
  // Exactly two fields are required, and the first is the corps id: "1042#x" leads to corps 1042.
  // Other text does nothing.
  if (fields.size() != 2) return;
  const std::int64_t corpsId = std::atoll(fields.front().c_str());
  // Only a player without a corps gets its details; a member gets a tip, which differs for their
  // own corps.
  if (!the<RoleManager>().isInGroup()) return void(request(CorpsDetailReq{corpsId}));
  showTip(role().junTuanId == corpsId ? "team_1229" : "codeWord_45");
}

void linkFindNpc(const LinkParams&, const LinkParams& given) {
  dispatchEvent(EventName::MAP_FIND_WAY_TO_OBJ{
      .worldId = given.sceneId, .toObjId = given.npcId, .selectData = given.npcId});
}

void linkFindPos(const LinkParams&, const LinkParams& given) {
  dispatchEvent(EventName::MAP_FIND_WAY_TO_OBJ{
      .worldId = given.sceneId, .worldPt = given.tarPos, .selectData = given.selectData});
}

void linkStartGuide(const LinkParams&, const LinkParams& given) {
  dispatchEvent(EventName::ADD_GUIDE{given.guideId, given.step});
}

void linkReqCheckGoods(const LinkParams&, const LinkParams& given) {
  request(CGCheckADGoodsReq{given.sId});
}

}  // namespace

void LinkManager::registerAll() {
  on<EventName::guide_goto_link_event>([](auto& link) { gotoLink(link.id, link.data); });
}

void LinkManager::gotoLink(std::int32_t id, const std::optional<LinkParams>& params) {
  // The names must match the table's func column exactly, and a new kind of link needs an entry
  // here.
  static const std::map<std::string, void (*)(const LinkParams& row, const LinkParams& given)>
      kinds = {{"OpenModule", linkOpenModule}, {"ReqJoinTeam", linkReqJoinTeam},
               {"FindNpc", linkFindNpc},       {"FindPos", linkFindPos},
               {"StartGuide", linkStartGuide}, {"ReqCheckGoods", linkReqCheckGoods}};
  engine::logRoutine("goto link id = " + std::to_string(id) + " link");
  const auto* row = config<linkconfig>().find(id);
  // The row is tested first, as func is read through it. A kind that passes is sure to be found by
  // at() below.
  if (!row || !kinds.contains(row->func))
    return engine::logLine("Link " + std::to_string(id) + " leads nowhere");
  // Given parameters replace the row's as a whole. A caller who fills in npcId alone doesn't get
  // the row's sceneId.
  kinds.at(row->func)(row->params, params.value_or(row->params));
}

const ManagerRow<LinkManager> linkManagerRow;

}  // namespace kite
