#pragma once
#include "look/festive/banner.h"

namespace look::festive {

// A banner without texts, for parts that write their own on it.
PictureRef bannerPicture(const Recipe& recipe, Size size);

}  // namespace look::festive
