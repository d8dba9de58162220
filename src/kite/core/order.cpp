/*
 * Sorts indices instead of rows: before() compares the rows behind two indices, and the first
 * element of the result is the index of the row that comes first.
 */
#include "kite/core/order.h"

#include <algorithm>
#include <numeric>

namespace kite {

std::vector<std::size_t> stableOrder(std::size_t count,
                                     const std::function<bool(std::size_t, std::size_t)>& before) {
  std::vector<std::size_t> places(count);
  std::iota(places.begin(), places.end(), 0);
  std::stable_sort(places.begin(), places.end(),
                   [&](std::size_t a, std::size_t b) { return before(a, b); });
  return places;
}

}  // namespace kite
