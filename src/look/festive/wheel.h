#pragma once
#include "look/festive/banner.h"

// A wheel of fortune that stands still while its pointer turns. Sector 1 follows clockwise after
// the one at the right, which is the last.
namespace look::festive {

inline constexpr float wheelRadius = 244, hubRadius = 76;   // of the sectors and of the middle
inline constexpr float wheelSide = 2 * (wheelRadius + 44);  // of the whole picture

PictureRef wheel(int sectors, int best);  // the best one is purple; 0: none is
PictureRef wheelBulbs(bool odd);
// These two have their middle in that of the wheel and point to the right.
PictureRef pointedSector(int sectors);
PictureRef wheelPointer();
PictureRef wheelHub();
PictureRef wheelStand(float width);  // its upper edge lies behind the wheel
PictureRef goldBars(int count, float widthOfOne);

}  // namespace look::festive
