#pragma once
#include <cstdint>

namespace kite {

// The rules of the peak war, or with type 1 those of the siege of the capital.
struct TopWarRuleMod {
  std::int32_t type = 0;
};

}  // namespace kite
