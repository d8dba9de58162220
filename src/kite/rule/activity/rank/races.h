#pragma once
#include "kite/rule/activity/descriptor.h"

// The races whose table has a row for each band (`rangrade`, `ranreward`), and the personal goals
// in its first row (`grmubiao`, `grreward`).
namespace kite::activity {

Ranks raceBands(std::string tab, Count counts, Way fullRanking = {});
Goals raceGoals(std::string title, Count counts, std::string tab = "activity_1097");

Way toRanking(std::int32_t tab);  // a tab of the rankings window
// The ranking of a seasonal draw, by the number of draws.
Ranks seasonRanks();

}  // namespace kite::activity
