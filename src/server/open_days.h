#pragma once
#include "server/player.h"

namespace server {

// When the server was first started.
struct Opening {
  double at = 0;
};

// The number of today: 1 on the day of the opening, one more after each midnight.
std::int32_t openDays(const World& world);

}  // namespace server
