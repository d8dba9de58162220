#pragma once
#include "engine/picture.h"
#include "look/shapes.h"

// What people and things are presented on.
namespace look {

// Rays, rings and sparks in the colours of a quality. Its lower part is dark, for texts.
engine::PictureRef spotlight(int quality, Size size);

}  // namespace look
