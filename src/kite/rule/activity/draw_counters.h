#pragma once
#include "kite/rule/activity/state.h"

// The answer to a draw carries some of the detail's parameters: see Activity::counters.
namespace kite::activity {

void copyIntoDetail(const ActLotteryRsp& answer, ActivityState& state);  // on the client
void copyIntoAnswer(const ActivityState& state, ActLotteryRsp& answer);  // on the server

}  // namespace kite::activity
