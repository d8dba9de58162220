/*
 * Works out what running activities take off prices or add to chances. The functions ask the given
 * Running for an activity's record, and most read a table column through whileRunning, which
 * yields an empty cell when there is no record. Because the caller passes in Running, the same
 * rules serve different sources of records.
 */
#include "kite/rule/activity/bonuses.h"

#include "kite/rule/activity/special/ids.h"
#include "kite/rule/rates.h"

namespace kite::activity {
namespace {

using namespace GameDef;

// Kept between nothing and the whole, so a discount can neither raise a price nor push it below
// zero.
std::int64_t rateOf(Cell cell) { return std::clamp<std::int64_t>(cell.number(), 0, 10000); }

}  // namespace

Cell whileRunning(const Running& running, std::int32_t id, std::string_view column) {
  const auto icon = running(id);
  if (!icon) return {};
  return ActivityState{.icon = *icon}.cell(column);
}

std::optional<SalePrices> checkBuildSpeedSaleOFF(
    const Running& running, int tier, std::int64_t cost, double now,
    const std::function<double(double time)>& midnightBefore) {
  const Cell off = whileRunning(running, YYHD_YINLI_SHICHANG, "saleoff_" + std::to_string(tier));
  if (!off || cost <= 0) return {};
  // Days change at midnight, not at the hour of the start. For a start at 10:00, 15:00 the same
  // day gives 0.625, rounded up to day 1, and 1:00 the next night is day 2. The record exists
  // here, because an empty cell has returned above.
  const double day =
      std::ceil((now - midnightBefore(double(running(YYHD_YINLI_SHICHANG)->time1))) / 86400);
  if (tier > day) return {};
  const auto priceAt = [&](int end) { return part(cost, 10000 - rateOf(off[end]), Round::Down); };
  // A cost of 200 with rates of 1000 and 5000 gives 180 as the highest price and 100 as the
  // lowest. The highest is at least 1, and the lowest never exceeds it.
  const auto highest = std::max<std::int64_t>(priceAt(1), 1);
  return SalePrices{std::min(priceAt(2), highest), highest};
}

std::int64_t getYWZQcost(const Running& running) {
  // The larger discount wins; they are not added up. Rates of 2000 and 3000 give 3000.
  return std::max(rateOf(whileRunning(running, YYHD_MARCH_FORWARD, "repairoff")[2]),
                  rateOf(whileRunning(running, YYHD_ACT_12127_ID, "fuli_2")));
}

std::int64_t getAct12208CfgPerValue(const Running& running, Conversion type) {
  // The enum's number is part of the column name, so PartShift reads "shuzhi3" and renumbering
  // would read other columns.
  return whileRunning(running, YYHD_ACT_12209_ID, "shuzhi" + std::to_string(int(type))).number();
}

std::int64_t shiftPrice(const Running& running, const PJzhuanhuanCfg& row) {
  const auto discount = getAct12208CfgPerValue(running, Conversion::PartShift);
  // Fractions count against the player: 99 gold at a discount of 1500 is 84.15, so 85.
  return part(row.gold, 10000 - discount, Round::Up);
}

std::int64_t commandDiscount(const Running& running) {
  return rateOf(whileRunning(running, YYHD_COMMANDER_UPGRADE, "tongshuai"));
}

std::int32_t carrierBonus(const Running& running, bool hasBuff, std::int32_t grade) {
  const auto icon = running(YYHD_ACT_12181_ID);
  if (!icon && !hasBuff) return 0;
  // With only the buff there is no record, so one with just the id stands in to find the row.
  const ActivityState state{.icon = icon.value_or(ActIconInfo{.id = YYHD_ACT_12181_ID})};
  const Cell row = state.row(), next = row.at("huandai_", grade + 1);
  // Grade 3 reads "huandai_4", and falls back to "huandai_3" if that cell is empty.
  return (next ? next : row.at("huandai_", grade)).id();
}

bool arePartsSafe(const Running& running) { return running(YYHD_PARTS_EVOLVE_ID).has_value(); }

// Depends on the same activity as arePartsSafe, so both begin and end together.
std::int64_t gemsGivenBack(const Running& running) {
  return rateOf(whileRunning(running, YYHD_PARTS_EVOLVE_ID, "jiansun"));
}

}  // namespace kite::activity
