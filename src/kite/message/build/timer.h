#pragma once
#include "kite/core/fields.h"

namespace kite {

// What takes time and can be hurried: steps of buildings, research, orders in queues. Also the
// `type` of CommonSpeedUpReq.
enum class TimerKind : std::int32_t {
  Building = 1,
  Research,
  Weapon,
  Ammo,
  WarShip,
  Refit,
  Remodel,
  Workshop
};

// Something that runs now.
struct Timer {
  TimerKind kind = TimerKind::Building;
  std::int32_t id = 0;     // building or technology; of an order: where it is made
  std::int32_t index = 0;  // type of the building, number of the order
  Countdown left;
  std::int64_t total = 0;
  double freeSeconds = 0;  // finishing costs nothing within so many of the last ones
  bool helped = true;      // nobody can be asked for help anymore
};

}  // namespace kite
