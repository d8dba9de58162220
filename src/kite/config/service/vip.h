#pragma once
#include <cstdint>
#include <map>

#include "kite/config/table.h"

namespace kite {

// What a VIP level gives.
struct vipDengjiCfg {
  std::int32_t id = 0;
  std::int64_t vipExp = 0;  // that reaches it; each piece of gold that is bought brings one
  std::map<std::int32_t, std::int32_t> Gongneng;  // by function: the columns Gongneng_1 and so on
  std::int32_t hangmujiesuo = 0;                  // carriers
};

}  // namespace kite
