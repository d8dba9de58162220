#include "kite/core/clock.h"

namespace kite {
namespace {

const engine::Clock running;
const engine::Clock* current = &running;

}  // namespace

double getTimerS() { return current->seconds(); }

std::int64_t getTimer() { return current->milliseconds(); }

void useClock(const engine::Clock* clock) { current = clock ? clock : &running; }

}  // namespace kite
