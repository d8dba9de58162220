#pragma once
#include "engine/node.h"

namespace kite {

// Today's development points with their chests, and the ways to the assistant's two windows.
engine::NodeRef developmentPanel();

}  // namespace kite
