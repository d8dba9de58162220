#pragma once
#include "server/player.h"

namespace server {

// The VIP level follows the experience, unless a trial lends a higher one.
void gainVipExperience(Player& p, std::int64_t amount);
void beginVipTrial(Player& p);  // refuses when it would bring nothing
// Refuses a purchase beyond the monthly limit that the player has chosen.
void checkRechargeLimit(const Player& p, std::int64_t cents);

}  // namespace server
