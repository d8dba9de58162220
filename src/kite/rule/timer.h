#pragma once
#include <cstdint>

// Everything that takes time and can be hurried: steps of buildings, research, orders in queues.
namespace kite {

// Also the `type` of CommonSpeedUpReq.
enum class TimerKind : std::int32_t { Building = 1, Research, Weapon, Ammo };

// How the kinds differ.
struct TimerRule {
  std::int32_t itemType = 0;      // the speed-up items that serve it beside the general ones
  const char* minutePrice = "";  // in CommonCfg: gold for a minute
  bool general = true;            // any items serve it
};
const TimerRule& timerRule(TimerKind kind);

// The gold that ends it now: for each minute that has begun beyond the free time.
std::int64_t finishPrice(TimerKind kind, double left, std::int64_t freeSeconds = 0);

}  // namespace kite
