#pragma once
#include "kite/config/item.h"
#include "kite/message/timer.h"

namespace kite {

// How the kinds of timers differ.
struct TimerRule {
  std::int32_t itemType;    // speed-up items that serve it beside the general ones; 0: none at all
  const char* minutePrice;  // in CommonCfg: gold for a minute
};
const TimerRule& timerRule(TimerKind kind);
bool speedsUp(const ShengChanJiaSuCfg& item, TimerKind kind);

// The gold that ends it now: for each minute that has begun beyond the free time.
std::int64_t finishPrice(TimerKind kind, double left, double freeSeconds = 0);
inline std::int64_t finishPrice(const Timer& timer) {
  return finishPrice(timer.kind, timer.left.left(), timer.freeSeconds);
}

}  // namespace kite
