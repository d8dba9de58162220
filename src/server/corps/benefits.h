#pragma once
#include "server/corps/corps.h"

namespace server {

// Restocks all gift goods in the store. Every member may then buy up to the limits again.
void stockGifts(World& world, Corps& corps);
// Sends the members their welfare and honor. Call it when there is something new to claim or to
// hand out, or when somebody else hands it out now.
void tellWelfare(World& world, const Corps& corps, RoleId except = 0);

}  // namespace server
