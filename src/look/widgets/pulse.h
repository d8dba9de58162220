#pragma once
#include "engine/action.h"
#include "engine/node.h"

namespace look {

// The button of the step that is due asks for a tap.
inline void pulse(engine::Node& button) {
  using namespace engine;
  button.run(forever(sequence({scaleTo(0.6, 1.04f), scaleTo(0.6, 1)})), "pulse");
}

}  // namespace look
