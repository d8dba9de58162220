#pragma once
#include "kite/rule/activity/state.h"

namespace kite::activity {

// The enemy islands of the bombing run. Their rows come first in the detail, with the hit points
// that are left as value.
constexpr int raidIslands = 5;
constexpr std::int32_t islandRow(int island) { return 100 + island; }

struct RaidIsland {
  std::int64_t left = 0, full = 0;
};
std::vector<RaidIsland> raidIslandsOf(const ActivityState& state);  // full ones without a row

}  // namespace kite::activity
