#pragma once
#include <cstdint>

// The windows of recharge and gift activities.
namespace kite {

struct FirstChargeMod {};
struct FreeRechargeMod {};
struct SmallGiftMod {};
struct GrowthFundMod {};
struct OpeningPacksMod {};
struct WeekCardsMod {};

struct Act12116GiftMod {  // the luck gifts
  std::int32_t actId = 12116;
};

// The gifts that corps members have shared.
struct ShareCollectedMod {};

}  // namespace kite
