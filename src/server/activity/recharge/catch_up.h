#pragma once
#include "server/player.h"

namespace server {

// The experience that the catch-up activity adds to battles while it runs, in 1/10000.
std::int64_t catchUpBonus(Player& p);

}  // namespace server
