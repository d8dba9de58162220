#pragma once
#include <functional>
#include <optional>

#include "kite/rule/activity/state.h"

// What running activities change in other features. Rates are in 1/10000.
namespace kite::activity {

// The record of an activity that runs: the client's, or the server's for one player.
using Running = std::function<std::optional<ActIconInfo>(std::int32_t id)>;

// A column of the activity's table at its grade; an empty cell while it does not run.
Cell whileRunning(const Running& running, std::int32_t id, std::string_view column);

// Finishing a timer for gold costs something between these two prices.
struct SalePrices {
  std::int64_t lowest, highest;
};
constexpr int marchSaleTier = 2;
// Tier 1 to 5 of the sale begins on that day of the activity.
std::optional<SalePrices> checkBuildSpeedSaleOFF(
    const Running& running, int tier, std::int64_t cost, double now,
    const std::function<double(double time)>& midnightBefore);

// Off the gems that repairs cost.
std::int64_t getYWZQcost(const Running& running);

enum class Conversion : std::uint8_t { ResearchCost = 1, UpgradeCost = 4, ProductionSpeed = 5 };
std::int64_t getAct12208CfgPerValue(const Running& running, Conversion type);

}  // namespace kite::activity
