#pragma once
#include "server/player.h"

namespace server {

// Sells another kind of energy than the ordinary one, whose kind is 0. It refuses, or takes the
// price and gives the energy.
void sellsEnergy(std::int32_t kind, std::function<void(Player& p)> sell);

}  // namespace server
