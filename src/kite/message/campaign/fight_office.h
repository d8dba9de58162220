#pragma once
#include <vector>

#include "kite/message/records.h"

namespace kite {

struct OfficeInfoReq {};

struct OfficeInfoRsp {
  std::vector<KeyInt32> taskList;  // 1 active, 3 reward taken
  std::vector<KeyInt32> boxList;   // 2 reward taken
};

}  // namespace kite
