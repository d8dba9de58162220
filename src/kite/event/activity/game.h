#pragma once
#include <cstdint>

// The windows of the boat race.
namespace kite {

// Chooses one of the carriers at home, and tells the choice by ACT_12156_SHIP_SELECT.
struct FairPlayShipChooseMod {
  std::int32_t shipId = 0;  // the index of the one that is chosen now
};

struct ActivityScheduleMod {};  // the rounds of the day

namespace EventName {

struct ACT_12156_SHIP_SELECT {
  std::int32_t shipIndex = 0;  // 0: none
};

}  // namespace EventName
}  // namespace kite
