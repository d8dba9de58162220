#pragma once
#include <cstdint>
#include <vector>

#include "kite/message/records.h"

namespace kite {

struct CmderEquipBagReq {};

struct CmderEquipBagRsp {
  std::vector<ItemData> bagList;
};

struct CmderEquipBagNotify {
  std::vector<ItemData> itemList;
};

struct CmderEquipOnOffReq {
  std::int32_t pos = 0;
  std::int32_t opType = 0;     // 1 puts on, 2 takes off
  std::int32_t autoTrans = 0;  // 1: the stones of the piece worn before move along
};

struct CmderEquipOnOffRsp {
  std::int32_t opType = 0;
  std::int32_t autoTrans = 0;  // 1: they did, 2: they did not fit
};

struct CmderEquipStrengthReq {
  std::int32_t pos = 0;
};

struct CmderEquipStrengthRsp {
  std::int32_t result = 0;
};

struct CmderEquipUpgradeReq {
  std::int32_t pos = 0;
};

struct CmderEquipUpgradeRsp {
  std::int32_t result = 0;  // 1, unless it failed by chance
};

struct CmderEquipUpQualityReq {
  std::int32_t pos = 0;
};

struct CmderEquipUpQualityRsp {};

struct CmderEquipBuyReq {
  std::int32_t id = 0;
};

struct CmderEquipBuyRsp {};

// Stones. The piece is named by its place and its item.
struct CmderEquipMagnetOnOffReq {
  std::int32_t pos = 0;
  std::int32_t weaponId = 0;
  std::int32_t opType = 0;  // 1 sets, 2 takes out
  std::int32_t index = 0;   // hole, 1 to 4
  std::int32_t itemId = 0;
};

struct CmderEquipMagnetOnOffRsp {
  std::int32_t opType = 0;
};

struct CmderEquipMagnetUpgradeReq {
  std::int32_t pos = 0;
  std::int32_t weaponId = 0;
  std::int32_t index = 0;
};

struct CmderEquipMagnetUpgradeRsp {};

struct CmderEquipMagnetOpenHoleReq {
  std::int32_t pos = 0;
  std::int32_t weaponId = 0;
  std::int32_t index = 0;
};

struct CmderEquipMagnetOpenHoleRsp {};

struct EquipCollect {
  std::int32_t suitType = 0;
  std::vector<std::int32_t> suitList;  // item ids collected
  std::vector<KeyInt32> suitState;     // tier, 1 when activated
};

struct CmderEquipCollectReq {};

struct CmderEquipCollectRsp {
  std::vector<EquipCollect> collectList;
};

}  // namespace kite
