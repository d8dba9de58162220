#pragma once
#include "kite/rule/activity/state.h"
#include "kite/rule/chests.h"

namespace kite::activity {

constexpr std::int32_t adjutantChests = 12103, medalChests = 12114, grandChests = 12139,
                       fleetChests = 12190;

// The gifts that the draws from one of three chests earn. Each chest has its points in the
// parameter of its number, and how many gifts were claimed in the detail row of its number.
ChestTrack chestGifts(const ActivityState& state, int chest);

// The package of the grand chests, and its tasks: `param3` counts purchases, `param4` refreshes.
constexpr std::int32_t packageKey = 50, refreshKey = 100, packageTaskBase = 10;
constexpr int packagesBoughtIn = 3, refreshesIn = 4;

}  // namespace kite::activity
