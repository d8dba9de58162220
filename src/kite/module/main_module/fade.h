#pragma once
#include "engine/node.h"

namespace kite {

// Parts of the main screen make room for a closer look at the scene.
inline void fade(engine::Node& part, bool shown) {
  using namespace engine;
  part.run(shown ? sequence({show(), fadeIn(0.2)}) : sequence({fadeOut(0.2), hide()}), "fade");
}

}  // namespace kite
