#pragma once
#include "server/corps/corps.h"

namespace server {

// Moves the player's base to a free tile, and invites the corps to follow.
void gatherCorpsAt(Player& p, std::int32_t pos, double seconds);

}  // namespace server
