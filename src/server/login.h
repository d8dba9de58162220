#pragma once
#include "server/player.h"

namespace server {

// The day on which the first player came in is day 1; each midnight begins another.
std::int32_t openDays(Player& p);

}  // namespace server
