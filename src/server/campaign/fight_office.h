#pragma once

#include "kite/config/campaign/fight_office.h"
#include "server/world/marches.h"

// The war office's chain of attacks on the world map.
namespace server {

// Shortens a march whose target is the one that the present task asks for.
void hastenForWarOffice(Player& p, MarchingTroop& march, kite::FightOfficeCfg::Type type);
// A victory over a target of the task's level or above completes it.
void reportToWarOffice(Player& p, kite::FightOfficeCfg::Type type, std::int32_t level);

}  // namespace server
