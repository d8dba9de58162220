#pragma once
#include <cstdint>
#include <functional>
#include <optional>

#include "kite/config/role/role.h"
#include "kite/message/role/role.h"

// The prosperity of a base: what its levels take, and what lost points cost.
namespace kite {

// Returns the highest level among the buildings of a type.
using BuildingLevel = std::function<std::int64_t(std::int32_t type)>;
bool canActivateProsperity(std::int32_t level, const Role& role, const BuildingLevel& buildings);

// The troops that the player leads follow the level which the value reaches, within the activated
// one.
void setProsperity(Role& role, std::int64_t value, std::int64_t activated);
void gainProsperity(Role& role, std::int64_t points);   // for good
inline constexpr std::int64_t prosperityOfLevel = 100;  // from each level of a building

// What brings lost prosperity back, for gems or for gold. A ruin only stops being one.
struct Recovery {
  std::int64_t points = 0;
  std::int64_t gems = 0, gold = 0;
  bool isRuin = false;
};
Recovery recovery(std::int64_t value, std::int64_t most, std::int64_t repaired);
std::int64_t repairPrice(std::int64_t points, double each);  // started units count in full

// The next purchase after so many; the last price holds once more, then there is none.
std::optional<NengLiangCfg> energyOffer(std::int64_t bought);
std::int32_t energyPurchases(const Role& role);  // that the VIP level allows in a day
std::int64_t energySeconds();                    // until one point comes back by itself

}  // namespace kite
