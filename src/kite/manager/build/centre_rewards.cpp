/*
 * Follows the reward for the command center through three messages and redraws its icon.
 * RoleManager holds the reward that waits, `_claimed` the level up to which none does, and
 * nextCentreReward finds the next one from that and the current level.
 */
#include "kite/rule/build/centre_reward.h"

#include "kite/event/build/centre_reward.h"
#include "kite/kit/screen/gain.h"
#include "kite/manager/build/build_manager.h"
#include "kite/manager/main/main_icons_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/main/main.h"

namespace kite {
namespace {

using GameDef::MOD_REWARDS_CENTER_ID;

// Keeps an icon on the main screen while a reward for the level of the command center waits.
class CentreRewards final : public BaseManager {
  void registerAll() override {
    // The handlers read what other managers keep, so their place in the order of listeners
    // matters.
    const Hearing afterMainManager{.priority = NORMAL_LEVEL};
    addEvent<RewardReminderInfoRsp>(
        [this] {
          // If nothing waits, all up to the current level counts as claimed: at level 12 this
          // becomes 12.
          if (waiting() == 0) *_claimed = the<BuildManager>().getControlCenterLv();
          showIcon();
        },
        afterMainManager);
    addEvent<RewardReminderDrawNotify>(
        [this](auto& push) {
          // Only fills a gap; a reward that already waits isn't replaced.
          if (push.id == MOD_REWARDS_CENTER_ID && waiting() == 0) showNext();
        },
        afterMainManager);
    addEvent<RewardReminderDrawRsp>(
        [this](auto& claim) {
          // Past this test waiting() still names the reward just claimed. It must go into
          // `_claimed` before showNext sets another.
          if (claim.id != MOD_REWARDS_CENTER_ID) return;
          *_claimed = waiting();
          showReceived();
          showNext();
        },
        afterMainManager);
  }
  static std::int32_t waiting() { return the<RoleManager>().getCmdCenterRewardId(); }
  void showNext() {
    the<RoleManager>().setCmdCenterRewardId(
        nextCentreReward(*_claimed, the<BuildManager>().getControlCenterLv()));
    showIcon();
  }
  static void showIcon() {
    auto& icons = the<MainIconsManager>();
    if (waiting() == 0) return icons.cleanIcon(typeName<CentreRewardMod>());
    icons.addIcon({.name = "build_rewardIcon",
                   .icon = "capitol",
                   .place = MainPlace::Side,
                   .order = 36,
                   .badge = [] { return 1; },
                   .moduleName = std::string(typeName<CentreRewardMod>())});
  }

  PerLogin<std::int32_t> _claimed{this};  // no reward up to this level waits anymore
};
const ManagerRow<CentreRewards> centreRewardsRow;

}  // namespace
}  // namespace kite
