#pragma once

#include "kite/core/item_count.h"
#include "kite/message/service/rank.h"
#include "kite/message/world/march.h"

// What the events of the world map have in common, and the rankings of its two zones.
namespace kite {
namespace Code {
constexpr std::int32_t MapEventClosed = 22220;
constexpr std::int32_t MapLimitReached = 22222;
constexpr std::int32_t MapNeedsCorps = 22223;
}  // namespace Code

namespace GameDef {

inline constexpr std::int32_t ACTIVITY_WORLDBOSS_ID = 1210, ACTIVITY_NO_MAN_LAND_ID = 1211;
inline constexpr std::int32_t ACT_SAFE_MINE_ID = 1212, ACT_TRADE_DAY_ID = 1213;
inline constexpr std::int32_t YYHD_ACT_12145_ID = 12145;  // corps territories
inline constexpr std::int32_t YYHD_ACT_12147_ID = 12147;  // the pirate siege
inline constexpr std::int32_t YYHD_ACT_12166_ID = 12166;  // the simulated battlefield

}  // namespace GameDef

// The best of a ranking, and the row of the player or of the player's corps.
struct EventRanking {
  std::vector<RankData> rankList;
  RankData selfRank;
};
struct LordlessLandPlayerRankReq {};
struct LordlessLandCorpsRankReq {};
struct SafeMinePlayerRankReq {};
struct SafeMineCorpsRankReq {};
// The answer to each of these four.
struct MapZoneRankRsp {
  std::int32_t wzzd = 0, isCorps = 0;
  EventRanking ranking;
};

}  // namespace kite
