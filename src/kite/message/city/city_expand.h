#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/message/world/map.h"

// The facilities of a city, and its pub. `id` is the city.
namespace kite {

namespace Code {
constexpr std::int32_t CityHallTooLow = 22621;
constexpr std::int32_t CityFacilityMissing = 22622;
constexpr std::int32_t CityPubClosed = 22623;
constexpr std::int32_t CitySeatTaken = 22624;
constexpr std::int32_t CityPubVisitsUsed = 22625;
}  // namespace Code

struct CityEpBuildInfoReq {
  std::int32_t id = 0;
};
struct CityEpBuildInfoRsp {
  std::int32_t id = 0;
  std::vector<KeyInt32> list = {};  // levels by facility
};
struct CityEpBuildUpLevelReq {
  std::int32_t id = 0, buildId = 0;
  std::int32_t lv = 0;  // the next one, whose price the player has read
};
struct CityEpBuildUpLevelRsp {
  std::int32_t id = 0;
  KeyInt32 info = {};
};
struct CityEpSetDefendReq {
  std::int32_t id = 0;
  std::int32_t wpId = 0;  // row of GuaiWuCfg
  std::int64_t num = 0;
};
struct CityEpSetDefendRsp {
  std::int32_t result = 0;
};

struct CityPubRecord {
  std::int32_t id = 0, lv = 0;
  std::int32_t curVal = 0;  // guests
};
struct CityEpPubListReq {};
struct CityEpPubListRsp {
  std::vector<CityPubRecord> list = {};
  std::vector<KeyInt64> idList = {};  // corps by city
};

struct CityPubSeat {
  std::int32_t num = 0;     // from 1
  std::int64_t roleId = 0;  // 0: it is empty
  std::string name = {};
  std::int32_t head = 0, yanJing = 0, maoZi = 0;
};
struct CityPubEvent {
  std::int64_t time = 0;
  std::string content = {};  // the guest's name
  std::int32_t id = 0;       // 0: has sat down, 1: has left
};
struct CityEpPubInfoReq {
  std::int32_t id = 0;
};
struct CityEpPubInfoRsp {
  std::int32_t id = 0;
  std::vector<CityPubSeat> list = {};
  std::int64_t exp = 0, speed = 0;        // earned today, and a minute
  std::vector<CityPubEvent> events = {};  // the newest first
};
struct CityEpJoinPubReq {
  std::int32_t id = 0;
  std::int32_t type = 0;  // 0: sit down, 1: leave
  std::int32_t index = 0;
};
struct CityEpJoinPubRsp {
  std::int32_t times = 0;
  std::int32_t id = 0;  // where the player sits now
  std::int32_t result = 0, type = 0;
};
struct CityEpPubOpenStateReq {
  std::int32_t id = 0;
  std::int32_t type = 0;  // 0: its window opens, 1: it closes
};
struct CityEpBaseInfoReq {};
struct CityEpBaseInfoRsp {
  std::int32_t times = 0, id = 0;
};
struct CityEpPubMemberNotify {
  std::int32_t id = 0;
  std::vector<CityPubSeat> list = {};
  std::vector<CityPubEvent> events = {};
};
struct CityEpExpNotify {
  std::int64_t exp = 0, speed = 0;
};
struct CityEpPubKickOutNotify {};

}  // namespace kite
