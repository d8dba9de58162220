#pragma once
#include <cstdint>
#include <vector>

#include "kite/config/service/helper.h"

namespace kite {

// Where an item can be had: the advice on its topic (DaoJuBuZuCfg), then every shop, workshop or
// draw that has it anyway. Those need no row of their own.
std::vector<newxiaozhushouCfg> waysToGet(std::int32_t itemId);

}  // namespace kite
