#pragma once
#include "engine/touch.h"
#include "kite/kit/module_manager.h"

namespace kite {

// A tap on the node opens the window, if there is such a window.
inline void wayInto(engine::Node& node, std::string_view moduleName) {
  if (!the<ModuleManager>().getModuleCfg(moduleName)) return;
  engine::onTap(node, [name = std::string(moduleName)] { the<ModuleManager>().open(name); });
}

}  // namespace kite
