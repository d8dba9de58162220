#pragma once
#include <functional>
#include <optional>

#include "kite/config/armory/weapon_part.h"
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
// Tier 1 to 6 of the sale begins on that day of the activity.
std::optional<SalePrices> checkBuildSpeedSaleOFF(
    const Running& running, int tier, std::int64_t cost, double now,
    const std::function<double(double time)>& midnightBefore);

// The discount on the gems that repairs cost.
std::int64_t getYWZQcost(const Running& running);

enum class Conversion : std::uint8_t {
  ResearchCost = 1,
  ResearchSpeed,
  PartShift,
  UpgradeCost,
  ProductionSpeed
};
std::int64_t getAct12208CfgPerValue(const Running& running, Conversion type);
// The gold that it takes to pass a part's levels on to another.
std::int64_t shiftPrice(const Running& running, const PJzhuanhuanCfg& row);

// The discount on the books for the commander's command.
std::int64_t commandDiscount(const Running& running);
// Added to the chance that a carrier reaches the grade after this one, during the activity or while
// the player has the buff of this coverage type.
constexpr std::int32_t HUAN_DAI_BUFF_ID = 206;
std::int32_t carrierBonus(const Running& running, bool hasBuff, std::int32_t grade);
// While parts are safe, modifying them costs no levels, and a failed strengthening gives back this
// rate of its gems.
bool arePartsSafe(const Running& running);
std::int64_t gemsGivenBack(const Running& running);

}  // namespace kite::activity
