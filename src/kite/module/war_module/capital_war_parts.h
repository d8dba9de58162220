#pragma once
#include "kite/manager/war/capital_war_manager.h"
#include "kite/module/tab_host.h"

// What the windows of the siege of the capital share.
namespace kite {

inline const char* sideName(std::int32_t side) {
  return side == DefenceSide ? "cityBattle_1004" : "city_attackers";
}

// The ranking of the last or the present siege. In the window of the war it explains the score and
// shows the player's rank below it.
enum class SiegeRanks : bool { InWar, AfterIt };
Tab siegeRankTab(std::int32_t type, SiegeRanks where);

}  // namespace kite
