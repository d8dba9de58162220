/*
 * Turns a weekday's HHMM time into the seconds left until it comes round.
 */
#include "kite/rule/war/schedule.h"

namespace kite {

std::int64_t secondsUntil(const HuoDongShiJianCfg& row,
                          std::vector<std::int32_t> HuoDongShiJianCfg::* times, int weekday,
                          std::int64_t secondOfDay) {
  std::size_t place = 0;
  for (std::size_t i = 0; i < row.kaifang.size(); ++i)
    if (row.kaifang[i] == weekday) place = i;
  const auto hhmm = place < (row.*times).size() ? (row.*times)[place] : 0;
  // 2030 becomes 73800. At second 75600 that is 1800 ago, so 84600 remain; a time reached exactly
  // also counts as a full day away.
  const auto left = hhmm / 100 * 3600 + hhmm % 100 * 60 - secondOfDay;
  return left > 0 ? left : left + 86400;
}

}  // namespace kite
