#pragma once
#include "server/world.h"

namespace server {

// From now on new players begin with the first guide. Tours and tests go without unless they ask.
void guideNewcomers(World& world);

}  // namespace server
