#pragma once
#include <cstdint>
#include <vector>

#include "kite/message/records.h"

namespace kite {

struct CmderEquipBagReq {};

struct CmderEquipBagRsp {
  std::vector<ItemData> bagList;
};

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
