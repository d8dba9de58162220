#pragma once
#include "kite/config/war/warlord.h"
#include "kite/message/war/warlord.h"
#include "kite/message/world/march.h"
#include "kite/rule/commander/prosperity.h"
#include "kite/rule/world/map_events.h"

// The rules of the warlord war that client and server share.
namespace kite {

namespace GameDef {
inline constexpr std::int32_t YYHD_ACT_12119_ID = 12119;        // it is also an activity
inline constexpr std::int32_t ITEM_WARLORD_PROTECT = 23000046;  // protects a base in this war
}  // namespace GameDef

enum WarlordStage : std::int32_t {
  WarlordAnnounced = 1,
  WarlordMovingIn,
  WarlordMustering,
  WarlordFighting,
  WarlordResults
};
constexpr bool isWarlordOpen(std::int32_t state) {
  return state >= WarlordMovingIn && state <= WarlordFighting;
}
bool canJoinWarlord(std::int32_t state, double stateStart, double now);

// What a base holds in this war.
inline constexpr std::int32_t warlordResources[] = {20000002, 20000003, 20000004, 20000005,
                                                    20000006};

// The price of the next use of a skill; none when all uses are made.
std::optional<std::int64_t> skillPrice(const std::vector<std::int64_t>& prices, std::int64_t used);

// The capacity that a base of this prosperity leaves to its troops.
std::int64_t warlordCapacity(std::int64_t usual, std::int64_t fanRong, std::int64_t fanRongMax);
Recovery warlordRecovery(std::int64_t fanRong, std::int64_t fanRongMax);

// What the units in stock leave for marches once the defense of the base is set aside.
std::int64_t besideDefense(std::int64_t stock, std::int32_t unitId,
                           const std::vector<WeaponUnit>& defense);

enum class WarlordRank : std::int32_t { Corps = 1, Players };
RankPrizes warlordPrizes(WarlordRank rank);

}  // namespace kite
