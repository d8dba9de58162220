#pragma once

#include "kite/message/world/march.h"

// The windows of the events and economies of the world map. An `index` chooses the tab.
namespace kite {

struct MapOperationsMod {};  // leads to the others
struct WorldBossMod {
  std::int32_t actType = 0;
};
struct WorldBossRankMod {
  std::int32_t index = 1;
};
struct PirateHuntMod {
  std::int32_t index = 1;
};
struct PirateSiegeMod {};
struct ManorActMod {};
struct NoManLandMod {};
struct SafeMineMod {};
struct TreasureMod {};
struct FightOfficeMod {};
struct TradeMod {
  std::int64_t roleId = 0;
  std::int32_t index = 1;
};
struct TradeOtherMod {
  std::int64_t playerId = 0;
};
struct TradeCityMod {
  std::int32_t pos = 0, cityId = 0;
};

// The last look at a convoy before it leaves.
struct TradeConfirmMod {
  AddTaskTroopReq reqInfo;
  std::int64_t zaizhong = 0;
  std::string xingjun = {};  // the time of the way
  std::int32_t harborLv = 0;
  std::string name = {};
  TradeGoods tradeInfo = {};
  std::int32_t pos = 0;
  bool isCity = false;
};
struct PrisonerCampMod {
  std::int32_t index = 1;
};
struct SimulateBattleFieldMod {};
struct SBFPlayMod {};

namespace EventName {

struct CLEAR_NEW_LOSER_LIST {};

}  // namespace EventName

}  // namespace kite
