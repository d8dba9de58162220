#pragma once
#include "kite/config/item.h"
#include "kite/message/bag.h"

namespace kite {

enum class TimerKind : std::uint8_t { Building = 1, Research, Production };

// The type of the speed-up items that are made for it. Those of type 1 fit every timer.
constexpr std::int32_t speedUpType(TimerKind kind) {
  return kind == TimerKind::Building ? 3 : kind == TimerKind::Research ? 4 : 2;
}
constexpr bool fits(const ShengChanJiaSuCfg& item, TimerKind kind) {
  return item.type == 1 || item.type == speedUpType(kind);
}

// A running timer as its feature hands it to "ItemSpeedUpMod".
struct SpeedUpInfo {
  TimerKind type = TimerKind::Building;
  std::int32_t id = 0;     // of the building, the technology or the factory
  std::int32_t index = 0;  // building type, or place in the factory's queue
  Countdown time;
  std::int64_t freeTime = 0;  // the last seconds, which cost nothing
};

}  // namespace kite
