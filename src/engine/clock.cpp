/*
 * Adds elapsed boot time to a start that the wall clock gives at most once, so a later change of
 * the system date does not move the result.
 */
#include "engine/clock.h"

#include <ctime>

namespace engine {
namespace {

// Runs on while the device sleeps.
double steady() {
  timespec now{};
  clock_gettime(CLOCK_BOOTTIME, &now);
  return double(now.tv_sec) + double(now.tv_nsec) / 1e9;
}

}  // namespace

Clock::Clock(Mode mode, double start) : _mode(mode), _start(start), _began(steady()) {
  // Zero stands for now.
  if (start != 0) return;
  timespec now{};
  clock_gettime(CLOCK_REALTIME, &now);
  _start = double(now.tv_sec) + double(now.tv_nsec) / 1e9;
}

double Clock::seconds() const {
  return _start + _ahead + (_mode == Mode::Running ? steady() - _began : 0);
}

}  // namespace engine
