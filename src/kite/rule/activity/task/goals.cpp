/*
 * Turns table rows and a player's state into goals, task lists and levels. The functions keep
 * nothing between calls and work everything out anew from the ActivityState and the config tables.
 * activenessTasks builds on taskGoal, and boatTasksLeft on boatTasksOf.
 */
#include "kite/rule/activity/task/goals.h"

#include "kite/config/activity/task.h"

namespace kite::activity {

Goal taskGoal(std::int32_t taskId) {
  const auto* task = config<Act_RenWuCfg>().find(taskId);
  if (!task) return {};
  return {.need = task->target(),
          .title = task->renwudesc,
          .counts = during(task->deed, task->subject),
          .go = wayOf(*task)};
}

Goal stepGoal(const ActivityState& state, std::int32_t key, const std::string& needs,
              const std::string& rewards) {
  const auto* row = state.find(key);
  // Without a row, or with an empty subStatus, the goal stands at step 1. The same step picks from
  // both columns, so their lists must match entry by entry.
  const auto step = row && !row->subStatus.empty() ? row->subStatus.front() : 1;
  return {.key = key,
          .need = state.cell(needs).step(step).number(),
          .reward = state.cell(rewards).step(step).items()};
}

std::vector<std::int32_t> tasksOfLine(int line) {
  std::vector<std::int32_t> keys;
  for (int i = 0; i < boardSide; ++i)
    keys.push_back(line <= boardSide ? boardSide * (line - 1) + i + 1
                                     : boardSide * i + line - boardSide);
  return keys;
}

BoatLevel boatLevelOf(const ActivityState& state, std::int64_t points) {
  BoatLevel boat;
  // The thresholds must rise, as the loop stops at the first one not reached. With 100 and 300,
  // 150 points give level 1 and target 300; 300 points give level 2 with the target still 300.
  for (Cell threshold : state.table()[1].series("upLevel_")) {
    boat.target = threshold.number();
    if (points < boat.target) break;
    ++boat.level;
  }
  return boat;
}

Cell boatTask(std::int64_t taskId) { return activityTable("Act_12050_RenWuCfg")[taskId]; }

std::vector<ActDetailRow> boatTasksOf(const ActivityState& state) {
  auto rows = state.detail.detailList;
  // The level row 11 and the rank claim 12 are in the same list and are no tasks.
  std::erase_if(rows, [](auto& row) { return row.index > boatTaskRows; });
  std::ranges::sort(rows, {}, [](auto& row) {
    // false sorts before true, which puts claimable rows first; the negated status then sorts the
    // rest from high to low, and the index settles ties.
    return std::tuple(row.status != ActClaimable, -std::int64_t(row.status), row.index);
  });
  return rows;
}

std::int64_t boatTasksLeft(const ActivityState& state) {
  // Parameter 3 does not yet allow for finished tasks that wait for their claim: at 2 with one
  // waiting, 1 is left.
  const auto finished = std::ranges::count(boatTasksOf(state), ActClaimable, &ActDetailRow::status);
  return std::max<std::int64_t>(state.param(3) - finished, 0);
}

std::vector<Goal> trackBoxes(const ActivityState& state, std::int32_t track) {
  const std::string prefix = track == 1 ? "ld" : "js";
  const auto* row = state.find(track);
  const auto claimed = row ? std::atoll(row->value1.c_str()) : 0;
  std::vector<Goal> boxes;
  bool isReached = row != nullptr;  // a box is never open before those in front of it
  for (int number = 0; Cell need : state.series(prefix + "Condition")) {
    ++number;
    // Without a row isReached starts as false, so `row` is not followed here.
    isReached = isReached && row->value >= need.number();
    // The claimed count goes before the value. With needs of 10, 40 and 80, a value of 50 and one
    // box claimed, the boxes are claimed, claimable and unmet.
    boxes.push_back({.need = need.number(),
                     .reward = state.row().at(prefix + "Reward", number).items(),
                     .number = number,
                     .value = state.value(track),
                     .status = number <= claimed ? ActClaimed
                               : isReached       ? ActClaimable
                                                 : ActUnmet});
  }
  return boxes;
}

std::vector<Goal> activenessTasks(const ActivityState& state) {
  std::vector<Goal> tasks;
  for (Cell entry : state.cell("act").entries()) {
    Goal task = taskGoal(entry[1].id());
    // An unknown task id gives an empty goal, which has no counts, so its entry is left out.
    if (!task.counts) continue;
    task.key = entry[1].id();
    task.tagValue = entry[2].number();
    // The need from the activity's own entry replaces the task's target. The key has to be set
    // before the next line, which looks up the row by it.
    task.need = entry[3].number();
    task.value = state.value(task.key);
    tasks.push_back(std::move(task));
  }
  return tasks;
}

}  // namespace kite::activity
