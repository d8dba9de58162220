#pragma once
#include "kite/kit/screen/module_manager.h"
#include "look/widgets/click.h"

namespace kite {

// A tap on the node opens the window.
inline void wayInto(engine::Node& node, std::string_view moduleName) {
  look::onClick(node, [name = std::string(moduleName)] { the<ModuleManager>().open(name); });
}

}  // namespace kite
