/*
 * Lists the war ships of one carrier or of all, and the orders in their production queue. A
 * `shipIdx` of 0 asks for every carrier in the request, but means the depot in a ship.
 */
#pragma once
#include <cstdint>
#include <vector>

namespace kite {

struct WarShipInfo {
  std::int32_t shipIdx = 0;  // carrier that bears it; 0: in the depot
  std::int32_t index = 0;
  std::int32_t id = 0;
  std::int32_t lv = 0;
};

struct ShipFleetInfoReq {
  std::int32_t shipIdx = 0;  // 0: every carrier
};

struct ShipFleetInfoRsp {
  std::int32_t shipIdx = 0;
  std::vector<WarShipInfo> warShipList;
};

struct WarShipProduction {
  std::int32_t idx = 0;
  std::int32_t state = 0;  // 2: finished
  std::int64_t timeSecs = 0;
  std::int32_t warShipCfgId = 0;
};

struct ShipFleetWarShipQueueReq {};

struct ShipFleetWarShipQueueRsp {
  std::vector<WarShipProduction> warShipPrdList;
};

}  // namespace kite
