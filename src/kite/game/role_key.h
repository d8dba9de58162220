#pragma once
#include "kite/game/game.h"

namespace kite {

// The storage key of what the device keeps for each role.
inline std::string keyOfRole(std::string_view name) {
  return std::string(name) + std::to_string(Game::current().roleId());
}

}  // namespace kite
