/*
 * Two reward dialogs, drawn from configured data and settled by answers from the server. The first
 * lists what the player's military rank pays, sends a claim for it and closes when the answer to
 * its own request arrives. The second asks for the state of one activity as it loads, and that
 * state decides what its single button says and does: claim the reward, or lead on to the team
 * window.
 */
#include "kite/event/service/task.h"
#include "kite/game/answers.h"
#include "kite/kit/parts/rewards.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/main/main_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/dialog_module.h"
#include "kite/module/showcase.h"
#include "kite/rule/activity/ids.h"
#include "kite/rule/common.h"
#include "kite/rule/service/task.h"

namespace kite {
namespace {

using namespace engine;

// The daily pay of the player's military rank.
class GradeRewardModule final : public DialogModule {
  NodeRef initUI() override {
    setTitle(getLang("commander_10042"));
    // A rank without a row still gives a full dialog: no pay, the name "common_none" and a
    // prestige of 0.
    const auto* rank = RoleManager::getJunXianCfg(role().junXian);
    auto pay = rank ? rank->jiangli : std::vector<ItemCount>();
    // Works on a copy of the pay, so the configured row keeps its zero entries and only the
    // drawing leaves them out.
    std::erase_if(pay, [](const ItemCount& item) { return item.count == 0; });
    const auto name = getLang(rank ? rank->name : "common_none");
    return sheet(
        {row({brassIcon("rank-3", 96)}),
         centred(getLang("commander_10017", name), look::bodyText(21)),
         rewards(pay, {.side = 96, .gap = 0, .names = true}),
         note(getLang("rank_pay_prestige", rank ? rank->shengwang : 0)),
         row({wideButton(
             "common_10001",
             [] { the<MainManager>().reqRewardReminderDrawReq(GameDef::MOD_REWARDS_GRADE_ID); },
             look::ButtonKind::Green)})});
  }
  void registerAll() override {
    on<RewardReminderDrawRsp>(ifAskedHere([this] { close(); }));
  }
};
const ModuleRow<GradeRewardModule, GradeRewardMod> gradeRow;

// The reward for joining a corps. Until it is earned, its button leads to the corps.
class JoinTeamModule final : public DialogModule {
  static constexpr std::int32_t activityId = GameDef::ACTIVITY_JOINTEAM_ID;

  NodeRef initUI() override {
    setTitle(getLang("team_1153"));
    Nodes benefits;
    for (const char* key : {"joinTeam_help", "joinTeam_research", "joinTeam_shop", "joinTeam_wars"})
      benefits.push_back(condition(getLang(key), true));
    return sheet({presented(5, brassIcon("allied-star", 140), getLang("joinTeam_heading")),
                  inColumns(std::move(benefits), 2), note(getLang("team_1154")),
                  rewards(commonItems("juntuan_award"), {.side = 88, .gap = 0, .names = true}),
                  row({_button})});
  }
  // The button can be wrong until the activity info is in; ActInfoRsp is on the refresh list, so
  // its arrival redraws it.
  void doLoad() override {
    the<ActivityManager>().reqActInfoReq(activityId);
    DialogModule::doLoad();
  }
  void registerAll() override {
    refreshOn<ActInfoRsp>();
    on<ActRewardDrawRsp>([this](auto& claim) {
      // The answer carries an activity id, and one for another activity must leave this dialog
      // open.
      if (claim.id == activityId) close();
    });
  }
  void doRefresh() override {
    const auto now = status();
    _button->setText(getLang(now == ActClaimable ? "common_10014"
                             : now == ActClaimed ? "common_10002"
                                                 : "team_1152"));
    _button->setKind(now == ActUnmet ? look::ButtonKind::Yellow : look::ButtonKind::Green);
    _button->setGray(now == ActClaimed);
  }
  // Reads the first detail only. With no info yet, or with an empty list, it gives ActUnmet, so
  // the button leads to the corps until the info arrives.
  static std::int32_t status() {
    const auto* detail = the<ActivityManager>().getActivityDetailInfo(activityId);
    return detail && !detail->detailList.empty() ? detail->detailList.front().status : ActUnmet;
  }
  // Reads the status again at the tap, so the choice follows the newest info and not the label
  // last drawn.
  void press() {
    if (status() == ActClaimable) {
      the<ActivityManager>().reqActRewardDrawReq(activityId, 1);
    } else {
      close();
      the<ModuleManager>().open("TeamMod");
    }
  }

  // Made together with the object, because initUI places this node and doRefresh later restyles
  // the same one.
  const Ref<look::Button> _button = wideButton("team_1152", [this] { press(); });
};
const ModuleRow<JoinTeamModule, JoinTeamMod> joinRow{{.number = 709}};

}  // namespace
}  // namespace kite
