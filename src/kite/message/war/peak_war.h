#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/message/records.h"
#include "kite/message/service/rank.h"
#include "kite/message/world/map.h"

// The peak war. Corps of all servers qualify for a bracket, and each pair fights on a map of its
// own, which its battle id names.
namespace kite {

namespace Code {
constexpr std::int32_t PeakWarNotInBattle = 22751;
constexpr std::int32_t PeakWarNotFighting = 22752;
constexpr std::int32_t PeakWarNoEnergy = 22753;
constexpr std::int32_t PeakWarNoMoves = 22754;
constexpr std::int32_t PeakWarSoldOut = 22756;
constexpr std::int32_t PeakWarTooFewPoints = 22757;
constexpr std::int32_t PeakWarShopClosed = 22758;
}  // namespace Code

struct PeakWarServerTableReq {};
struct PeakWarServerTableRsp {
  std::vector<std::string> serverName = {};
};

// One side of a battle.
struct PeakWarSide {
  std::int64_t corpsId = 0;
  std::string name = {}, srvName = {};
  std::int64_t power = 0, score = 0;
};
struct PeakWarPair {
  std::int32_t btlId = 0;
  PeakWarSide first = {}, second = {};
  std::int64_t winner = 0;  // a corps; 0: it is still open
};
struct PeakWarRound {
  std::int32_t roudId = 0;
  std::vector<PeakWarPair> matchingPairs = {};
};
struct PeakWarMatchTableReq {};
struct PeakWarMatchTableRsp {
  std::vector<PeakWarRound> matchTable = {};
};

// A battle of any round, with those who have earned the most merit in it.
struct PeakWarBattleInfoReq {
  std::int32_t round = 0, btlId = 0;
};
struct PeakWarBattleInfoRsp {
  std::int32_t round = 0;
  PeakWarPair pair = {};
  std::vector<RankData> heroes = {};  // `value` is the merit, `value1` the corps
};

// Shows the map of a battle. Who fights in it gets a base there.
struct PeakWarSceneEnterReq {
  std::int32_t mapId = 0;
};
struct PeakWarSceneEnterRsp {
  std::int32_t viewPos = 0, mapId = 0;
};
struct PeakWarBattleFieldPosReq {
  std::int32_t btlId = 0;
};
struct PeakWarBattleFieldPosRsp {
  std::int32_t pos = 0;
};

struct PeakWarPreselectRankReq {
  std::int32_t rankSort = 0;  // 1: corps, 2: players
  std::int32_t page = 0;      // from 1
};
struct PeakWarPreselectRankRsp {
  std::int32_t page = 0, rankSort = 0;
  std::vector<RankData> dataList = {};  // `value` is the score, `value2` the server
};
struct PeakWarFinalsRankInfoReq {
  std::int32_t page = 0;
  std::int32_t type = 0;  // 1: corps, 2: players
};
struct PeakWarFinalsRankInfoRsp {
  std::int32_t type = 0;
  RankData info = {};  // the player's, or the corps's
  std::int32_t page = 0;
  std::vector<RankData> dataList = {};
};

struct PeakWarShopInfoReq {};
struct PeakWarShopInfoRsp {
  std::int64_t timeStamp = 0;  // when the shop closes
  std::int64_t score = 0;
  std::vector<KeyInt32> itemList = {};  // purchases by item
};
struct PeakWarItemExchangeReq {
  std::int32_t itemId = 0, amount = 0;
};
struct PeakWarItemExchangeRsp {
  std::int32_t itemId = 0, amount = 0;  // bought in all
  std::int64_t score = 0;
};

// The defenders of a stronghold.
struct PeakWarCityScoutReq {
  std::int32_t btlId = 0, pos = 0;
};
struct PeakWarCityScoutRsp {
  std::int32_t btlId = 0, pos = 0;
  std::vector<CityDefender> troopList = {};
};

// Who fights in a battle.
struct PeakWarCampInfoReq {
  std::int32_t btlId = 0;
};
struct PeakWarCampInfoRsp {
  std::int32_t btlId = 0;
  std::vector<RankData> first = {}, second = {};  // `value` is the merit, `value1` the power
};

// How a battle stands for the player.
struct PeakWarBattleFieldInfoReq {
  std::int32_t btlId = 0;
};
struct PeakWarBattleFieldInfoRsp {
  std::int32_t btlId = 0;
  std::int32_t round = 0;
  std::int64_t endTime = 0;  // of the present stage
  std::int64_t merit = 0;    // that the player has earned in it
};
struct PeakWarCityState {
  std::int32_t cityId = 0;  // the stronghold
  std::int64_t corpsId = 0;
  std::int32_t troops = 0;
};
struct PeakWarCityStateInfoReq {
  std::int32_t btlId = 0;
};
struct PeakWarCityStateInfoRsp {
  std::int32_t btlId = 0;
  std::vector<PeakWarCityState> list = {};
};

struct PeakWarScoreReq {
  std::int32_t btlId = 0;
};
struct PeakWarScoreNotfiy {
  std::int32_t btlId = 0;
  std::int64_t corpsId1 = 0, corpsId2 = 0;
  std::string corpsName1 = {}, corpsName2 = {};
  std::int64_t score1 = 0, score2 = 0;
  std::int32_t rate1 = 0, rate2 = 0;                // score per minute
  std::int32_t leftMoveNum1 = 0, leftMoveNum2 = 0;  // relocations
};

// War energy. Each attack on a stronghold costs one point.
struct PeakWarSpecialEnergyReq {};
struct PeakWarSpecialEnergyRsp {
  std::int32_t count = 0, buyTimes = 0;
};
struct PeakWarSpecialEnergyBuyReq {};
struct PeakWarSpecialEnergyBuyRsp {};

// Rewards by PeakWarReward, with 0: unmet, 1: waits, 2: claimed.
struct PeakWarRewardsInfoReq {};
struct PeakWarRewardsInfoRsp {
  std::vector<KeyInt32> list = {};
};
struct PeakWarRewardsGetReq {
  std::int32_t type = 0;
};
struct PeakWarRewardsGetRsp {
  std::int32_t type = 0;
};
// What decides about the player's rewards.
struct PeakWarFinalsRewardsInfoReq {};
struct PeakWarFinalsRewardsInfoRsp {
  std::int32_t preselectType = 0;     // row types of the reward tables; 0: none
  std::int32_t wins = 0, losses = 0;  // battles in which the player has fought
  std::int32_t corpsType = 0;         // how far the corps has come
  std::int32_t meritRank = 0;
};

}  // namespace kite
