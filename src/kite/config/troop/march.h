#pragma once
#include <cstdint>

#include "kite/config/table_check.h"

namespace kite {

// How many of the units that fall in a kind of fight are lost for good.
struct SunBingLvCfg {
  std::int32_t id = 0;
  std::int32_t sunbinglv = 0;  // in hundredths of a percent
};

// What troops still carry when the base has lost prosperity.
struct FanRongDuBuffCfg {
  std::int32_t id = 0;                   // holds from this share of the prosperity on, in 1/10000
  std::int32_t zaizhongjiangdi = 10000;  // share of the load

  void check(TableCheck& check) const {
    check.that(zaizhongjiangdi > 0 && zaizhongjiangdi <= 10000, "it is no share");
  }
};

}  // namespace kite
