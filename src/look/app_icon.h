#pragma once
#include "engine/picture.h"

namespace look {

// The icon of the game's window: a brass anchor on navy.
engine::PictureRef appIcon();

}  // namespace look
