#pragma once
#include "engine/node.h"

namespace kite {

// Refreshes all views below a node, as if each had heard an event. Only checked builds can: there a
// text that changes by it shows that its view has missed something (refreshOn).
void refreshEveryView(const engine::Node& root);

}  // namespace kite
