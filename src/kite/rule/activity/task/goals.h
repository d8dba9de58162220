#pragma once
#include "kite/rule/activity/descriptor.h"
#include "kite/rule/activity/task/ids.h"

// What the pages of task activities and the server both read of them.
namespace kite::activity {

// A task of Act_RenWuCfg as a goal, without a key. An unknown id gives an empty one.
Goal taskGoal(std::int32_t taskId);

// A goal that moves on to its next step with each claim. The columns `needs` and `rewards` list the
// steps, and the first `subStatus` of its row tells the present one.
Goal stepGoal(const ActivityState& state, std::int32_t key, const std::string& needs,
              const std::string& rewards);

// The task board has nine tasks with the keys 1 to 9, row by row. Its lines follow: the three rows
// and then the three columns.
constexpr int boardSide = 3, boardTasks = boardSide * boardSide;
std::vector<std::int32_t> tasksOfLine(int line);

// The dragon boat.
constexpr std::int32_t boatTaskRows = 10, boatLevelRow = 11;
constexpr std::int32_t BoatTaskRunning = 3;  // as the status of a task's row
struct BoatLevel {
  int level = 0;
  std::int64_t target = 0;  // the points of the next level, or of the last
};
BoatLevel boatLevelOf(const ActivityState& state, std::int64_t points);
Cell boatTask(std::int64_t taskId);
// What can be claimed comes first, then the running task, the claimed ones and the offers.
std::vector<ActDetailRow> boatTasksOf(const ActivityState& state);
// How many the player can still finish today. A finished one counts even before its claim.
std::int64_t boatTasksLeft(const ActivityState& state);

// The plunder track is 1, the kill track 2. A row's `value1` counts the claimed boxes.
std::vector<Goal> trackBoxes(const ActivityState& state, std::int32_t track);

// In the rewards for events, the `value1` of this row names the winner.
constexpr std::int32_t winnerRow = 100;

// The tasks that earn activeness. Each has its task id as its key, and its points as `tagValue`.
std::vector<Goal> activenessTasks(const ActivityState& state);

}  // namespace kite::activity
