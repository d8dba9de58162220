#pragma once
#include "kite/config/bag/item.h"
#include "kite/message/build/timer.h"

namespace kite {

struct Role;

// How the kinds of timers differ.
struct TimerRule {
  std::int32_t itemType;    // speed-up items that serve it beside the general ones; 0: none at all
  const char* minutePrice;  // in CommonCfg: gold for a minute
  std::int64_t Role::* speed = nullptr;  // the attribute that makes it shorter, in 1/10000
};
const TimerRule& timerRule(TimerKind kind);
bool speedsUp(const ShengChanJiaSuCfg& item, TimerKind kind);

// The seconds that it takes this player.
std::int64_t getRealNeedTime(std::int64_t time, TimerKind kind, const Role& role);

// The gold that ends it now: for each minute that has begun beyond the free time.
std::int64_t finishPrice(TimerKind kind, double left, double freeSeconds = 0);
inline std::int64_t finishPrice(const Timer& timer) {
  return finishPrice(timer.kind, timer.left.left(), timer.freeSeconds);
}

}  // namespace kite
