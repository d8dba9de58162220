#pragma once
#include <cstdint>

namespace kite::EventName {

// Question: the player has too little of something. Whoever can offer more of it says so.
struct ITEM_SHORT {
  std::int32_t itemId;
  std::int32_t code;  // the server's, if it was the server that refused
  bool handled = false;
  std::int64_t needed = 0;  // 0: not known
};

}  // namespace kite::EventName
