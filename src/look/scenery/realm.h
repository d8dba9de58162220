#pragma once
#include <vector>

#include "look/scenery/iso.h"

namespace look {

// Islands with woods and mountains that leave room for a city at each site. Sites count from the
// top left corner; the seed stands for them in the picture's name.
engine::PictureRef realm(std::uint32_t seed, Size size, std::vector<Point> sites);

}  // namespace look
