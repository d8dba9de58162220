#pragma once
#include "server/world.h"

namespace server {

// A packet of gems from the quiz master, for everybody on a server.
void sendSystemPacket(World& world, std::int32_t server, std::int64_t gems, std::int32_t shares);

}  // namespace server
