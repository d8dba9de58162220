/*
 * Looks up how a kind of timer is served and prices ending it early.
 */
#include "kite/rule/timer.h"

#include <cmath>

#include "kite/rule/rates.h"
#include "kite/rule/role.h"

namespace kite {

const TimerRule& timerRule(TimerKind kind) {
  // Indexed by the value of TimerKind, which starts at 1; hence the empty first row. Keep the
  // order of the enum.
  static constexpr TimerRule rules[] = {
      {},
      {.itemType = 3, .minutePrice = "Jianzhu_jinBi"},
      {.itemType = 4, .minutePrice = "yanjiu_jinBi"},
      {.itemType = 2, .minutePrice = "bingzhong_jinBi"},
      {.minutePrice = "bingzhong_jinBi", .general = false},
  };
  return rules[std::size_t(kind)];
}

// With 125.2 seconds left and 60 free, 126 - 60 = 66 seconds are charged as two minutes.
std::int64_t finishPrice(TimerKind kind, double left, std::int64_t freeSeconds) {
  const auto seconds = std::int64_t(std::ceil(left)) - freeSeconds;
  return perStarted(seconds, 60) * commonCfg(timerRule(kind).minutePrice);
}

}  // namespace kite
