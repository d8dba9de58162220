#pragma once
#include <cstdint>

// The windows that belong to single draws.
namespace kite {

// What an officer would be worth in each quality, at one level.
struct OfficerClassAttributeMod {
  std::int32_t junguanId = 0;
  std::int32_t shengjiLv = 90;
};

// Chooses the carrier that is traded for the one that an activity gives.
struct TimeShipChangeMod {
  std::int32_t actId = 0;
  std::int32_t buyId = 0;
};

}  // namespace kite
