#pragma once
#include "server/player.h"

namespace server {

// How often the player may attack pirates in a day, without the attacks that gold buys.
std::int32_t pirateAttacksADay(const Player& p);

}  // namespace server
