#pragma once
#include "kite/message/records.h"

// Factories, their units and ammunition.
namespace kite {

struct ArmoryMod {
  std::int32_t id = 0;     // factory
  std::int32_t index = 0;  // its kind of units instead, which comes first
  std::int32_t page = 0;   // unit to show first; 0: the best
  std::int32_t tabIndex = 1;
};
struct ArmoryProducingMod {
  std::int32_t buildId = 0;
};
struct AmmunitionMod {};
struct AmmoApplyMod {
  std::int32_t ammoId = 0;
};
struct NewWeaponMod {
  std::int32_t index = 0;  // unit
};

namespace EventName {

struct ARMORY_PRODUCE_COMPLETE {
  ProduceUnit unit;
};

}  // namespace EventName
}  // namespace kite
