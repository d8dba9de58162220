#pragma once
#include "kite/rule/activity/collect/ids.h"
#include "kite/rule/activity/descriptor.h"

// What players bring home from the world map: the deep-sea treasure, the camp food, and the
// collection with its exchange.
namespace kite::activity {

enum TreasureClaim : std::int32_t { CombineMap = 1, AppraiseMap };

// The camp has three places at the fire, with the rows 1 to 3. Food n is made by claiming 10 + n.
constexpr std::int32_t cookingPlaces = 3, cookingClaim = 10;
struct CampFood {
  std::int32_t item = 0;
  std::int64_t seconds = 0;
  std::vector<ItemCount> materials;
};
std::vector<CampFood> campFoods(const ActivityState& state);

}  // namespace kite::activity
