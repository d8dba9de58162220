#pragma once
#include <cstdint>
#include <vector>

namespace kite {

// Which guide follows on what.
struct YinDaogongnengCfg {
  enum Function : std::int32_t { BattlePassed = 3 };
  struct Pair {
    std::int32_t key = 0, guide = 0;
  };
  std::int32_t id = 0;  // the function
  std::vector<Pair> gongneng;
};

}  // namespace kite
