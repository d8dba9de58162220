#pragma once
#include "engine/picture.h"

namespace look {

// The fleet at anchor by night, for the foot of a window. It has no sky and fades out at its upper
// edge, so that it melts into any dark ground, and it is dim enough for texts to stand on it.
engine::PictureRef anchorage();

}  // namespace look
