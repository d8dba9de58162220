#pragma once
#include "look/pictures.h"

namespace look::festive {

// An island in the sea, made of regions from the south west to the north east.
inline constexpr int mapRegions = 8;
struct RegionMap {
  int restored = 0;  // so many regions are green; those to come are dark
  int current = 0;   // glows; 0: none
};
engine::PictureRef regionMap(Size size, const RegionMap& map);
// The middle of a region, from 1, counted from the top left corner.
Point regionPlace(Size size, int region);
// Beside it in the sea, where a line leads to what is told about the current one.
Point regionLabel(Size size, int region);

}  // namespace look::festive
