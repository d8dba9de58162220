#pragma once
#include <cstdint>
#include <string>

namespace kite {

enum class LevelGate : std::uint8_t { Officer = 1, Weapon = 2, Suit = 4, Item = 5, Building = 6 };
// The player level (for buildings: the server's age in days) from which a thing is shown; 0:
// always.
std::int32_t gateOf(LevelGate style, std::int32_t id);

}  // namespace kite
