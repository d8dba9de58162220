#pragma once
#include "server/activity/run.h"

namespace server {

// The experience that the catch-up activity adds to battles while it runs, in 1/10000.
std::int64_t catchUpBonus(Player& p);

// For `update`: keeps the world level as the number "worldLevel" of the run. It is the average
// level of the best `worldlevelRank` players, as of the player's first visit today.
void measureWorldLevel(Run& run);

}  // namespace server
