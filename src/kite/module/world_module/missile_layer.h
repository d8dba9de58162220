#pragma once
#include "engine/node.h"

namespace kite {

// The missiles that the player has fired or is the target of, in flight over the world map. It
// keeps itself up to date.
engine::NodeRef missileLayer();

}  // namespace kite
