#pragma once
#include <algorithm>
#include <cstdint>

#include "kite/core/clock.h"

// Field types with a behavior of their own, for messages and records.
namespace kite {

// Seconds that were left when the message arrived; the field notes that time itself. What was sent
// stays readable: above 0 it still says "busy" when nothing is left.
struct Countdown {
  std::int64_t sent = 0;
  double at = getTimerS();

  double left() const {
    return sent <= 0 ? double(sent) : std::max(0.0, sent - (getTimerS() - at));
  }
  friend bool operator==(const Countdown& a, const Countdown& b) { return a.sent == b.sent; }
};

// Written by the client only; the wire skips it. `Local<bool> isSend;` reads and writes like a
// bool.
template <class T>
struct Local {
  T value{};

  operator T&() { return value; }
  operator const T&() const { return value; }
  Local& operator=(T other) {
    value = std::move(other);
    return *this;
  }
  T* operator->() { return &value; }
  const T* operator->() const { return &value; }
};

}  // namespace kite
