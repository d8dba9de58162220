#pragma once
#include <functional>

#include "engine/box.h"

namespace kite {

// The dark backdrop behind a node, which keeps all touches from what lies below; windows and
// pop-ups have theirs already. A tap on it calls `clickHandler`. A second call replaces it.
void addUIShowEffect(engine::Box& node, std::function<void()> clickHandler = {});

// A black flash over the whole screen.
void swichWithBackMask();

// Blocks all touches for a while.
void addMaskTouch(double duration);

}  // namespace kite
