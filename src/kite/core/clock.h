#pragma once
#include <cstdint>

#include "engine/clock.h"

namespace kite {

// The client's own clock, which every countdown and timer reads: seconds and milliseconds since
// 1970 that only run forward. Server time is another thing.
double getTimerS();
std::int64_t getTimer();

// Replaces the clock behind them until the next call; null brings back the running one.
void useClock(const engine::Clock* clock);

}  // namespace kite
