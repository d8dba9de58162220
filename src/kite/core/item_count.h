#pragma once
#include <cstdint>

namespace kite {

// So many of an item: a reward, a price. Tables write it as {20000001, 50}.
struct ItemCount {
  std::int32_t id = 0;
  std::int64_t count = 0;
};

}  // namespace kite
