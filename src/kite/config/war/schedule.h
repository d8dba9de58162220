#pragma once
#include <cstdint>
#include <vector>

#include "kite/config/table_check.h"

namespace kite {

// The hours of a war that is fought on fixed weekdays. Times are written hhmm, one for each day.
struct HuoDongShiJianCfg {
  std::int32_t id = 0;
  std::vector<std::int32_t> kaifang;   // weekdays; 0 is Sunday
  std::vector<std::int32_t> bmjieshu;  // end of the sign-up
  std::vector<std::int32_t> kaishi;    // start of the war
  std::vector<std::int32_t> fenhong;   // the hours in which the tax of cities is collected

  void check(TableCheck& check) const {
    check.that(kaishi.size() == kaifang.size(), "each weekday needs a start");
  }
};

}  // namespace kite
