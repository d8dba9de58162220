#pragma once
#include "look/pictures.h"

// The painted parts of rankings.
namespace look::ranks {

using engine::PictureRef;

// Three steps with their cups and medals in front of rays; the first rank is in the middle. Texts
// stand on the lowest `podiumTextHeight` points of each third.
inline constexpr Size podiumSize{640, 330};
inline constexpr float podiumTextHeight = 84;
PictureRef podium();

PictureRef medal(int rank, float side);  // 1 to 3, with its number
PictureRef numberPlate(bool isOwn);      // under any other rank
PictureRef ownRow(Size size);            // the player's own rank, below the list

}  // namespace look::ranks
