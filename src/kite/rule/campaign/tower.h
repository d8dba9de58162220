#pragma once
#include <algorithm>

#include "kite/config/campaign/tower.h"
#include "kite/message/campaign/tower.h"
#include "kite/rule/deed.h"

namespace kite {

namespace Deed {
constexpr DeedName TowerFloor = "TowerFloor";  // read from the state: the highest one cleared
}  // namespace Deed

namespace GameDef {
constexpr std::int32_t ITEM_ID_30000001 = 30000001;  // the tower's currency
}

// The level that unlocks the tower, and the lower one of the global traditional-Chinese edition.
constexpr std::int64_t usualTowerLevel = 30, earlyTowerLevel = 15;

// Floors that were cleared on an earlier day and not yet today.
constexpr std::int32_t floorsToSweep(const ExpeditionInfoRsp& tower) {
  return std::max(0, tower.maxIndex + 1 - tower.currIndex);
}

enum TrialBox : std::int32_t { TrialBoxUnmet, TrialBoxClaimable, TrialBoxClaimed };

}  // namespace kite
