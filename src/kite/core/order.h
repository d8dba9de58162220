#pragma once
#include <cstddef>
#include <functional>
#include <vector>

namespace kite {

// The places 0 to count - 1, sorted; equal ones keep their order. One sort serves all types of
// rows: each std::stable_sort of its own takes long to compile.
std::vector<std::size_t> stableOrder(std::size_t count,
                                     const std::function<bool(std::size_t, std::size_t)>& before);

}  // namespace kite
