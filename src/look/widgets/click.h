#pragma once
#include "look/widgets/button.h"

namespace look {

// For nodes that serve as buttons, such as icons and cards: a tap sounds like that on a button.
inline void onClick(engine::Node& node, std::function<void()> clicked,
                    engine::TapStyle style = {}) {
  engine::onTap(
      node,
      [clicked = std::move(clicked)] {
        playClick(clickSound);
        clicked();
      },
      style);
}

}  // namespace look
