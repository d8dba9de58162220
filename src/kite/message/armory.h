/*
 * Three parameterless queries and their replies, which list production orders, weapons with the
 * injured ones apart, and each unit's power.
 */
#pragma once
#include <cstdint>
#include <vector>

#include "kite/message/records.h"

namespace kite {

// armory/armory.h defines these same types, so one source file cannot include both headers.
struct ProducerInfoReq {};

struct ProducerInfoRsp {
  std::vector<ProduceUnit> unitArray;
};

struct WeaponInfoReq {};

struct WeaponInfoRsp {
  std::vector<WeaponRecord> weaponList;
  std::vector<WeaponRecord> injuredList;
};

// Of one unit.
struct WeaponPower {
  std::int32_t id = 0;
  std::int64_t power = 0;
  std::int64_t payload = 0;
};

struct WeaponPowerListReq {};

struct WeaponPowerListRsp {
  std::vector<WeaponPower> weaponPowerList;
};

}  // namespace kite
