#pragma once
#include "engine/node.h"

namespace kite {

// For officials: inviting players, and the applications that wait. None for other members.
engine::NodeRef recruitingBar();

}  // namespace kite
