#pragma once
#include <cstdint>

// The screens of the siege of the capital.
namespace kite {

struct CapitalWarMod {};
struct CapitalWarRewardsMod {
  std::int32_t index = 1;
};
struct CapitalWarSettlementMod {};
struct EnterAWarListMod {
  std::int32_t side = 0;
};

}  // namespace kite
