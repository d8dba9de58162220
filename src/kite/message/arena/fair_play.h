#pragma once
#include "kite/message/arena/arena.h"
#include "kite/message/role/looks.h"
#include "kite/message/service/rank.h"

// Fair play: seasons in which everybody fights with the same officers and carriers.
namespace kite {

namespace Code {
constexpr std::int32_t FairPlayClosed = 22940;
constexpr std::int32_t FairPlayLevelTooLow = 22941;
constexpr std::int32_t NoOpponentFound = 22942;
constexpr std::int32_t NoOpponentMatched = 22943;
constexpr std::int32_t TooFewSeasonMedals = 22944;
}  // namespace Code

enum FairPlayState : std::int32_t { SeasonClosed, SeasonFighting, SeasonSettled = 3 };
enum FairArmyType : std::int32_t { FairDefense, FairAttack };
enum FairRankType : std::int32_t { FairRankOfAll = 1, FairRankOfServer };

struct FairPlayInfoReq {};
struct FairPlayInfoRsp {
  std::int32_t season = 1;
  std::int64_t startTime = 0, endTime = 0;
  std::int64_t score = 0;
  std::int32_t combo = 0;
  Countdown cdTime;
  std::int32_t fightNum = 0, buyNum = 0, rematchNum = 0;  // of today
  std::int64_t itemNum = 0;                               // season medals
  // The matched opponent; without one the name is empty.
  Looks headInfo;
  std::int64_t enemyScore = 0;
  std::string enemyName;
};

struct FairPlayMatchReq {};
struct FairPlayMatchRsp {
  Looks headInfo;
  std::int64_t enemyScore = 0;
  std::string enemyName;
  std::int32_t rematchNum = 0;
};

struct FairPlayBuyReq {};
struct FairPlayBuyRsp {
  std::int32_t buyNum = 0;
};

// The fight itself comes as FightResV2.
struct FairPlayFightReq {
  std::int32_t armyType = FairAttack;
};
struct FairPlayFightRsp {
  std::int64_t score = 0;
  std::int32_t combo = 0;
  Countdown cdTime;
  std::int64_t itemNum = 0;
};

struct FairShipInfo {
  std::int32_t index = 0;
  std::vector<std::int32_t> weaponList;  // by slot; 0: empty
};
struct FairPlayShipEquipReq {
  std::int32_t index = 0;       // the carrier's place in the season's list, from 1
  std::int32_t equipIndex = 0;  // slot, from 1
  std::int32_t id = 0;
  std::int32_t armyType = FairAttack;
};
struct FairPlayShipEquipRsp {
  std::int32_t index = 0;
  std::int32_t equipIndex = 0;
  std::int32_t id = 0;
  std::int32_t armyType = FairAttack;
};

struct FairPlayArmySetReq {
  std::vector<WeaponUnit> unitList;
  std::vector<GeneralUnit> generalList;
  std::int32_t shipIndex = 0;
  KeyInt64 ammoInfo;
  std::int32_t armyType = FairAttack;
};
struct FairPlayArmySetRsp {
  std::vector<WeaponUnit> unitList;
  std::vector<GeneralUnit> generalList;
  std::int32_t shipIndex = 0;
  KeyInt64 ammoInfo;
  std::int32_t armyType = FairAttack;
};
struct FairPlayArmyInfoReq {
  std::int32_t armyType = FairAttack;
};
struct FairPlayArmyInfoRsp {
  std::vector<WeaponUnit> unitList;
  std::vector<GeneralUnit> generalList;
  std::int32_t shipIndex = 0;
  KeyInt64 ammoInfo;
  std::int32_t armyType = FairAttack;
  std::vector<FairShipInfo> shipList;
};

// The troop of any of the last three messages.
WeaponFormation fairLineUp(const auto& message) {
  return {.unitList = message.unitList,
          .shipIndex = message.shipIndex,
          .generalUnitList = message.generalList,
          .ammoInfo = message.ammoInfo};
}

struct FairPlayRankReq {
  std::int32_t rankType = FairRankOfAll;
  std::int32_t page = 0;
};
struct FairPlayRankRsp {
  std::int32_t rankType = FairRankOfAll;
  std::vector<RankData> rankList;  // value: score; value1: server
  RankData selfRank;
};

struct FairPlayReportReq {};
struct FairPlayReportRsp {
  std::vector<ArenaReportBrief> reportList;
};

struct FairPlayShopInfoReq {};
struct FairPlayShopInfoRsp {
  std::vector<KeyUInt32> infoList;  // purchases by row of GPshopCfg
};
struct FairPlayExchangeReq {
  std::int32_t id = 0;
};
struct FairPlayExchangeRsp {
  std::int32_t id = 0;
  std::int32_t buyNum = 0;
  std::int64_t itemNum = 0;
};

struct FairPlayRewardInfoReq {};
struct FairPlayRewardInfoRsp {
  std::int32_t rank = 0;    // among all servers; 0: not ranked
  std::int32_t isPaid = 0;  // 1: the season is over, and its rewards have been mailed
};

}  // namespace kite
