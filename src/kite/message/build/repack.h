#pragma once
#include <vector>

#include "kite/message/records.h"

namespace kite {

struct ReformInfoReq {};

struct ReformInfoRsp {
  std::vector<ProduceUnit> unitArray;
};

}  // namespace kite
