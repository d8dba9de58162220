#pragma once
#include "kite/rule/activity/state.h"

namespace kite::activity {

// Two draws with a pool for each of several officers: in one the player turns from officer to
// officer, in the other the player picks one from a list.
constexpr std::int32_t YYHD_CHOSEN_OFFICER = 12212, YYHD_OFFICER_POOLS = 12213;

// The row of the officer at this place of the activity's list, from 1. Some grades offer fewer
// officers than others; places beyond their list stand for the first.
Cell officerPool(const ActivityState& state, int place);

}  // namespace kite::activity
