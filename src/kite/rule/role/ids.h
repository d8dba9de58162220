#pragma once
#include <cstdint>

namespace kite {

// A field that names somebody holds 0 for nobody, the id of a table's row for a robot, a monster
// or a map object, or the id of a role.
inline constexpr std::int64_t lowestPlayerId = 10'000'000'000;
constexpr bool isPlayerId(std::int64_t id) { return id >= lowestPlayerId; }
constexpr bool isConfiguredId(std::int64_t id) { return id > 0 && id < lowestPlayerId; }

}  // namespace kite
