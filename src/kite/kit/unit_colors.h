#pragma once
#include <algorithm>

#include "engine/geometry.h"
#include "kite/rule/campaign/fight.h"

namespace kite {

// Units have the colour of their kind, wherever they are shown.
inline engine::Color kindColor(std::int32_t kind) {
  using engine::Color;
  static constexpr Color colors[] = {Color::hex(0xA9BF63), Color::hex(0xE2CE9B),
                                     Color::hex(0x6CC6E8), Color::hex(0xF0A05A)};
  return colors[std::clamp<std::int32_t>(kind, TankKind, MissileKind) - 1];
}

}  // namespace kite
