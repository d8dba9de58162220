#pragma once
#include "engine/node.h"

namespace look {

// Every widget, alive, on one screen: to look at, and to try a change of the theme.
engine::NodeRef widgetSheet();

}  // namespace look
