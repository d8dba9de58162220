#pragma once
#include "kite/event/jump.h"

namespace kite {

// Follows the link if its conditions are met. A way into a scene closes all full-screen windows;
// any other leaves closing to the caller, who may be gone afterwards. False: it was refused.
bool go(const Jump& jump);
inline void goToTile(int scene, int x, int y) {
  go({.scene = scene, .place = engine::Point{float(x), float(y)}});
}

}  // namespace kite
