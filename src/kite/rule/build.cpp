/*
 * Works out what a building's next level takes by formula: the type's row gives the amounts for
 * level 2, and growth compounds them from there. freeSeconds and awaitsBreakThrough go through
 * nextStep to buildStep, so its level limit also decides whether a breakthrough is waiting.
 */
#include "kite/rule/build.h"

#include <cmath>

#include "kite/rule/item.h"
#include "kite/rule/role.h"

namespace kite {
namespace {

// Two digits and noughts, as people would write such tables.
std::int64_t grown(std::int64_t first, std::int32_t growth, std::int32_t steps) {
  const double value = double(first) * std::pow(growth / 100.0, steps);
  if (value < 100) return std::llround(value);
  // The unit is a tenth of the value's leading power of ten, which leaves two digits: 1234 gives
  // unit 100 and becomes 1200.
  const double unit = std::pow(10, std::floor(std::log10(value)) - 1);
  return std::llround(std::round(value / unit) * unit);
}

}  // namespace

std::optional<BuildStep> buildStep(std::int32_t type, std::int32_t lv) {
  const auto* row = config<JianZhuShengJiCfg>().find(type);
  // tupo adds levels beyond MaxLv; with 0 the type ends there, and nextStep then finds nothing.
  if (!row || lv < 1 || lv > MaxLv + row->tupo) return {};
  BuildStep step{.lv = lv,
                 .time = grown(row->time, row->growth, lv - 2),
                 .free_time = 30,
                 .speed = row->speed * lv};
  const bool leads = type == ControlCentreType;
  // Level 1 has no level condition. The control centre follows the player's level, since it cannot
  // wait for itself.
  if (lv > 1) step.needs.push_back({NeedKind::Level, leads ? PlayerLevel : ControlCentre, lv});
  const auto cost = [&](std::int32_t item, std::int64_t first) {
    if (first > 0)
      step.needs.push_back({NeedKind::Resource, item, grown(first, row->costGrowth, lv - 2)});
  };
  cost(GameDef::ITEM_GEM, row->gem);
  cost(GameDef::ITEM_IRON, row->iron);
  cost(GameDef::ITEM_PETROLEUM, row->petroleum);
  cost(GameDef::ITEM_COPPER, row->copper);
  cost(GameDef::ITEM_SILICON, row->silicon);
  return step;
}

std::optional<BuildStep> nextStep(const BuildingRecord& building) {
  return buildStep(building.type, building.lv + 1);
}

std::int64_t freeSeconds(const BuildingRecord& building, std::int64_t vip) {
  const auto step = nextStep(building);
  return (step ? step->free_time : 0) + vipGives(vip, 17);
}

bool awaitsBreakThrough(const BuildingRecord& building) {
  // A next step exists at MaxLv only if the type's tupo is above 0.
  return building.lv == MaxLv && building.isTuPo != Done && nextStep(building);
}

bool isBusy(const BuildingRecord& building) {
  return building.leftTime.sent != 0 || building.isTuPo == Running;
}

bool mineAllowed(std::int32_t controlCentre, int owned) { return controlCentre > 3 || owned < 2; }

std::int64_t queuePrice(std::int64_t bought) {
  return commonCfg(bought <= 0 ? "first_cost" : "sec_cost");
}

}  // namespace kite
