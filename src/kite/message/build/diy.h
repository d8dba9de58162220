#pragma once
#include <vector>

#include "kite/message/records.h"

// The workshop's queue. The `weaponId` of its orders is the id of the goods.
namespace kite {

struct DiyProductionInfoReq {};

struct DiyProductionInfoRsp {
  std::vector<ProduceUnit> infoList;
};

struct DiyProductionNotify {
  enum Reason : std::int32_t { Added, Changed, Removed };
  ProduceUnit info;
  std::int32_t reason = Added;
};

struct DiyProductionMakeReq {
  std::int32_t itemId = 0;
  std::int32_t count = 0;
};

struct DiyProductionMakeRsp {};

struct DiyProductionCancelReq {
  std::int32_t index = 0;
};

struct DiyProductionCancelRsp {};

struct DiyProductionSpeedReq {
  std::int32_t index = 0;
};

struct DiyProductionSpeedRsp {};

}  // namespace kite
