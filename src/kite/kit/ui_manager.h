#pragma once
#include <functional>

#include "engine/box.h"

namespace kite {

// The dark backdrop behind a pop-up, which keeps all touches from what lies below. `node` fills the
// screen; a second call replaces the backdrop. A tap on it calls `clickHandler`.
void addUIShowEffect(engine::Box& node, std::function<void()> clickHandler = {}, int opacity = 180);

// A black flash over the whole screen.
void swichWithBackMask();

// Blocks all touches for a while.
void addMaskTouch(double duration);

}  // namespace kite
