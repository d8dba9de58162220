#pragma once
#include <cstdint>
#include <vector>

#include "kite/message/records.h"

namespace kite {

struct BuildUpgrateNotify {
  std::vector<BuildingRecord> buildDatas;
  std::int32_t reason = 0;  // 1: an upgrade is complete
};

}  // namespace kite
