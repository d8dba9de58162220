#pragma once
#include <cstdint>
#include <functional>

// The second password, which guards what destroys things of value.
namespace kite {

struct SafeLockMod {
  enum Mode : std::int32_t { Enter = 1, SetUp };
  std::int32_t mode = Enter;
};

namespace EventName {

// Question: while the lock is closed its manager refuses, and calls `then` once it was opened.
struct SAFE_LOCK_CHECK {
  std::function<void()> then;
  bool refused = false;
};

}  // namespace EventName
}  // namespace kite
