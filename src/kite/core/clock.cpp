/*
 * Reads all times through one replaceable clock pointer and keeps the server's time as an offset
 * from it.
 */
#include "kite/core/clock.h"

namespace kite {
namespace {

const engine::Clock running;
const engine::Clock* current = &running;
double serverAhead = 0;

}  // namespace

double getTimerS() { return current->seconds(); }

std::int64_t getTimer() { return current->milliseconds(); }

double getServerTime() { return getTimerS() + serverAhead; }

void setServerTime(double seconds) { serverAhead = seconds - getTimerS(); }

void useClock(const engine::Clock* clock) {
  current = clock ? clock : &running;
  // The offset was measured against the previous clock.
  serverAhead = 0;
}

}  // namespace kite
