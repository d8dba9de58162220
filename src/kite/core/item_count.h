#pragma once
#include <cstdint>

namespace kite {

// An item and an amount, as in a reward or a price. Tables write it as {20000001, 50}.
struct ItemCount {
  std::int32_t id = 0;
  std::int64_t count = 0;
};

}  // namespace kite
