#pragma once
#include "kite/message/records.h"

// Factories, their units and ammunition.
namespace kite {

struct ArmoryMod {
  std::int32_t id = 0;     // factory
  std::int32_t index = 0;  // a kind of units in place of the factory; 0: none
  std::int32_t page = 0;   // unit to show first; 0: the best
  std::int32_t tabIndex = 0;
  std::int32_t param1 = 0;  // the tab, as links give it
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
// The sheet of a unit: what it is worth in the player's hands. Its icons open it by themselves.
struct WeaponTipsMod {
  std::int32_t weaponId = 0;
};

namespace EventName {

struct ARMORY_PRODUCE_COMPLETE {
  ProduceUnit unit;
};

// Question: what an activity does for the making of units, in 1/10000.
struct PRODUCTION_BONUS {
  std::int64_t discount = 0, speed = 0;
};
// Question: what activities take off the gems for repairs, in 1/10000.
struct REPAIR_DISCOUNT {
  std::int64_t rate = 0;
};
// Question: whether servers are being merged, when repairs have prices of their own.
struct MERGE_STATE {
  bool isOn = false;
};

}  // namespace EventName
}  // namespace kite
