#pragma once
#include "server/player.h"

namespace server {

// Military merit: it counts for good, and for the tiers of the day.
void gainMerit(Player& p, std::int64_t amount);
std::int32_t lastMeritTier(const Player& p);  // the threshold that was claimed last today

}  // namespace server
