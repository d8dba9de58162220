#pragma once
#include "kite/rule/activity/state.h"

namespace kite::activity {

constexpr std::int32_t YYHD_TURNTABLE = 12159;

// One of the few turns of the golden turntable. Each pays back a multiple of its price in gold.
struct Turn {
  enum Condition : std::int32_t { None, VipLevel, Recharge };
  std::int64_t price = 0;
  std::int32_t condition = None;  // what unlocks it; None: there is no such turn
  std::int64_t value = 0;
};
Turn turnOf(const ActivityState& state, std::int64_t number);

// The multiples that one turn can win, in 1/10000. `extra` is the size of their pile of gold.
std::vector<Prize> multiplesOf(const ActivityState& state, std::int64_t number);

}  // namespace kite::activity
