#pragma once
#include <cstdint>
#include <vector>

#include "kite/message/records.h"

namespace kite {

// Each piece is owned on its own.
struct AmmoEntry {
  std::int32_t index = 0;
  std::int32_t id = 0;
  std::int64_t value1 = 0;  // durability left; a push with 0 takes it away
};

struct AmmoInfoReq {};

struct AmmoInfoRsp {
  std::vector<AmmoEntry> list;
};

struct AmmoInfoNotify {
  std::vector<AmmoEntry> list;
};

struct AmmoActiveInfoReq {};

struct AmmoActiveInfoRsp {
  std::vector<std::int32_t> list;
};

struct AmmoActiveReq {
  std::int32_t id = 0;
};

struct AmmoActiveRsp {
  std::int32_t id = 0;
};

struct AmmoProduceInfoReq {};

struct AmmoProduceInfoRsp {
  std::vector<ProduceUnit> unitList;  // weaponId is the ammunition's
};

struct AmmoProduceReq {
  std::int32_t ammoId = 0;
  std::int32_t amount = 0;
};

struct AmmoProduceRsp {
  ProduceUnit unit;
};

struct AmmoProduceNotify {
  std::vector<ProduceUnit> unitList;
};

// Finishes an order at once, for gold.
struct AmmoProduceSpeedUpReq {
  std::int32_t index = 0;
};

struct AmmoProduceSpeedUpRsp {};

struct AmmoDeproduceReq {
  std::int32_t index = 0;
};

struct AmmoDeproduceRsp {};

}  // namespace kite
