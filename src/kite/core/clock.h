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

// Makes all of these read another clock; null brings back the real one. This forgets the server's
// time, so getServerTime() equals getTimerS() until the next answer.
void useClock(const engine::Clock* clock);

}  // namespace kite
