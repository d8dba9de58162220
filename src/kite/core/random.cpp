/*
 * Draws from one shared generator, which its first use seeds from the clock.
 */
#include "kite/core/random.h"

#include <random>

#include "kite/core/clock.h"

namespace kite {
namespace {

std::mt19937& generator() {
  static std::mt19937 numbers(seedOf(std::int64_t(getTimerS())));
  return numbers;
}

}  // namespace

std::int64_t random(std::int64_t low, std::int64_t high) {
  // A high below low counts as low, so random(5, 3) gives 5.
  return std::uniform_int_distribution(low, std::max(low, high))(generator());
}

void seedRandom(std::uint32_t seed) { generator().seed(seed); }

std::uint32_t seedOf(std::int64_t seconds) {
  // For example, 1234567 gives 765432.
  std::uint32_t seed = 0;
  for (int digit = 0; digit < 6; ++digit, seconds /= 10)
    seed = seed * 10 + std::uint32_t(seconds % 10);
  return seed;
}

}  // namespace kite
