#pragma once
#include "kite/rule/activity/state.h"

namespace kite::activity {

constexpr std::int32_t YYHD_NINE_CARDS = 12163, YYHD_GIFT_TRIO = 12164;

// Nine cards that are turned one by one, or all the remaining ones at once. A request for no draws
// with this `type` covers them again.
constexpr int nineCards = 9;
constexpr std::int32_t coverCards = 100;
std::int64_t coveredCards(const ActivityState& state);  // after the last one it is a new board

}  // namespace kite::activity
