#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/message/records.h"
#include "kite/message/service/rank.h"

// The siege of the capital. Side 0 defends it, side 1 attacks it.
namespace kite {

struct CityCapitalActOpenReq {};
struct CityCapitalActOpenRsp {
  std::int32_t state = 0;  // 1: the siege is on. It is also pushed when that changes
};

struct CityCapitalDefendCorpsReq {};
struct CityCapitalDefendCorpsNotify {
  std::int64_t corpsId = 0;  // 0: only the militia defends it
  std::string name = {};
};

struct CityCapitalInfoReq {};
struct CityCapitalInfoRsp {
  std::int32_t result = 0;     // of the last siege; 0: none, 1: it was defended, 2: it fell
  std::int32_t state = 0;      // 0: there is no siege
  std::string corpsName = {};  // of the corps that holds the capital
  std::vector<KeyInt32> defProperty = {}, atkProperty = {};  // what each side's units gain
  // That corps, or besiegersId while the attackers are inside.
  std::int64_t holderId = 0;
};

struct CityCapitalCampRow {
  std::string name = {};
  std::int64_t value = 0;   // power
  std::int64_t value1 = 0;  // members who have taken part
};
struct CityCapitalCampListReq {
  std::int32_t type = 0;  // the side
};
struct CityCapitalCampListRsp {
  std::vector<CityCapitalCampRow> list = {};
};

struct CityCapitalRankInfoReq {
  std::int32_t type = 0;  // 1: corps, 2: players
};
struct CityCapitalRankInfoRsp {
  std::int32_t type = 0;
  std::vector<RankData> list = {};  // `value` is the power, `value1` the score
  RankData selfRank = {};
};

struct CityCapitalTask {
  std::int32_t id = 0;  // a row of SDBWtaskCfg
  std::int64_t curVal = 0;
  std::int32_t state = 0;  // 2: its reward has been claimed
};
struct CityCapitalTaskInfoReq {};
struct CityCapitalTaskInfoRsp {
  std::vector<CityCapitalTask> list = {};
};
struct CityCapitalTaskCollectReq {
  std::int32_t index = 0;
};
struct CityCapitalTaskCollectRsp {
  std::int32_t index = 0;
  CityCapitalTask info = {};
};
struct CityCapitalRewardsNotify {
  std::int32_t amount = 0;  // of score targets whose reward waits
};

// What the last siege has brought the player.
struct CityCapitalSettlementReq {};
struct CityCapitalSettlementRsp {
  std::int32_t state = 0;      // of its gift; 0: the player has not fought, 1: it waits, 2: claimed
  std::int32_t result = 0;     // 0: the player's side has lost
  std::int32_t camp = 0;       // the side
  std::int32_t pointRank = 0;  // of the player's corps
  std::int64_t gx = 0, gj = 0, jg = 0;  // contribution, score, and enemy power destroyed
  std::vector<KeyInt32> gxWpList = {}, gjWpList = {};  // from the capital, and for the score
  std::int64_t endedAt = 0;
};
struct CityCapitalGiftCollectReq {};
struct CityCapitalGiftCollectRsp {
  std::int32_t result = 0;  // 1: collected
};

}  // namespace kite
