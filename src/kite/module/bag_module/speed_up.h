#pragma once
#include "kite/core/item_count.h"
#include "kite/message/build/timer.h"

namespace kite {

// Seconds that would still cost something.
inline double chargeable(const Timer& timer) { return timer.left.left() - timer.freeSeconds; }

// Uses speed-up items on a timer, after a question if much of them would be wasted, and closes the
// windows that offer them. The question is silenced under `asker`.
void useSpeedUps(const Timer& timer, ItemCount items, std::string asker);

}  // namespace kite
