#pragma once
#include "engine/picture.h"
#include "look/shapes.h"

// What people and things are presented on.
namespace look {

// Rays, rings and sparks in the colors of a quality.
engine::PictureRef spotlight(int quality, Size size);
// Lies above the figure that stands there, and darkens its lower part for texts.
engine::PictureRef footlight(Size size);
// A small one in a brass frame, and the plate for a word on its lower edge.
engine::PictureRef showcase(int quality, Size size);
engine::PictureRef showcaseTag();

}  // namespace look
