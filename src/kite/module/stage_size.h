#pragma once
#include "engine/stage.h"
#include "kite/game/game.h"

namespace kite {

// What a phone has beyond the usual height.
inline float extraHeight() {
  constexpr float usualPhone = 1136;
  return std::max(the<engine::Stage>().size().height - usualPhone, 0.f);
}

// The spotlight at the head of a window. It takes half of the room that a taller phone has more.
inline engine::Size headSize(float usualHeight) {
  return {640, usualHeight + extraHeight() / 2};
}

}  // namespace kite
