#pragma once
#include <cstdint>

namespace kite {

// Something that a step asks for: a level, units, a skill, items, resources. They are checked and
// shown in this order.
enum class NeedKind : std::uint8_t { Level, Weapon, Skill, Item, Resource };

struct Need {
  NeedKind kind = NeedKind::Item;
  std::int32_t id = 0;
  std::int64_t count = 0;
};

}  // namespace kite
