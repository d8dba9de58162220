/*
 * Prices the draws of two pools by how many were made before. The draw asks `pickPrice`, which
 * finds the pool's next draw in the counters and looks it up in the price list; `isPickedOut`
 * holds the same counter against the length of the first list.
 */
#include "kite/rule/activity/draw/prize_pick.h"

#include "kite/rule/activity/descriptor.h"

namespace kite::activity {
namespace {

// The counters tell which draw comes next; 0 is the first one too.
std::int64_t nextDraw(const ActivityState& state, int pool) {
  // Pool 1 is counted in parameter 3 and pool 2 in parameter 4, which must agree with the counters
  // below.
  return std::max<std::int64_t>(state.param(2 + pool), 1);
}

const ActivityRow prizePick({
    .id = YYHD_PRIZE_PICK,
    .isUtcAbroad = true,
    .parts = {Draw{.pool = "reward_",
                   .pools = 2,
                   .freeIn = 2,
                   .highlights = "speshow",
                   .price = [](const ActivityState& state, int,
                               int type) { return pickPrice(state, PickType(type)); }}},
    .counters = {.param1 = 3, .param2 = 4},
});

}  // namespace

std::int64_t pickPrice(const ActivityState& state, PickType type) {
  const int pool = poolOf(type);
  const Cell prices = state.row().at("price_", pool);
  const auto next = nextDraw(state, pool);
  std::int64_t sum = prices.step(next).number();
  // Sums as many steps as the list has prices. With five prices and draw 3 next, these are steps 3
  // to 7.
  if (type == PickFive)
    for (std::int64_t more = 1; more < prices.size(); ++more)
      sum += prices.step(next + more).number();
  return sum;
}

bool isPickedOut(const ActivityState& state) {
  return nextDraw(state, 1) > state.row().at("price_", 1).size();
}

}  // namespace kite::activity
