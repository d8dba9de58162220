#pragma once
#include <cstdint>

#include "engine/clock.h"

namespace kite {

// The client's own clock, which every countdown and timer reads: seconds and milliseconds since
// 1970 that only run forward.
double getTimerS();
std::int64_t getTimer();

// The game server's clock in seconds, which runs on between its answers and jumps at each. Times
// that the server sends as a date are compared with it.
double getServerTime();
void setServerTime(double seconds);

// Replaces the clock behind them until the next call; null brings back the running one. The
// server's time is then not known, and the same.
void useClock(const engine::Clock* clock);

}  // namespace kite
