#pragma once
#include "kite/config/service/helper.h"
#include "kite/config/service/task.h"

// Rules of tasks and their chests that client and server share.
namespace kite {

namespace GameDef {
constexpr std::int32_t GOTO_WORLD_TASK_ID = 40011020;
constexpr std::int32_t MOD_REWARDS_GRADE_ID = 2;  // the reminder of the military rank's daily pay
}  // namespace GameDef

constexpr std::int64_t activeTasksLevel = 12;
constexpr std::int32_t militaryTasksADay = 5;

inline bool isBranchTask(const RenWuCfg& task) { return task.zhixianpaixu > 0; }
inline std::int32_t taskOrder(const RenWuCfg& task) {
  return isBranchTask(task) ? task.zhixianpaixu : task.paixu;
}

const std::vector<ItemCount>& weekReward(const weekjiangliCfg& chest, std::int64_t level,
                                         std::int32_t openDays);
const std::vector<ItemCount>& milestoneReward(const ActiveTaskCfg& milestone, std::int64_t level,
                                              std::int32_t openDays);

// The first row after the one that was claimed last, in a table whose ids are thresholds.
template <class Row>
const Row* nextTier(std::int32_t lastClaimed) {
  for (const Row& row : config<Row>()) {
    if (row.id > lastClaimed) return &row;
  }
  return nullptr;
}

// Development points a minute.
double developPace(std::int64_t marches, std::int64_t builders, std::int64_t factories);
// 1: nothing is going on, up to 6: the best pace.
int developState(double pace, double bestPace);

}  // namespace kite
