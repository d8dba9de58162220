#pragma once
#include <optional>

#include "kite/config/troop/march.h"
#include "kite/kit/edition.h"
#include "kite/kit/text/lang.h"

namespace kite {

// What becomes of the units that fall in a campaign fight, which may have its own repair rate.
inline std::string lossText(std::optional<std::int32_t> repairRate) {
  constexpr std::int32_t chapterRow = 1;
  if (isFantiGloal()) return "";
  if (repairRate) return getLang("army_38", *repairRate / 100.0);
  const auto* row = config<SunBingLvCfg>().find(chapterRow);
  return row ? getLang("army_37", row->sunbinglv / 100.0) : "";
}

}  // namespace kite
