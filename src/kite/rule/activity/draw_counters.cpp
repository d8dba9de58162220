/*
 * Carries counters between a draw's answer and the activity's detail. The server fills the answer
 * from its state and the client writes it back, both by the parameter numbers that `countersOf`
 * finds, so the two sides need the same descriptor.
 */
#include "kite/rule/activity/draw_counters.h"

#include "kite/rule/activity/descriptor.h"

namespace kite::activity {
namespace {

DrawCounters countersOf(std::int32_t actId, const ActLotteryRsp& answer) {
  const auto* activity = findActivity(actId);
  DrawCounters counters = activity ? activity->counters : DrawCounters();
  // An answer of type 2 then carries parameter 2 as its param1, so `type` has to be set before
  // either copy.
  if (counters.byPool) counters.param1 = answer.type;
  return counters;
}

}  // namespace

void copyIntoDetail(const ActLotteryRsp& answer, ActivityState& state) {
  const DrawCounters counters = countersOf(answer.id, answer);
  state.setParam(counters.param1, answer.param1);
  state.setParam(counters.param2, answer.param2);
  state.setParam(counters.wuZi, answer.wuZi);
  // Runs after the copies, so it can change what they wrote.
  if (const auto* activity = findActivity(answer.id); activity && activity->drawn)
    activity->drawn(answer, state);
}

void copyIntoAnswer(const ActivityState& state, ActLotteryRsp& answer) {
  const DrawCounters counters = countersOf(answer.id, answer);
  if (counters.param1 != 0) answer.param1 = state.param(counters.param1);
  if (counters.param2 != 0) answer.param2 = state.param(counters.param2);
  if (counters.wuZi != 0) answer.wuZi = state.param(counters.wuZi);
}

}  // namespace kite::activity
