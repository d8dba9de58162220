#pragma once
#include "kite/kit/screen/module_manager.h"

namespace kite {

// A tap on the node opens the window.
inline void wayInto(engine::Node& node, std::string_view moduleName) {
  engine::onTap(node, [name = std::string(moduleName)] { the<ModuleManager>().open(name); });
}

}  // namespace kite
