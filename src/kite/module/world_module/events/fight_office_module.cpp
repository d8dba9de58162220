/*
 * Shows the current reward box and the tasks of the current type, with a button to claim a reward
 * or go to a target. The state lives in FightOfficeManager: the page reads it anew when it is
 * built, taps send requests through it, and the answers named in registerAll refresh the window.
 * The way to a target goes through a search for the nearest fitting object on the world map.
 */
#include "kite/kit/screen/badges.h"
#include "kite/manager/campaign/fight_office_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/world_module/events/event_window.h"
#include "kite/module/world_module/map_rows.h"

namespace kite {
namespace {

using namespace engine;

FightOfficeManager& office() { return the<FightOfficeManager>(); }

// The object must have exactly the level of the task and belong to no zone. Camps whose hdType is
// 1 are left out, while objects without a row in the pirate table pass this test. If nothing fits,
// the tap does nothing.
void goToTarget(const FightOfficeCfg& task) {
  const auto type = task.zhangjie_id == task.Pirates ? GameDef::TROOP_PIRATE : GameDef::TROOP_RES;
  const auto pos = nearestOnWorldMap([&](const MapObjectRow& object) {
    const auto* pirate = config<HaiDaoCfg>().find(object.id);
    return object.type == type && object.lvl == task.dengji && object.wzzd == NoZone &&
           !(pirate && pirate->hdType == 1);
  });
  if (pos) visitTile(*pos);
}

NodeRef taskRow(const FightOfficeCfg& task) {
  const bool isCurrent = task.id == office().getCurFightId();
  if (isCurrent) office().isActivityByFightOfficeId(task.id);
  const auto state = office().getTaskState(task.id);
  InfoRow shown{
      .left = emblemIcon(task.zhangjie_id == task.Pirates ? "pirate-flag" : "mining"),
      .title =
          getLang(task.zhangjie_id == task.Pirates ? "office_pirates" : "office_mine", task.dengji),
      .under = smallRewards(task.reward)};
  if (isCurrent && state == 0) {
    // Two conditions give two lines, with the line break set only before the second.
    for (const auto& [unit, count] : task.condition)
      shown.text +=
          (shown.text.empty() ? "" : "\n") +
          getLang("office_own", itemThing(unit).name, costText(itemThing(unit).owned, count));
  }
  if (state == 0) {
    shown.right = brassIcon("padlock", 40);
  } else {
    // OfficeTaskTaken means that the reward has been taken, so it becomes Claim::Done.
    // OfficeTaskDone still waits for its claim and becomes Ready.
    const auto claim = state == OfficeTaskTaken  ? Claim::Done
                       : state == OfficeTaskDone ? Claim::Ready
                                                 : Claim::Unmet;
    // The lambdas copy the id and the task, because a tap comes after the page's local task list
    // is gone.
    shown.right = claimButton(claim, [id = task.id] { office().reqOfficeTakeTaskRewardReq(id); },
                              {.go = [task] { goToTarget(task); }});
  }
  return infoRow(shown);
}

NodeRef officePage() {
  Nodes parts;
  const auto tasks = office().getFightOfficeCfgByType(office().getCurTaskType());
  // Without a current box the row is left out. The box state is cast straight to Claim, so the
  // numbers of the two must agree.
  if (const auto* box = config<FOBaoXiangCfg>().find(office().getCurBoxId())) {
    const auto* needed = config<FightOfficeCfg>().find(box->task);
    parts.push_back(
        infoRow({.left = emblemIcon("open-treasure-chest"),
                 .title = getLang("office_box"),
                 .text = needed ? getLang("office_box_text", needed->dengji) : "",
                 .under = smallRewards(box->reward),
                 .right = claimButton(Claim(office().getBoxState(box->id)), [id = box->id] {
                   office().reqOfficeTakeBoxRewardReq(id);
                 })}));
  }
  parts.push_back(look::sectionHead(getLang("office_orders")));
  // Two passes put the tasks with a taken reward last and keep the order within each group: A
  // taken, B, C taken, D is shown as B, D, A, C.
  for (const bool isTaken : {false, true})
    for (const auto& task : tasks)
      if ((office().getTaskState(task.id) == OfficeTaskTaken) == isTaken)
        parts.push_back(taskRow(task));
  return pageOfRows(std::move(parts));
}

class FightOfficeModule final : public EventWindow {
 public:
  FightOfficeModule() : EventWindow("office_title", {{"office_title", scrollPage(officePage)}}) {}

 private:
  void registerAll() override {
    refreshOn<OfficeInfoRsp, OfficeTakeTaskRewardRsp, OfficeTakeBoxRewardRsp>();
  }
  void askServer() override { office().reqOfficeInfoReq(); }
  NodeRef header() override {
    return featureBanner("jade radar officer", "office_title", "office_text", "office_rules");
  }
};

const ModuleRow<FightOfficeModule, FightOfficeMod> table{{.number = 1214}};
const Waits<FightOfficeMod> waits{[] { return office().getWaitingRewards(); }};

}  // namespace
}  // namespace kite
