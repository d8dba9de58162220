#pragma once

namespace kite {

// Who hears an event first. Managers listen at HIGH_LEVEL and have their state ready when screens,
// at NORMAL_LEVEL, redraw.
enum EventLevel : int {
  LOW_LEVEL = 0,
  NORMAL_LEVEL = 1,
  HIGH_LEVEL = 100,
  MAX_LEVEL = 1000,
  BOOKKEEPING_LEVEL = 2000000000,  // of open and closed screens, before anybody asks about them
};

}  // namespace kite
