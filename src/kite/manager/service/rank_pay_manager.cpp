/*
 * Sets the icon anew after each of three reward events, going by the rewards that MainManager
 * holds and not by the event itself. The listeners share one priority so that MainManager has
 * taken in the event before they read its state. A claim also shows what was gained.
 */
#include "kite/event/service/task.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/main/main_icons_manager.h"
#include "kite/manager/main/main_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/service/task.h"

namespace kite {
namespace {

// Keeps an icon on the main screen while the daily pay of the military rank waits.
class RankPayManager final : public BaseManager {
  void registerAll() override {
    const Hearing afterMainManager{.priority = NORMAL_LEVEL};
    addEvent<RewardReminderInfoRsp>(showIcon, afterMainManager);
    addEvent<RewardReminderDrawNotify>(showIcon, afterMainManager);
    addEvent<RewardReminderDrawRsp>(
        [](auto& claim) {
          const auto* rank = RoleManager::getJunXianCfg(role().junXian);
          // Claims of other rewards arrive here as well, hence the check of the id. Without a
          // config for the rank no gain is shown, but the icon is still refreshed.
          if (rank && claim.id == GameDef::MOD_REWARDS_GRADE_ID)
            showGain(
                {.items = rank->jiangli, .text = getLang("rank_pay_prestige", rank->shengwang)});
          showIcon();
        },
        afterMainManager);
  }
  static void showIcon() {
    auto& icons = the<MainIconsManager>();
    // Removing and adding must use the same module name, or the icon would stay after the claim.
    if (!the<MainManager>().getRewardsObj().contains(GameDef::MOD_REWARDS_GRADE_ID))
      return icons.cleanIcon(typeName<GradeRewardMod>());
    icons.addIcon({.name = "task_rankPayIcon",
                   .icon = "rank-3",
                   .place = MainPlace::Side,
                   .order = 35,
                   .badge = [] { return 1; },
                   .moduleName = std::string(typeName<GradeRewardMod>())});
  }
};
const ManagerRow<RankPayManager> rankPayManagerRow;

}  // namespace
}  // namespace kite
