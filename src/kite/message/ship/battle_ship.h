#pragma once
#include <cstdint>
#include <vector>

#include "kite/core/fields.h"

namespace kite {

// A warship lies in a slot of a carrier, or in a place of the depot, which is carrier 0.
struct WarShipInfo {
  std::int32_t shipIdx = 0;
  std::int32_t index = 0;
  std::int32_t id = 0;
  std::int32_t lv = 0;
  Local<bool> isSame;  // the carrier that it is offered to has one like it
};

struct ShipFleetInfoReq {
  std::int32_t shipIdx = 0;  // 0: every carrier
};

struct ShipFleetInfoRsp {
  std::int32_t shipIdx = 0;
  std::vector<WarShipInfo> warShipList;
};

struct ShipFleetDepotInfoReq {};

struct ShipFleetDepotInfoRsp {
  std::vector<WarShipInfo> warShipList;
};

// First all places that are empty by now, then those that hold something new.
struct ShipFleetWarShipNotify {
  std::vector<WarShipInfo> delWarShipList;
  std::vector<WarShipInfo> warShipList;
};

struct ShipFleetUsedWarShipReq {
  std::int32_t idx = 0;  // the slot
  std::int32_t shipIdx = 0;
  std::int32_t opType = 0;      // 1 mounts, else it takes off
  std::int32_t oldShipIdx = 0;  // where the warship lies now
  std::int32_t oldIdx = 0;
};

struct ShipFleetUsedWarShipRsp {
  std::int32_t opType = 0;
};

// All slots of a carrier at once: empties them, or fills the empty ones with the depot's best.
enum class AllSlots : std::uint8_t { TakeOff, Fill };

struct ShipFleetQuickTakeOffReq {
  std::int32_t shipIdx = 0;
  std::int32_t opType = 0;  // AllSlots
};

struct ShipFleetQuickTakeOffRsp {
  std::int32_t opType = 0;
};

struct WarShipProduction {
  std::int32_t idx = 0;    // queue, from 1
  std::int32_t state = 0;  // 1 running, 2 finished
  std::int64_t timeSecs = 0;
  std::int32_t warShipCfgId = 0;
};

struct ShipFleetWarShipQueueReq {};

struct ShipFleetWarShipQueueRsp {
  std::vector<WarShipProduction> warShipPrdList;
};

// What is put in decides what may come out.
struct ShipFleetWarShipProduceReq {
  std::int64_t baoShi = 0;
  std::int64_t tong = 0;
  std::int64_t tie = 0;
  std::int64_t you = 0;
  std::int32_t prdIdx = 0;
};

struct ShipFleetWarShipProduceRsp {};

struct ShipFleetWarShipSpeedReq {
  std::int32_t idx = 0;
};

struct ShipFleetWarShipSpeedRsp {
  std::int32_t idx = 0;
  std::int64_t timeSecs = 0;
};

struct ShipFleetWarShipFinishReq {
  std::int32_t idx = 0;
};

struct ShipFleetWarShipFinishRsp {
  std::int32_t idx = 0;
  std::int32_t warShipCfgId = 0;
};

// Everything in the depot of these qualities and types.
struct ShipFleetWarShipDecomposeReq {
  std::int32_t idx = 0;
  std::vector<std::int32_t> colorList;
  std::vector<std::int32_t> typeList;
};

struct ShipFleetWarShipDecomposeRsp {};

struct ShipFleetWarShipUpgradeReq {
  std::int32_t idx = 0;
  std::int32_t shipIdx = 0;
  std::int32_t opeType = 0;  // 1: as far as it goes
};

struct ShipFleetWarShipUpgradeRsp {
  std::int32_t id = 0;
  std::int32_t level = 0;
  std::int32_t opeType = 0;
};

// Every kind that the player has ever had.
struct ShipFleetOwnIdReq {};

struct ShipFleetOwnIdRsp {
  std::vector<std::int32_t> idList;
};

struct WarShipLog {
  std::int64_t secs = 0;
  std::int32_t warShipCfgId = 0;
};

struct ShipFleetPrdLogReq {
  std::int32_t cate = 0;
};

struct ShipFleetPrdLogRsp {
  std::int32_t cate = 0;
  std::vector<WarShipLog> logList;
};

// A warship goes from where it lies into the slot of its kind.
struct WarShipShift {
  std::int32_t oldShipIdx = 0;
  std::int32_t oldIdx = 0;
};

// Brings the ships of a combination together on one carrier.
struct ShipFleetUseFormulaReq {
  std::int32_t id = 0;
  std::int32_t shipIdx = 0;
  std::vector<WarShipShift> locShifts;
};

struct ShipFleetUseFormulaRsp {};

}  // namespace kite
