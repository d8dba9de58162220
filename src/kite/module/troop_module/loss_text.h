#pragma once
#include <algorithm>
#include <optional>

#include "kite/config/troop/march.h"
#include "kite/kit/edition.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/role/role.h"

namespace kite {

// What low morale adds to the losses of every fight.
inline std::int32_t lossesOfMorale() {
  const auto* morale = moraleRow(role().shiQi);
  return morale ? morale->sunbinglv : 0;
}

// What becomes of the units that fall in a campaign fight, which may have its own repair rate.
inline std::string lossText(std::optional<std::int32_t> repairRate) {
  constexpr std::int32_t chapterRow = 1;
  if (isFantiGloal()) return "";
  const auto more = lossesOfMorale();
  if (repairRate) return getLang("army_38", std::max(0, *repairRate - more) / 100.0);
  const auto* row = config<SunBingLvCfg>().find(chapterRow);
  return row ? getLang("army_37", (row->sunbinglv + more) / 100.0) : "";
}

}  // namespace kite
