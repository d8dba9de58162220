/*
 * Builds Goals descriptors that several activities can share, both judged by RowValue.
 */
#include "kite/rule/activity/task/goal_tabs.h"

namespace kite::activity {

Goals drawGoals(std::string title, std::int32_t keyBase) {
  return {.title = std::move(title),
          .keyBase = keyBase,
          .rule = GoalRule::RowValue,
          .counts = own("draws")};
}

// The keyBase of 100 leaves the lower keys to the other parts of the same activity.
Goals taskGoals(std::string need, std::string reward, std::string heading) {
  return {.need = std::move(need),
          .reward = std::move(reward),
          .task = "task",
          .keyBase = 100,
          .rule = GoalRule::RowValue,
          .heading = std::move(heading)};
}

}  // namespace kite::activity
