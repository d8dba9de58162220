#pragma once
#include <cstdint>
#include <vector>

#include "kite/core/item_count.h"

namespace kite {

struct TaskMod {
  std::int32_t index = 1;  // 1 main and branch tasks, 2 daily tasks
};
struct ChapterTaskMod {};
// Announces a chapter.
struct ChapterTaskOpenMod {
  std::int32_t id = 0;
};
struct ArmyTaskMod {
  std::int32_t index = 1;  // 1 military tasks, 2 merit tiers
};
struct MilitaryExploitMod {};  // the merit tiers alone
// What a merit tier holds.
struct MilitaryRewardMod {
  std::vector<ItemCount> data;
  std::int32_t index = 0;  // its threshold
};
struct GradeRewardMod {};  // the daily pay of the military rank
struct JoinTeamMod {};     // the reward for joining a corps

namespace EventName {

struct UPDATE_MAIN_TASK_INFO {};
struct ARMY_TASK_REWARD_CHANGE {};
struct OPEN_ARMY_TASK_WEEK_REWARD {
  std::int32_t index;
};

}  // namespace EventName
}  // namespace kite
