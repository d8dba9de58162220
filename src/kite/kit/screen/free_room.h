#pragma once
#include <optional>

#include "engine/node.h"

namespace kite {

// Where a plate of this size hides the fewest texts and buttons, as the height of its lower edge.
// It lies in the middle from left to right, and stays at its `present` place unless another is much
// better. Texts within `floating` do not count, nor those behind a window or a dimmer.
float freeRoom(const engine::Node& floating, engine::Size size, std::optional<float> present);

}  // namespace kite
