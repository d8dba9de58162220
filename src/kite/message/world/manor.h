#pragma once

#include "kite/message/world/map_event.h"

// Territories of corps.
namespace kite {
namespace Code {
constexpr std::int32_t TooManyTerritories = 22226;
constexpr std::int32_t NoScanEnergy = 22227;
constexpr std::int32_t TerritoryOfOthers = 22234;
}  // namespace Code

struct ManorInfo {
  std::int32_t pos = 0;      // of the tower
  std::int64_t corpsId = 0;  // 0: nobody holds it
  std::string corpsName;
};
struct ManorInfoReq {};
struct ManorInfoRsp {
  std::vector<ManorInfo> infoList;
};
struct ManorInfoNotify {
  std::vector<ManorInfo> infoList;
};
struct ManorScoutReq {
  std::int32_t pos = 0;
};
struct ManorScoutRsp {
  std::int32_t pos = 0;
  std::vector<ItemCount> units;  // of the first defender
  std::int64_t power = 0;
  std::int32_t garrisons = 0;
  Local<double> receiveTime;  // client milliseconds
};

// A tile that was scanned today.
struct ManorFind {
  std::int32_t pos = 0;
  ItemCount item;
};
struct ManorSelfInfoReq {};
struct ManorSelfInfoRsp {
  std::vector<ManorFind> infoList;
  std::int32_t scanEnergy = 0;
  std::int64_t time = 0;      // when the next point of energy comes; 0: it is full
  std::int64_t lastTime = 0;  // of the last scan
  std::int32_t scanNum = 0;
  std::vector<KeyInt32> donateList;
};
struct ManorScanReq {
  std::vector<std::int32_t> posList;
};
struct ManorScanRsp {
  std::vector<ManorFind> infoList;
  std::int32_t curEnergy = 0;
  std::int64_t time = 0, lastTime = 0;
  std::int32_t scanNum = 0;
};
struct ManorDonateReq {
  std::int32_t type = 0;
};
struct ManorDonateRsp {
  std::int32_t type = 0, count = 0, curEnergy = 0;
  std::int64_t time = 0;
};
struct ManorRewardReq {};
struct ManorRewardRsp {};
struct ManorBonusStateNotify {
  enum State : std::int32_t { Nothing, Waiting, FromTomorrow };  // the last: for new members
  std::int32_t state = Nothing;
};
struct ManorGiveUpReq {
  std::int32_t pos = 0;
};

}  // namespace kite
