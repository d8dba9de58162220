/*
 * Keeps the name key, icon and colour of each kind in one table, from which kindName takes the key
 * that it translates.
 */
#pragma once
#include <algorithm>

#include "engine/geometry.h"
#include "kite/kit/text/lang.h"
#include "kite/rule/campaign/fight.h"

namespace kite {

// What stands for a kind of units (TroopKind) wherever they are shown.
struct UnitKind {
  const char *name, *icon;
  engine::Color color;
};

inline const UnitKind& unitKind(std::int32_t kind) {
  using engine::Color;
  // The rows follow the kinds from 1 on; being static, they outlive the returned reference.
  static constexpr UnitKind kinds[] = {
      {"armory_tab1", "battle-tank", Color::hex(0xA9BF63)},
      {"armory_tab2", "brodie-helmet", Color::hex(0xE2CE9B)},
      {"armory_tab3", "jet-fighter", Color::hex(0x6CC6E8)},
      {"armory_tab4", "missile-launcher", Color::hex(0xF0A05A)},
  };
  // Kinds out of range get the nearest row: 0 the first, 9 the last.
  return kinds[std::clamp<std::int32_t>(kind, TankKind, MissileKind) - 1];
}
inline std::string kindName(std::int32_t kind) { return getLang(unitKind(kind).name); }

}  // namespace kite
