#pragma once
#include "engine/node.h"

namespace kite {

// Every widget of the kit with made-up things, alive, on one screen.
engine::NodeRef kitSheet();

}  // namespace kite
