/*
 * Keeps the differences between timer kinds in one table, from which speed-up items, shortened
 * times and finishing prices are worked out.
 */
#include "kite/rule/build/timer.h"

#include <cmath>
#include <map>

#include "kite/rule/common.h"
#include "kite/rule/rates.h"
#include "kite/rule/role/role.h"

namespace kite {

const TimerRule& timerRule(TimerKind kind) {
  static const std::map<TimerKind, TimerRule> rules = {
      {TimerKind::Building, {3, "Jianzhu_jinBi"}},
      {TimerKind::Research, {4, "yanjiu_jinBi", &Role::keJiRate}},
      {TimerKind::Weapon, {2, "bingzhong_jinBi"}},
      {TimerKind::Ammo, {0, "bingzhong_jinBi"}},
      {TimerKind::Refit, {0, "bingzhong_jinBi"}},
      {TimerKind::Remodel, {0, "bingzhong_jinBi"}},
      {TimerKind::Workshop, {0, "bingzhong_jinBi"}},
      {TimerKind::WarShip, {0, "bingzhong_jinBi"}},
  };
  // A kind without an entry makes at() throw, so a new TimerKind needs a rule here.
  return rules.at(kind);
}

bool speedsUp(const ShengChanJiaSuCfg& item, TimerKind kind) {
  constexpr std::int32_t anyTimer = 1;
  const auto type = timerRule(kind).itemType;
  // Type 0 is tested first, because even general items must not serve such timers.
  return type != 0 && (item.type == anyTimer || item.type == type);
}

std::int64_t getRealNeedTime(std::int64_t time, TimerKind kind, const Role& role) {
  const auto speed = timerRule(kind).speed;
  // Without a speed attribute the bonus is 0; the null check must come before the member is read.
  return shortened(time, speed ? role.*speed : 0);
}

std::int64_t finishPrice(TimerKind kind, double left, double freeSeconds) {
  // The clocks of client and server differ by a moment, which begins no further minute.
  const auto seconds = std::int64_t(std::round(left - freeSeconds));
  // With 125 seconds left and 30 free, 95 remain, which is two started minutes.
  return perStarted(seconds, 60) * commonCfg(timerRule(kind).minutePrice);
}

}  // namespace kite
