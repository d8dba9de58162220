#pragma once
#include <cstdint>

namespace server {

// Kept in a new world that began because the saved one could not be read. New players are told.
struct LostGame {
  bool isLost = false;
};

// Of how many damages to the saved game a player has been told.
struct KnownDamages {
  std::int32_t count = 0;
};

}  // namespace server
