#pragma once
#include "kite/rule/activity/descriptor.h"

// The races whose table has a row for each band (`rangrade`, `ranreward`), and the personal goals
// in its first row (`grmubiao`, `grreward`).
namespace kite::activity {

Ranks raceBands(std::string tab, Count counts, Way fullRanking = {});
Goals raceGoals(std::string title, Count counts, std::string tab = "activity_1097");

Way toRanking(std::int32_t tab);      // a tab of the rankings window
Way toOwnRanking(std::int32_t race);  // by its own scores; final once the race is over
// The ranking of a seasonal draw, by the number of draws.
Ranks seasonRanks();

// The next better rank that can be told from a ranking and wins something, and the score that the
// player lacks for it.
struct NextRank {
  std::int64_t rank = 0, missing = 0;  // both 0: there is none
};
NextRank nextRank(const ActTopRankRsp& ranking, std::int64_t leastScore, std::int64_t lastRewarded);

}  // namespace kite::activity
