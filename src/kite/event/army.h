#pragma once
#include <cstdint>
#include <optional>
#include <vector>

#include "kite/message/formation.h"

namespace kite {

// The troops screen, and what its formation is set up for.
struct ArmyMod {
  std::int32_t enemyType = 1;
  std::int32_t tabId = 1;
  std::int32_t battleId = 0;
  std::int32_t chapterId = 0;
  std::int32_t zyId = 0;             // the main battle of a foggy one
  std::optional<std::int32_t> rp;    // rate of repairs, in hundredths of a percent
  std::vector<WeaponUnit> unitList;  // what is left of a shared enemy
};

}  // namespace kite
