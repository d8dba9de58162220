/*
 * Declares an activity without a period whose single goal is met by one CorpsJoined deed. The row
 * holds joinGoal as a function, so the reward is looked up when the goals are read, not when the
 * constant is set up.
 */
#include "kite/rule/activity/descriptor.h"
#include "kite/rule/activity/ids.h"
#include "kite/rule/common.h"

namespace kite::activity {
namespace {

std::vector<Goal> joinGoal(const ActivityState&) {
  return {{.key = 1,
           .need = 1,
           .reward = commonItems("juntuan_award"),
           .counts = inAll(Deed::CorpsJoined)}};
}

// The reward for joining a corps for the first time.
const ActivityRow joinReward({.id = GameDef::ACTIVITY_JOINTEAM_ID,
                              .period = Period::None,
                              .screen = "JoinTeamMod",
                              .parts = {Goals{.rule = GoalRule::RowStatus,
                                              .layout = GoalLayout::Hidden,
                                              .read = joinGoal}}});

}  // namespace
}  // namespace kite::activity
