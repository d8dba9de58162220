#pragma once
#include "server/player.h"

namespace server {

// Adds to the compensation that the player can claim after having been away.
void oweForAbsence(Player& p, std::int32_t itemId, std::int64_t count);

}  // namespace server
