/*
 * Builds the steps that bound friends climb, and the rewards that points buy. stepsOf makes one
 * slot's ladder from the table, and allSteps joins the ladders of the slots present in the detail
 * for the activity's hidden goals. boundFriends takes these goals back with their status and picks
 * the step to show for each friend. Slot 0 serves for the ladder that everybody can claim.
 */
#include "kite/rule/activity/special/friends.h"

#include "kite/rule/activity/special/ids.h"
#include "kite/rule/role/edition.h"

namespace kite::activity {
namespace {

std::vector<Goal> stepsOf(const ActivityState& state, std::int32_t slot) {
  std::vector<Goal> steps;
  const Cell row = state.row();
  for (Cell need : state.series("huoyuesum_")) {
    const auto number = std::int32_t(steps.size()) + 1;
    // A step without a reward ends the ladder, even if more needs follow.
    const Cell reward = row.at("award_", number);
    if (!reward) break;
    // Step 3 of slot 2 has the key 23. A ladder must stay below ten steps, or its keys would run
    // into those of the next slot.
    steps.push_back({.key = slot * friendSteps + number,
                     .need = need.number(),
                     .reward = reward.items(),
                     .title = "activity_1513",
                     .counts = own("friend" + std::to_string(slot)),
                     .number = number});
  }
  return steps;
}

std::vector<Goal> allSteps(const ActivityState& state) {
  std::vector<Goal> all;
  for (std::int32_t slot = 1; slot <= mostBoundFriends; ++slot)
    if (state.find(slot)) std::ranges::move(stepsOf(state, slot), std::back_inserter(all));
  return all;
}

const ActivityRow friends({
    .id = GameDef::YYHD_ACT_12128_ID,
    .period = Period::Whole,
    .parts = {OwnPart{"activity_tab_goals", "friends"},
              Goals{.rule = GoalRule::RowStatus, .layout = GoalLayout::Hidden, .read = allSteps},
              OwnPart{"activity_tab_goals", "steps"}},
    .leftovers = {.name = "leftover_points",
                  .isHeld = [](auto& state) { return state.param(pointsIn) > 0; },
                  .language = GameDef::FANTI},
});

}  // namespace

std::vector<BoundFriend> boundFriends(const ActivityState& state) {
  // Index 1 is the Goals part of the row above; a part put in front of it would break this.
  const auto steps = goalsOf(state, *state.activity().parts[1].goals);
  std::vector<BoundFriend> all;
  for (std::int32_t slot = 1; slot <= mostBoundFriends; ++slot) {
    const auto* row = state.find(slot);
    if (!row) continue;
    BoundFriend& one = all.emplace_back(
        BoundFriend{slot, row->value1, row->value, std::atoll(row->value2.c_str())});
    for (const Goal& step : steps) {
      if (step.key / friendSteps != slot) continue;
      // Each step replaces the one before until one is not claimed, so a fully claimed ladder
      // leaves its last step here.
      one.next = step;
      if (step.status != ActClaimed) break;
    }
  }
  return all;
}

std::vector<Goal> stepsOfFriends(const ActivityState& state) { return stepsOf(state, 0); }

std::vector<Goal> pointGoals(const ActivityState& state) {
  std::vector<Goal> all;
  for (Cell row : state.cell("jifenReward").entries()) {
    Goal goal{.key = pointRewards + std::int32_t(row.key()),
              .need = row[1].number(),
              .reward = {{row[2][1].id(), row[2][2].number()}},
              .title = "activity_1935"};
    goal.value = state.param(pointsIn);
    // A claim on record outranks the points, so a reward stays claimed when the points are below
    // its need.
    goal.status = state.status(goal.key) == ActClaimed ? ActClaimed
                  : goal.value >= goal.need            ? ActClaimable
                                                       : ActUnmet;
    all.push_back(std::move(goal));
  }
  return all;
}

}  // namespace kite::activity
