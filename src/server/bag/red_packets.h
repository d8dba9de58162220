#pragma once
#include "server/world.h"

namespace server {

std::int64_t goldInPacket(std::int32_t itemId);  // 0: the item is no red packet

// A packet of gems from the quiz master, for everybody on a server.
void sendSystemPacket(World& world, std::int32_t server, std::int64_t gems, std::int32_t shares);

}  // namespace server
