#pragma once
#include "engine/node.h"
#include "kite/kit/screen/layer_manager.h"

namespace kite {

// Whether another window or a pop-up lies above this one.
bool isCovered(const engine::Node& window);
// Whether one lies on the layer of pop-ups and small windows.
bool isAlertLayerTaken();
// Pop-ups and small windows lie on a layer above that of the other windows. One that is opened from
// them has to join them there, or it would open behind them.
LAYER layerToOpenOn(LAYER own);
// Whether any window lies above the main screen.
bool isWindowOpen();

}  // namespace kite
