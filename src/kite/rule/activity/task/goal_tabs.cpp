#include "kite/rule/activity/task/goal_tabs.h"

namespace kite::activity {
namespace {

Goals draws(std::string title, std::int32_t keyBase = 0) {
  return {.title = std::move(title),
          .keyBase = keyBase,
          .rule = GoalRule::RowValue,
          .counts = own("draws")};
}

Goals tasks(std::string need, std::string reward, std::string heading) {
  return {.need = std::move(need),
          .reward = std::move(reward),
          .task = "task",
          .keyBase = 100,
          .rule = GoalRule::RowValue,
          .heading = std::move(heading)};
}

}  // namespace

Goals goalTabOf(std::int32_t actId) {
  switch (actId) {
    case 12151:
      return {.title = "des_", .counts = own("draws"), .counterIn = 1};
    case 12163: {
      Goals goals = draws("activity_1804", 100);
      goals.tab = "activity_1800";
      return goals;
    }
    case 12164:
      return draws("activity_1830");
    case 12169:
      return tasks("Condition", "Reward1", "activity_1882");
    case 12171: {
      Goals goals = draws("activity_1887", 10);
      goals.need = "condition";
      goals.reward = "reward";
      return goals;
    }
    case 12182:
      return tasks("canshu", "taskReward", "activity_1973");
    case 12188:
      return {.title = "activity_2010",
              .rule = GoalRule::AnyRow,
              .counts = own("draws"),
              .counterIn = 1};
    case 12193:
      return tasks("Condition", "Reward1", "activity_2049");
    case 12203:
      return {.tab = "activity_2076",
              .need = "targetRewardNum",
              .reward = "targetReward",
              .title = "activity_2086",
              .rule = GoalRule::RowStatus,
              .counts = own("draws"),
              .counterIn = 2,
              .heading = "activity_2089",
              .isClaimedAtOnce = true};
    default:
      return draws("activity_2095");
  }
}

}  // namespace kite::activity
