#pragma once
#include "kite/message/officer.h"
#include "server/player.h"

namespace server {

// Those who serve the player, by their id.
struct Officers {
  std::map<std::int32_t, kite::GeneralInfo> serving;
};

}  // namespace server
