#pragma once
#include "server/player.h"

namespace server {

// The player owns this picture from now on.
void grantPicture(Player& p, std::int32_t id);

}  // namespace server
