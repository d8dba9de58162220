#pragma once
#include <cstdint>
#include <vector>

#include "kite/config/table.h"

namespace kite {

// What a VIP level gives. The numbers of its functions are those of the columns.
struct vipDengjiCfg {
  std::int32_t id = 0;
  std::vector<std::int32_t> Gongneng;  // from 1: Gongneng_1 is the first
  std::int32_t hangmujiesuo = 0;       // carriers
};

}  // namespace kite
