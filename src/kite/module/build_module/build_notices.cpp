#include "kite/kit/screen/gain.h"
#include "kite/manager/build/build_manager.h"
#include "kite/module/build_module/building_views.h"

namespace kite {
namespace {

// Shows the player each building that has just been finished.
class BuildNotices final : public BaseManager {
  void registerAll() override {
    on<BuildUpgrateNotify>([](auto& push) {
      using enum BuildUpgrateNotify::Reason;
      if (push.reason != Finished && push.reason != Bought) return;
      for (const auto& building : push.buildDatas) {
        if (building.lv < 1 || !BuildManager::getBuildingCfgById(building.id)) continue;
        // A breakthrough is no upgrade, and has a celebration of its own.
        if (building.lv == MaxLv && building.isTuPo != 0) continue;
        showGain({.title = getLang(building.lv == 1 ? "build_built" : "build_upgraded"),
                  .picture = buildingArt(building.type, building.lv, {104, 84}),
                  .text = buildingTitle(building)});
      }
    });
  }
};
const ManagerRow<BuildNotices> buildNoticesRow{Hears::Late};

}  // namespace
}  // namespace kite
