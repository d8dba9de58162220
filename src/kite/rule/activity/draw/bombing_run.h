#pragma once
#include "kite/rule/activity/state.h"

namespace kite::activity {

// The enemy islands of the bombing run. The first rows of the detail are theirs, in order, with the
// hit points that are left as value. Those of the goals follow.
constexpr int raidIslands = 5;

struct RaidIsland {
  std::int64_t left = 0, full = 0;
};
std::vector<RaidIsland> raidIslandsOf(const ActivityState& state);  // full ones without a row

}  // namespace kite::activity
