#pragma once
#include <map>

#include "kite/message/ship/device.h"

namespace server {

// The weapon devices that the player has activated, by id.
struct Devices {
  std::map<std::int32_t, kite::DeviceRecord> owned;
};

}  // namespace server
