#pragma once
#include "kite/config/corps/treasure.h"
#include "kite/rule/rates.h"

namespace kite {

inline const JTBXtcommonCfg& treasureRules() {
  static const JTBXtcommonCfg none;
  const auto* row = config<JTBXtcommonCfg>().find(1);
  return row ? *row : none;
}

// The older the server, the richer its chests.
inline std::int32_t treasureTier(std::int32_t openDays) {
  const auto& ranges = treasureRules().kaifushijian;
  for (std::size_t i = 0; i < ranges.size(); ++i)
    if (ranges[i].first <= openDays && openDays <= ranges[i].last) return std::int32_t(i) + 1;
  return 1;
}

// The gold that opens a chest at once.
inline std::int64_t chestHurryPrice(double secondsLeft) {
  return perStarted(std::int64_t(secondsLeft), treasureRules().jiasubeilv);
}

}  // namespace kite
