#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/core/fields.h"

// Records that the messages of several features carry.
namespace kite {

struct KeyUInt16 {
  std::uint16_t key = 0;
  std::uint16_t value = 0;
};

struct KeyInt32 {
  std::int32_t key = 0;
  std::int32_t value = 0;
};

struct KeyUInt32 {
  std::uint32_t key = 0;
  std::uint32_t value = 0;
};

struct KeyInt64 {
  std::int64_t key = 0;
  std::int64_t value = 0;
};

struct KeyString {
  std::int32_t key = 0;
  std::string value;
};

struct Key64Int32 {
  std::int64_t key = 0;
  std::int32_t value = 0;
};

struct NameInt64 {
  std::string name;
  std::int64_t value = 0;
};

struct NameString {
  std::string name;
  std::string value;
};

// One place of a bag: an item, a piece of equipment, a card or an adjutant. What `level`, `diy` and
// the lists mean is up to the feature that owns the item.
struct ItemData {
  std::int32_t pos = 0;
  std::int32_t itemId = 0;
  std::int64_t count = 0;
  std::int64_t exp = 0;  // when it expires, in server seconds; 0: never
  std::int32_t level = 0;
  std::int32_t diy = 0;
  std::vector<std::int32_t> extList1;
  std::vector<std::int32_t> extList2;
  std::int32_t weaponId = 0;  // an energy card's weapon and its slot there
  std::int32_t slot = 0;
};

struct BuildingRecord {
  std::int32_t id = 0;
  std::int32_t type = 0;
  std::int32_t lv = 0;
  Countdown leftTime;
  std::int64_t totalTime = 0;
  std::int32_t isTuPo = 0;  // breakthrough: 0 none, 1 running or waiting, 2 done
  std::int32_t isHelped = 0;
};

struct WeaponRecord {
  std::int32_t id = 0;
  std::int64_t amount = 0;
};

// An order in a production queue: weapons, ammunition, refits, goods of the workshop.
struct ProduceUnit {
  std::int32_t buildId = 0;
  std::int32_t index = 0;
  std::int32_t weaponId = 0;
  std::int64_t amount = 0;
  std::int32_t status = 0;  // 0 waiting, 1 running, 2 finished
  Countdown leftTime;
  std::int64_t ttlTime = 0;
};

}  // namespace kite
