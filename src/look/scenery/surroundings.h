#pragma once
#include "look/scenery/iso.h"

namespace look {

// What stands on a plot of the base for which no building is meant: works, yards and parks.
Art surroundings(Point plot);

}  // namespace look
