#pragma once
#include "kite/config/war/schedule.h"

namespace kite {

// Seconds until one of the row's times, such as `&HuoDongShiJianCfg::kaishi`. A time that has
// passed means tomorrow, and a weekday without a war takes the times of the first one.
std::int64_t secondsUntil(const HuoDongShiJianCfg& row,
                          std::vector<std::int32_t> HuoDongShiJianCfg::* times, int weekday,
                          std::int64_t secondOfDay);

}  // namespace kite
