#pragma once
#include "kite/config/corps/super_weapon.h"
#include "server/corps/corps.h"

namespace server {

// Fires at the base on a tile, or refuses.
void launchMissile(Player& p, const kite::SuperWeaponCfg& weapon, std::int32_t pos);
bool hasMissileInFlight(const Player& p);  // that the player has fired

}  // namespace server
