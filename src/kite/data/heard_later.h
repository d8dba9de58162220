#pragma once
#include <algorithm>

#include "kite/core/fields.h"

namespace kite {

// While one of these lives, countdowns are sent with so many seconds less: a server that is late
// works out how long something takes from when it happened, but the client counts from now.
class HeardLater {
 public:
  explicit HeardLater(double seconds) : _before(_seconds) { _seconds = seconds; }
  ~HeardLater() { _seconds = _before; }
  HeardLater(const HeardLater&) = delete;

  // Never 0 while something runs, since that would say that it has ended.
  static double left(const Countdown& countdown) {
    const double left = countdown.left();
    return left > 0 && _seconds > 0 ? std::max(1.0, left - _seconds) : left;
  }

 private:
  static inline double _seconds = 0;
  const double _before;
};

}  // namespace kite
