#pragma once
#include "server/corps/corps.h"

namespace server {

// More of all gift goods for the store. Every member may buy up to their limits again.
void stockGifts(World& world, Corps& corps);
// For when there is something new to hand out, or somebody else does that now.
void tellWelfare(World& world, const Corps& corps, RoleId except = 0);

}  // namespace server
