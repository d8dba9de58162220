/*
 * Turns a breakthrough message into a celebration: it looks up the building type and hands its
 * picture at the last level, its name and any text on what it unlocks to the shared helper.
 */
#include "kite/event/build/build.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/build/build_manager.h"
#include "kite/module/build_module/build_details.h"
#include "kite/module/build_module/building_views.h"
#include "kite/module/celebration.h"

namespace kite {
namespace {

// A building that can rise beyond what was its last level.
const auto brokenThrough =
    celebration<BuildTuPoSuccessMod>([](auto& mod) -> std::optional<Celebration> {
      constexpr int gold = 5;
      const auto* type = BuildManager::getBuildingTypeCfg(mod.buildType);
      // A type without a config row gives an empty result, since the name and the picture are read
      // from that row.
      if (!type) return {};
      const auto unlocked = unlocksText(mod.buildType, {});
      return Celebration{
          .quality = gold,
          .picture = buildingArt(type->id, MaxLv, {460, 420}),
          .title = getLang("build_tupo_title"),
          .name = getLang(type->name),
          .text = getLang("build_tupo_text", MaxLv) + (unlocked.empty() ? "" : "\n" + unlocked)};
    });

}  // namespace
}  // namespace kite
