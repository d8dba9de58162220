#pragma once
#include "engine/picture.h"

namespace look {

// The fleet at anchor by night, for the foot of a window. Its sky fades out at the upper
// edge, so that it melts into any dark ground, and it is dim enough for texts to stand on it.
engine::PictureRef anchorage();

}  // namespace look
