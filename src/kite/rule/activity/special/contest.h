#pragma once
#include "kite/rule/activity/descriptor.h"

namespace kite::activity {

// The contest between servers. Its second parameter holds the points of the player's server.
inline constexpr auto contestTasksTab = "task_1002", contestRankTab = "rank_title";
inline constexpr std::int32_t contestRankReward = 1000, serverReward = 10000;

// What the deeds of a task are worth; `count` tells how often each was done.
std::int64_t contestPoints(Cell row, int task, const std::function<std::int64_t(Measure)>& count);
inline constexpr int contestTasks = 8;

// What the player lacks to overtake the one ahead, whose score is known; 0 if nobody is.
std::int64_t pointsToNext(const std::vector<RankData>& ranking, std::int32_t ownRank,
                          std::int64_t ownPoints);

}  // namespace kite::activity
