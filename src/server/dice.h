#pragma once
#include <cstdint>
#include <iterator>

namespace server {

// Chance that depends on its seed alone, for what must come out the same in every game.
class Dice {
 public:
  explicit Dice(std::uint64_t seed) : _state(seed) {}

  std::int64_t between(std::int64_t low, std::int64_t high) {  // both included
    return high <= low ? low : low + std::int64_t(next() % std::uint64_t(high - low + 1));
  }
  bool chance(std::int32_t percent) { return between(1, 100) <= percent; }
  template <class List>
  const auto& pick(const List& list) {  // it must not be empty
    return *std::next(std::begin(list), between(0, std::ssize(list) - 1));
  }

 private:
  std::uint64_t next() {
    std::uint64_t mixed = _state += 0x9E3779B97F4A7C15;
    mixed = (mixed ^ (mixed >> 30)) * 0xBF58476D1CE4E5B9;
    mixed = (mixed ^ (mixed >> 27)) * 0x94D049BB133111EB;
    return mixed ^ (mixed >> 31);
  }

  std::uint64_t _state;
};

}  // namespace server
