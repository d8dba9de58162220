#pragma once
#include "server/player.h"

namespace server {

// The pendant that shows the title of the player's corps. It is 0 until the corps has both a title
// and a frame.
std::int32_t corpsTitlePendant(const Player& p);

}  // namespace server
