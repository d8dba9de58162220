#pragma once
#include <cstdint>
#include <vector>

#include "kite/message/records.h"

namespace kite {

struct BagInfoReq {};

struct BagInfoRsp {
  std::vector<ItemData> baseBagList;
  std::vector<ItemData> equipBagList;
  std::vector<ItemData> partBagList;
  std::int32_t equipCap = 0;
};

// Changed places only; an emptied one comes with a count of 0.
struct BagChangeNotify {
  std::vector<ItemData> baseBagList;
  std::vector<ItemData> equipBagList;
  std::vector<ItemData> partBagList;
};

}  // namespace kite
