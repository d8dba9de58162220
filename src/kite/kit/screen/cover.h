#pragma once
#include "engine/node.h"

namespace kite {

// Whether another window or a pop-up lies above this one.
bool isCovered(const engine::Node& window);
// Whether one lies on the layer of pop-ups and small windows.
bool isAlertLayerTaken();
// Whether any window lies above the main screen.
bool isWindowOpen();

}  // namespace kite
