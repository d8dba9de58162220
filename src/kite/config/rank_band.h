#pragma once
#include <cstdint>

namespace kite {

// The ranks that share a reward, both ends included. Tables write {4, 10}, {1} for a single rank,
// and {51, -1} for "51 and below".
struct RankBand {
  std::int32_t first = 0, last = 0;

  bool isSingle() const { return last == 0 || last == first; }
  bool isOpen() const { return last < 0; }
  bool holds(std::int64_t rank) const {
    return rank > 0 && rank >= first && (isOpen() || rank <= (isSingle() ? first : last));
  }
};

}  // namespace kite
