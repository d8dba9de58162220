#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/message/ship/ship.h"

namespace kite {

namespace Code {
constexpr std::int32_t CarrierHidden = 22380;
}

// The comments say what the rows of a ranking hold besides the name.
namespace RankType {
enum : std::int32_t {
  Power = 1,        // level, value
  Stars = 2,        // level, value
  Merit = 3,        // level, value
  Corps = 4,        // value1: members; value: their power
  Arena = 6,        // level, value: power
  Pirates = 7,      // level, value
  Prosperity = 8,   // level, value
  Carriers = 9,     // value: rating; value1: its index; value2: its name; value3: its kind
  HallOfFame = 13,  // comes as FameInfo
  Race = 14,        // value: distance; value1: moving power; value3: Claim; level: 1 arrived
};
}
constexpr std::int32_t rankPageSize = 20, rankedAtMost = 100;

// A row of any ranking. What the values mean is up to the ranking.
struct RankData {
  std::int64_t id = 0;    // a role, a corps or a robot
  std::int32_t rank = 0;  // 0: not ranked; -1: the marker that ends a list with further pages
  std::string name;
  std::int64_t value = 0;
  std::int64_t value1 = 0;
  std::string value2;
  std::int64_t value3 = 0;
  std::string value4;
  std::int32_t level = 0;
};

// Who led at the end of one term.
struct FameInfo {
  std::int32_t session = 0;
  std::int32_t page = 0;  // the contest
  std::int64_t id = 0;
  std::string name;
  std::int64_t value = 0;
};

struct RankInfoReq {
  std::int32_t type = 0;
  std::int32_t page = 0;
  std::int64_t sortTime = 0;
};

struct RankInfoRsp {
  std::int32_t type = 0;
  std::int32_t page = 0;
  std::vector<RankData> rankList;
  std::vector<FameInfo> fameInfo;
  RankData selfRank;  // of carriers: its level is the display setting
  std::int64_t sortTime = 0;
};

struct ShipRankDataReq {
  std::int64_t roleId = 0;
  std::int32_t index = 0;
};

struct ShipRankDataRsp {
  ShipData shipData;
};

struct ShipRankSetStateReq {
  std::int32_t state = 0;  // 1: others can't look at the carrier
};

struct ShipRankSetStateRsp {
  std::int32_t state = 0;
};

// A reward of the corps board game was claimed; type 0 is that of its race.
struct BfRewardRsp {
  std::int32_t type = 0;
  std::int32_t status = 0;
  std::int32_t targetId = 0;  // of a daily target
};

}  // namespace kite
