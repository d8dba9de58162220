#pragma once
#include <cstdint>

#include "kite/message/corps/super_weapon.h"

namespace kite {

struct SuperWeaponMod {
  std::int32_t index = 1;  // tab
};

// Use a weapon: at once, on a tile, on a player who is found by name.
struct SuperUseItemMod {
  std::int32_t id = 0;
};
struct SuperUsePosMod {
  std::int32_t id = 0;
  std::int32_t posX = -1, posY = -1;  // below 0: the player types them
};
struct SuperSearchNameMod {
  std::int32_t id = 0;
};
// Chooses a missile for the base that was tapped on the map.
struct SuperQuickUseMod {
  std::int32_t pos = 0;
};

struct MissileAlarmMod {
  MissileInfo info;
};

namespace EventName {

struct LAUNCH_MISSILE {
  std::int32_t pos;  // the target's tile
};

}  // namespace EventName
}  // namespace kite
