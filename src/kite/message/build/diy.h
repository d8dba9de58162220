#pragma once
#include <vector>

#include "kite/message/records.h"

namespace kite {

struct DiyProductionInfoReq {};

struct DiyProductionInfoRsp {
  std::vector<ProduceUnit> infoList;
};

}  // namespace kite
