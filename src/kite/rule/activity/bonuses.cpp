#include "kite/rule/activity/bonuses.h"

#include "kite/rule/rates.h"

namespace kite::activity {
namespace {

constexpr std::int32_t marchForward = 12044, speedUpSale = 12052, mergeContest = 12127,
                       conversion = 12209;

std::int64_t rateOf(Cell cell) { return std::clamp<std::int64_t>(cell.number(), 0, 10000); }

}  // namespace

Cell whileRunning(const Running& running, std::int32_t id, std::string_view column) {
  const auto icon = running(id);
  if (!icon) return {};
  const ActivityState state{.icon = *icon};
  return state.table()[state.grade()][column];
}

std::optional<SalePrices> checkBuildSpeedSaleOFF(
    const Running& running, int tier, std::int64_t cost, double now,
    const std::function<double(double time)>& midnightBefore) {
  const Cell off = whileRunning(running, speedUpSale, "saleoff_" + std::to_string(tier));
  if (!off || cost <= 0) return {};
  const double day = std::ceil((now - midnightBefore(double(running(speedUpSale)->time1))) / 86400);
  if (tier > day) return {};
  const auto priceAt = [&](int end) { return part(cost, 10000 - rateOf(off[end]), Round::Down); };
  const auto highest = std::max<std::int64_t>(priceAt(1), 1);
  return SalePrices{std::min(priceAt(2), highest), highest};
}

std::int64_t getYWZQcost(const Running& running) {
  return std::max(rateOf(whileRunning(running, marchForward, "repairoff")[2]),
                  rateOf(whileRunning(running, mergeContest, "fuli_2")));
}

std::int64_t getAct12208CfgPerValue(const Running& running, Conversion type) {
  return whileRunning(running, conversion, "shuzhi" + std::to_string(int(type))).number();
}

}  // namespace kite::activity
