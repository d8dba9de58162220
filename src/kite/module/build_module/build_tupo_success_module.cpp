#include "kite/event/build/build.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/build/build_manager.h"
#include "kite/module/build_module/building_views.h"
#include "kite/module/celebration.h"
#include "kite/rule/armory/armory.h"

namespace kite {
namespace {

// The units that a factory can make from now on.
std::string newUnits(std::int32_t buildType) {
  std::string names;
  for (const auto& unit : config<WuQiCfg>()) {
    if (unit.index == 0 || unit.shifoutupo != 1) continue;
    const auto* factory = config<JianZhuCfg>().find(factoryIds[unit.leixing - 1]);
    if (factory && factory->type == buildType)
      names += (names.empty() ? "" : ", ") + getLang(unit.name);
  }
  return names.empty() ? "" : "\n" + getLang("build_opens", names);
}

// A building that can rise beyond what was its last level.
const auto brokenThrough =
    celebration<BuildTuPoSuccessMod>([](auto& mod) -> std::optional<Celebration> {
      constexpr int gold = 5;
      const auto* type = BuildManager::getBuildingTypeCfg(mod.buildType);
      if (!type) return {};
      return Celebration{.quality = gold,
                         .picture = buildingArt(type->id, MaxLv, {460, 420}),
                         .title = getLang("build_tupo_title"),
                         .name = getLang(type->name),
                         .text = getLang("build_tupo_text", MaxLv) + newUnits(mod.buildType)};
    });

}  // namespace
}  // namespace kite
