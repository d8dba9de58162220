#pragma once
#include <cstdint>

namespace kite {

// A whole number from low to high, both included.
std::int64_t random(std::int64_t low, std::int64_t high);

// After a seed the numbers are the same each time; without one they differ in each run.
void seedRandom(std::uint32_t seed);

// The seed of a start: the six lowest digits of the time, in reverse order.
std::uint32_t seedOf(std::int64_t seconds);

}  // namespace kite
