#pragma once
#include "server/player.h"

namespace server {

// The number of the player's troops that wait at a mine with all that they can carry.
std::int64_t fullLoads(const Player& p);

}  // namespace server
