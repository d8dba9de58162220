#pragma once
#include "kite/config/corps/super_weapon.h"
#include "kite/message/corps/super_weapon.h"
#include "server/corps/corps.h"

namespace server {

// Fires at the base on a tile, or refuses.
void launchMissile(Player& p, const kite::SuperWeaponCfg& weapon, std::int32_t pos);
// When the next one hits that names the player on this side; infinite: none will.
double nextMissile(const World& world, RoleId id, std::int64_t kite::MissileInfo::* side);

}  // namespace server
