#pragma once
#include "look/scenery/units.h"

// The islands, stones, pieces and dice of the board game.
namespace look::board {

using engine::PictureRef;

// One strip of the board. The road's points have y downward; a gap between two of them that is
// longer than an island's reach gets a bridge.
PictureRef ground(const std::vector<Point>& road, Size whole, Rect strip);

// Stones and what stands on them are drawn around `stoneCentre`, counted from the bottom left.
inline constexpr Size stoneSize{96, 110};
inline constexpr Point stoneCentre{48, 32};
PictureRef stone(int quality);  // 1: a plain one
PictureRef startFlag();
PictureRef stoneSign(const std::string& icon, int quality);  // "gift", or the name of an icon
PictureRef targetMarker();
PictureRef finishChest();

Art piece(UnitModel model, bool isOwn, bool headsUp);  // up and left, or down and right
PictureRef namePlate(bool isOwn);                      // it stretches

PictureRef die(int top, float side);
PictureRef burst(float side);  // golden rays

}  // namespace look::board
