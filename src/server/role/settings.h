#pragma once
#include "server/player.h"

namespace server {

// Puts a picture on, or with 0 takes that kind off. False if the player may not.
bool wearPicture(Player& p, std::int32_t id, std::int32_t kind);
// The player owns this picture from now on.
void grantPicture(Player& p, std::int32_t id);
bool ownsPicture(const Player& p, std::int32_t id);

}  // namespace server
