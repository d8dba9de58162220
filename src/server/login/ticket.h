#pragma once
#include "server/world.h"

// The chat and the circle have connections of their own. A client proves there whose it is with a
// ticket that only the role's game connection is told.
namespace server {

std::int64_t lineTicket(RoleId id);
void checkLineTicket(RoleId id, std::int64_t ticket);  // refuses any other ticket

}  // namespace server
