#pragma once
#include "engine/picture.h"
#include "look/shapes.h"

// What people and things are presented on.
namespace look {

// Rays, rings and sparks in the colours of a quality.
engine::PictureRef spotlight(int quality, Size size);
// Lies above whoever stands there, and darkens his lower part for texts.
engine::PictureRef footlight(Size size);

}  // namespace look
