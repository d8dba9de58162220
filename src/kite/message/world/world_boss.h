/*
 * Carries the messages of the fight against the world boss: its state and the player's part in it,
 * automatic fighting, speed-ups, techs, rankings and the formation sent against it. Requests are
 * mostly empty or hold one choice, and the answers bring the resulting state. The marches
 * themselves are in march.h.
 */
#pragma once

#include "kite/message/service/rank.h"
#include "kite/message/world/map_event.h"

namespace kite {
namespace Code {
constexpr std::int32_t NoBossTroop = 22221;
}  // namespace Code

// Counts from 1, so the 0 in a fresh WorldBossRankRsp::type names neither list, whereas a rankType
// of 0 is already OrdinaryBoss.
enum BossRankList : std::int32_t { BossPlayers = 1, BossCorps };  // `type`
enum BossKind : std::int32_t { OrdinaryBoss, SuperBoss };         // `rankType`

struct WorldBossInfoReq {};
struct WorldBossInfoRsp {
  std::vector<RankData> topList;  // value1: damage
  std::int32_t myRank = 0;
  std::int64_t myHurt = 0;
  std::int32_t autoFight = 0;
  Countdown time;         // until the player's troop strikes
  std::int64_t btId = 0;  // its last battle
  std::int32_t speedNum = 0;
  std::int32_t bossLv = 1;
  std::int32_t kind = OrdinaryBoss;  // of this boss, or the last one
};
struct WorldBossAutoFightReq {
  std::int32_t state = 0;
};
struct WorldBossAutoFightRsp {
  std::int32_t state = 0;
};
struct WorldBossAccReq {};
struct WorldBossAccRsp {
  std::int32_t speedNum = 0;
};
struct WorldBossFightReq {};
struct WorldBossTechInfoReq {};
struct WorldBossTechInfoRsp {
  std::vector<KeyInt32> techList;
};
struct WorldBossTechLvReq {
  std::int32_t id = 0;
};
struct WorldBossTechLvRsp {
  std::int32_t result = 0, id = 0, lv = 0;
};
struct WorldBossRankReq {
  std::int32_t type = BossPlayers, rankType = OrdinaryBoss;
};
struct WorldBossRankRsp {
  std::int32_t rankType = 0, type = 0;
  std::vector<RankData> rankList;
  RankData selfInfo;
  std::int32_t bossLv = 1;
};
// Has neither type nor rankType, so the rows alone don't tell which ranking they belong to.
struct WorldBossRankNotity {
  std::vector<RankData> rankList;
};
struct WorldBossFormationReq {};
struct WorldBossFormationRsp {
  WeaponFormation formationInfo;
  std::int64_t ammoNjd = 0;  // durability of its ammunition
};
// Durability is in the answer only; a request can't set it.
struct WorldBossFormationSetReq {
  WeaponFormation formationInfo;
};
struct WorldBossFormationSetRsp {
  WeaponFormation formationInfo;
  std::int64_t ammoNjd = 0;
};
struct WorldBossCloseModReq {};

}  // namespace kite
