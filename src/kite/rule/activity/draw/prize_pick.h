#pragma once
#include "kite/rule/activity/state.h"

namespace kite::activity {

constexpr std::int32_t YYHD_PRIZE_PICK = 12160;

// What a request draws. The first pool is paid in gems, and has only so many draws.
enum PickType : std::int32_t { PickForGems = 1, PickOnce, PickFive };
constexpr int poolOf(PickType type) { return type == PickForGems ? 1 : 2; }

// Each draw of a pool costs more than the one before, up to the last price of its list.
std::int64_t pickPrice(const ActivityState& state, PickType type);
bool isPickedOut(const ActivityState& state);  // the first pool has no draws left

}  // namespace kite::activity
