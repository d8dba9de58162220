#pragma once
#include "server/player.h"

namespace server {

// For what destroys things of value: refuses while the player has a lock that is closed.
void passSafeLock(Player& p);

}  // namespace server
