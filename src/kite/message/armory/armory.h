#pragma once
#include <cstdint>
#include <vector>

#include "kite/message/records.h"

namespace kite {

struct ProducerInfoReq {};

struct ProducerInfoRsp {
  std::vector<ProduceUnit> unitArray;
};

// An order that is new, goes on, or has ended.
struct ProduceNotify {
  std::int32_t type = 0;  // 1 new or next, 2 finished, 3 canceled, 5 shortened
  ProduceUnit updateUnit;
};

struct ProduceReq {
  std::int32_t id = 0;       // factory
  KeyInt32 producerData;     // unit and amount
  std::int32_t useGold = 0;  // 1: pays what is short
};

struct ProduceRsp {};

struct DeproduceReq {
  std::int32_t buildId = 0;
  std::int32_t index = 0;
};

struct DeproduceRsp {};

// Finishes an order at once, for gold.
struct ProduceSpeedUpReq {
  std::int32_t buildId = 0;
  std::int32_t index = 0;
};

struct ProduceSpeedUpRsp {};

struct ProducerActiveInfo {
  std::int32_t id = 0;                   // building
  std::vector<std::int32_t> activeList;  // units that it may make
};

struct ProducerActiveInfoReq {};

struct ProducerActiveInfoRsp {
  std::vector<ProducerActiveInfo> activeList;
};

struct ProducerActiveReq {
  std::int32_t id = 0;
  std::int32_t weaponId = 0;
};

struct ProducerActiveRsp {
  std::int32_t id = 0;
  std::int32_t weaponId = 0;
};

struct WeaponInfoReq {};

struct WeaponInfoRsp {
  std::vector<WeaponRecord> weaponList;
  std::vector<WeaponRecord> injuredList;
};

struct WeaponInfoNotify {
  std::vector<WeaponRecord> weaponList;  // what changed
};

struct WeaponInjuredNotify {
  std::vector<WeaponRecord> injuredList;
};

struct FixInjuredReq {
  std::int32_t id = 0;    // 0: all
  std::int32_t type = 0;  // pays with 1 gems, 2 gold
};

struct FixInjuredRsp {
  std::int32_t id = 0;
};

struct SweepFixInjuredRsp {
  std::int32_t result = 0;
};

struct InjuredWeaponFreeFixReq {};

struct InjuredWeaponFreeFixRsp {
  std::int32_t freeFixWeaponTimes = 0;
  std::vector<KeyInt64> resourceList;
};

struct GetInjuredPaybackReq {};

struct GetInjuredPaybackRsp {};

// The power and load of one unit.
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
