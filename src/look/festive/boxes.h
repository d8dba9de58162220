#pragma once
#include "look/festive/banner.h"

// What hides a prize: gift boxes, chests and cards. Palettes are those of colorsOf().
namespace look::festive {

// Both halves fill the same size, so that the closed box is one on the other.
Size boxSize(BoxKind kind, float width);
PictureRef boxHalf(BoxKind kind, Half half, float width, const std::string& palette);
PictureRef daisPicture(float width, const std::string& palette);
// Rays with sparks, for behind a box that opens or a prize.
PictureRef burst(float side);

// A decorated tree, with every other light on.
PictureRef festiveTree(float height, bool odd);
PictureRef snowDrift(Size size);

PictureRef cardBack(float side, const std::string& palette, const std::string& icon = "anchor");
PictureRef cardFace(float side);
// The table on which cards lie.
PictureRef cardTable(Size size, const std::string& palette);

}  // namespace look::festive
