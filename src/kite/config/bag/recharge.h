#pragma once
#include <cstdint>

#include "kite/config/table_check.h"

namespace kite {

// Gold for real money.
struct ChongZhiCfg {
  std::int32_t id = 0;  // the price
  std::int64_t jinBi = 0;

  void check(TableCheck& check) const { check.that(jinBi > 0, "it brings nothing"); }
};

}  // namespace kite
