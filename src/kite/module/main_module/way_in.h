#pragma once
#include "engine/thumb.h"
#include "kite/kit/screen/badges.h"
#include "kite/kit/screen/module_manager.h"

namespace kite {

// A tap on the node opens the window.
inline void wayInto(engine::Node& node, std::string_view moduleName) {
  engine::onTap(node, [name = std::string(moduleName)] { the<ModuleManager>().open(name); },
                {.limit = engine::thumbRoll});
}

// Whether something waits in a window. What is counted there changes with messages of many names.
inline engine::NodeRef dotOf(std::string_view window) {
  auto dot = engine::make<look::Badge>();
  const auto show = [&dot = *dot, window] { dot.setDot(the<Badges>().waitingIn(window) > 0); };
  dot->run(engine::forever(engine::sequence({engine::call(show), engine::wait(1)})));
  return dot;
}

}  // namespace kite
