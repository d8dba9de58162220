#pragma once
#include <vector>

#include "look/scenery/iso.h"

namespace look {

// A part of the sea, with islands whose woods and mountains leave room for what stands at each
// site. Sites count from the top left corner; the seed stands for them in the picture's name. Lone
// islands are about as wide as their reach.
engine::PictureRef realm(std::uint32_t seed, Rect area, std::vector<Point> sites,
                         float reach = 265);

}  // namespace look
