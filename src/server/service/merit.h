#pragma once
#include "server/player.h"

namespace server {

// Military merit: it counts for good, and for the tiers of the day.
void gainMerit(Player& p, std::int64_t amount);
// What destroying so much power of another player's troop is worth. Armies grow a thousandfold, and
// the merit that ranks and events ask for does not; so beyond a newcomer's battles it grows slowly.
std::int64_t meritFor(std::int64_t destroyed);
std::int32_t lastMeritTier(const Player& p);  // the threshold that was claimed last today

}  // namespace server
