#pragma once
#include <vector>

#include "kite/message/records.h"

namespace kite {

struct SystemOptionInfoReq {};

struct SystemOptionInfoRsp {
  std::vector<KeyUInt16> infoList;  // 1000: on
};

}  // namespace kite
