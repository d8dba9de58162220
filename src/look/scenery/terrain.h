#pragma once
#include <functional>
#include <span>

#include "look/scenery/iso.h"

// Land and sea as the contours of a height: above 0 is land. Points have y downward, and pictures
// of neighboring areas fit together.
namespace look {

// Everything above a height has a color.
struct Contour {
  float above;
  Color color;
};

// Paints an area at the origin of the canvas: the sea with its waves and shallows, then the land.
void paintTerrain(Canvas& canvas, Rect area, std::uint32_t seed,
                  const std::function<float(Point)>& height, std::span<const Contour> land);

// Dice that fall the same for a spot, whichever picture it is painted into.
Dice diceAt(std::uint32_t seed, int x, int y);

}  // namespace look
