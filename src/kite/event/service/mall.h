#pragma once
#include <cstdint>

namespace kite {

struct StoreMod {
  std::int32_t index = 1;  // 1 to 4: the mall's tabs, 5 weekly offers, 6 black market
};
// Asks how many of an item to buy in the mall.
struct StoreBuyMod {
  std::int32_t id = 0;
  std::int64_t count = 1;  // that the player begins with
};
struct VipMod {};
struct VipRewardMod {
  std::int32_t index = 1;  // 1 the packages of the levels, 2 the daily package
};
struct RechargeLimitMod {};
struct SendGoldMod {};  // the event of the server's first days

}  // namespace kite
