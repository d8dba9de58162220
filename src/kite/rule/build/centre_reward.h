#pragma once
#include "kite/config/build/centre_reward.h"
#include "kite/config/table.h"

// Rewards for the level of the command center, claimed one after the other.
namespace kite {

namespace GameDef {
constexpr std::int32_t MOD_REWARDS_CENTER_ID = 9001;  // of the reminder that one waits
}  // namespace GameDef

// The level whose reward comes after that of level `claimed`; 0 while it has not been reached.
inline std::int32_t nextCentreReward(std::int32_t claimed, std::int32_t level) {
  for (const auto& row : config<ZHZXjiangliCfg>())
    if (row.id > claimed) return row.id <= level ? row.id : 0;
  return 0;
}

}  // namespace kite
