#pragma once
#include "server/corps/corps.h"

namespace server {

// Restocks all gift goods in the store. Every member may then buy up to the limits again.
void stockGifts(World& world, Corps& corps);
// Sends the members their welfare record. Call it when there is something new to hand out, or when
// somebody else does that now.
void tellWelfare(World& world, const Corps& corps, RoleId except = 0);

}  // namespace server
