#pragma once
#include "server/player.h"

namespace server {

// From now on new players begin with the first guide. Tours and tests go without unless they ask.
void guideNewcomers(World& world);
// While a guide or a lesson runs, stand-ins open no window in front of the player.
bool isGuided(const Player& p);

}  // namespace server
