#pragma once
#include <cstdint>

#include "kite/message/records.h"

namespace kite {

// For whom a red packet is.
struct RedPackTypeMod {
  ItemData info;
  std::int64_t id = 0;  // of the role that gets it; 0: not chosen yet
};
// Sends one to the corps or the world.
struct RedSendMod {
  ItemData itemInfo;
};

}  // namespace kite
