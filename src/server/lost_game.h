#pragma once

namespace server {

// Kept in a new world that began because the saved one could not be read. New players are told.
struct LostGame {
  bool isLost = false;
};

}  // namespace server
