#pragma once
#include <source_location>

#include "server/player.h"

namespace server {

// Any energy that is left is enough for any action. What was missing delays the next points.
void spendEnergy(Player& p, std::int64_t points);

// Sells another kind of energy than the ordinary one, whose kind is 0. It refuses, or takes the
// price and gives the energy.
void sellsEnergy(std::int32_t kind, std::function<void(Player& p)> sell,
                 std::source_location where = std::source_location::current());

}  // namespace server
