/*
 * Calls the painter again for each size it is given, rounded to whole units; without width or
 * height it paints nothing.
 */
#include "look/widgets/fitted_picture.h"

#include <cmath>

namespace look {

FittedPicture::FittedPicture(Painter paint, engine::Size wanted) : _paint(std::move(paint)) {
  setSize(wanted);
}

void FittedPicture::giveSize(engine::Size size) {
  Sprite::giveSize(size);
  if (size.width > 0 && size.height > 0)
    setPictureKeepSize(_paint({std::round(size.width), std::round(size.height)}));
}

}  // namespace look
