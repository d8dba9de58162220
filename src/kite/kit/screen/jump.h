#pragma once
#include "kite/event/jump.h"
#include "kite/kit/screen/module_cfg.h"

namespace kite {

// Follows the link if its conditions are met. A way into a scene closes all full-screen windows;
// any other leaves closing to the caller, who may be gone afterwards. False: it was refused.
bool go(const Jump& jump);
inline void goToTile(int scene, int x, int y) {
  go({.scene = scene, .place = engine::Point{float(x), float(y)}});
}

// Opens a window whose name and load data come from a table or a message.
void openByName(std::string_view moduleName, const LoadValues& loadData = {},
                Reopen reopen = Reopen::No);

}  // namespace kite
