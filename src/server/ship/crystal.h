#pragma once
#include "kite/rule/property_sum.h"
#include "server/player.h"

namespace server {

// Adds what the crystals of a position give to the units that stand there.
void addCrystals(kite::PropertySum& sum, const State& role, std::int32_t position);

}  // namespace server
