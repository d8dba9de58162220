#pragma once
#include <string>

#include "engine/picture.h"

namespace engine {

// Writes a picture to a PNG file at so many pixels a point, to look at it without a window.
bool savePicture(const PictureRef& picture, double density, const std::string& pngPath);

}  // namespace engine
