#pragma once
#include "engine/touch.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"

namespace kite {

// A tap on the node opens the window, or says that there is none yet.
inline void wayInto(engine::Node& node, std::string_view moduleName) {
  engine::onTap(node, [name = std::string(moduleName)] {
    if (!the<ModuleManager>().getModuleCfg(name))
      return the<TipsWordManager>().showKey("common_not_open");
    the<ModuleManager>().open(name);
  });
}

}  // namespace kite
