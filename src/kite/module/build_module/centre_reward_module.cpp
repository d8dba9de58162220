/*
 * Shows the reward for the level that the role manager names, and requests it by that level. The
 * button doesn't close the window; the draw messages refresh it, and the sheet is then built for
 * the level named next, or is null if that one has no reward row.
 */
#include "kite/event/build/centre_reward.h"
#include "kite/game/open_requests.h"
#include "kite/kit/parts/rewards.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/build/centre_reward.h"
#include "kite/message/main/main.h"
#include "kite/module/build_module/building_views.h"
#include "kite/module/data_window.h"
#include "kite/module/sheet_window.h"
#include "kite/rule/build/build.h"
#include "kite/rule/build/centre_reward.h"

namespace kite {
namespace {

using namespace engine;

// The reward for one level of the command center. It closes when no further one waits.
NodeRef rewardSheet(const CentreRewardMod&) {
  const auto level = the<RoleManager>().getCmdCenterRewardId();
  const auto* reward = config<ZHZXjiangliCfg>().find(level);
  if (!reward) return nullptr;
  // The level is captured by value, so a press claims the reward on show even if the manager has
  // moved on since.
  const auto claim = [level] {
    requestOnce<RewardReminderDrawRsp>(CmdCenterRewardReq{level}, level);
  };
  return sheet({row({buildingArt(ControlCentreType, level, {260, 190})}),
                centred(getLang("build_rewardText", level), look::bodyText(21)),
                rewards(reward->jiangli, {.side = 96, .gap = 0, .names = true}),
                row({wideButton("common_10001", claim, look::ButtonKind::Green)})});
}

const auto centreReward = sheetWindow<CentreRewardMod>(
    {.title = "build_rewardTitle",
     .content = rewardSheet,
     .refreshOn = messages<RewardReminderDrawRsp, RewardReminderDrawNotify>()});

}  // namespace
}  // namespace kite
