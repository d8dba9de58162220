#pragma once
#include <cstdint>

namespace engine {

// The one source of time. Seconds since 1970 that only ever run forward, also while the device
// sleeps; a clock in manual mode moves only by advance(), so that tests and scripts step it.
class Clock {
 public:
  enum class Mode { Running, Manual };
  explicit Clock(Mode mode = Mode::Running, double start = 0);

  double seconds() const;
  std::int64_t milliseconds() const { return std::int64_t(seconds() * 1000); }
  void advance(double by) { _ahead += by; }
  bool manual() const { return _mode == Mode::Manual; }

 private:
  Mode _mode;
  double _start;      // seconds since 1970 when the clock was made
  double _began = 0;  // steady reading at that moment
  double _ahead = 0;
};

}  // namespace engine
