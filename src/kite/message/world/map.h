#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/message/world/march.h"

// What stands on the tile maps. Map 0 is the world, 1 the cross-server map, and the peak war has
// the id of its battle.
namespace kite {

namespace Code {
constexpr std::int32_t TileTaken = 22201;
}  // namespace Code

// A base, or anything else that comes and goes on a tile.
struct MapViewData {
  std::int32_t pos = 0;
  std::int64_t playerId = 0;  // or the id of a table row
  std::string playerName;
  std::int32_t type = 0;  // TroopType
  std::int32_t vip = 0;
  std::int32_t lv = 0;
  std::int64_t power = 0;
  std::int32_t head = 0;
  std::int64_t fanRong = 0;
  std::int64_t fanRongMax = 0;
  std::int32_t fanRongLv = 0;
  std::string junTuan;
  std::int64_t junTuanID = 0;
  std::int32_t junXian = 0;
  std::int32_t isFake = 0;
  std::int32_t isProtected = 0;
  std::int32_t harborLv = 0;
  std::int32_t outState = 0;  // 1: knocked out of the warlord war
  std::int32_t value = 0;     // how often it was rescued there
  std::int32_t titleId = 0;   // shown above a base
};

struct MapMineData {
  std::int32_t pos = 0;
  std::vector<std::int64_t> idList;  // the players who gather there
  std::string playerName;            // of the first of them
  std::int64_t junTuanId = 0;
  std::int64_t left = 0;  // today, in a mine that runs out
};

struct MapViewPlayerReq {
  std::int32_t pos = 0;
  std::int32_t type = 0;  // 1: jumped to coordinates, 2: to a search result
  std::int32_t mapId = 0;
};

struct MapViewPlayerRsp {
  std::int32_t mapId = 0;
  std::int32_t type = 0;
  std::vector<MapViewData> mapViewDataList;
  std::vector<XingJunInfo> xingJunList;
  std::vector<MapMineData> mapMineDataList;
};

struct MapViewPlayerNotify {
  std::int32_t mapId = 0;
  std::vector<MapViewData> mapViewDataList;
};

struct MapViewMineNotify {
  std::int32_t mapId = 0;
  std::vector<MapMineData> mapMineDataList;
};

struct MapPlayerDetailReq {
  std::int64_t playerId = 0;
  std::int32_t mapId = 0;
};

struct MapPlayerDetailRsp {
  std::int32_t mapId = 0;
  MapViewData mapViewData;
};

// Checks that a player's base still stands on a tile. The answer is that base as it is now.
struct MapPlayerSamePlaceReq {
  std::int32_t pos = 0;
  std::int64_t roleId = 0;
  std::int32_t mapId = 0;
};

struct MapCityInfo {
  std::int32_t pos = 0;
  std::int64_t corpsId = 0;
  std::string corpsName;
  std::string corpsSrvName;
  std::int32_t status = 0;
  std::int64_t pTime = 0;
  std::int64_t frCur = 0, frMax = 0;
  std::int64_t hpCur = 0, hpMax = 0, hpSpeed = 0;
  std::int32_t isAct = 0;
  std::int64_t zlCorpsId = 0;
  Local<double> receiveTime;  // server seconds
};

struct MapCityInfoNotify {
  std::int32_t mapId = 0;
  std::vector<MapCityInfo> infoList;
};

struct MapPeakWarCityInfoNotify {
  std::int32_t mapId = 0;
  std::vector<MapCityInfo> infoList;
};

struct CityDefender {
  std::int64_t roleId = 0;  // or the id of a table row
  std::string roleName;
  std::int32_t headId = 0;
  std::string corpsName;
  std::int64_t ext = 0, ext2 = 0;  // its strength now, and at full
};

struct CityScoutRsp {
  std::int32_t mapId = 0;
  std::int32_t pos = 0;
  std::int32_t status = 0;  // 0: the city belongs to the player's corps
  std::vector<CityDefender> troopList = {};
  std::int64_t baoshi = 0, tie = 0, you = 0, tong = 0, gui = 0;  // what a raid would take
  std::vector<KeyInt32> itemList = {};                           // the same of a trade city
  std::int64_t remainTime = 0, hpCur = 0, hpMax = 0;             // of the war
  std::string atkCorpsName = {}, defCorpsName = {};
  std::int32_t channengLv = 0;  // the capacity level of a factory city
  std::int64_t nextCNLvTime = 0;
};

// Bases around a tile, from a level upward.
struct MapSearchReq {
  std::int32_t pos = 0;
  std::int32_t lv = 0;
  std::int32_t type = 0;  // 0: all, 1: only those that can be attacked
  std::int32_t mapId = 0;
};

struct MapSearchInfo {
  std::int64_t id = 0;
  std::string name;
  std::int32_t pos = 0;
  std::int32_t lv = 0;
  std::int64_t power = 0;
  std::int32_t head = 0;
};

struct MapSearchRsp {
  std::vector<MapSearchInfo> infoList;
};

// The free mine of a resource and a level that is nearest to the player's base.
struct MapSearchKdReq {
  std::int32_t type = 0;  // 0: any resource
  std::int32_t level = 0;
  std::int32_t isChangeScene = 0;
};

struct MapSearchKdRsp {
  std::int32_t pos = 0;  // 0: there is none
  std::int32_t isChangeScene = 0;
};

// The highest levels that may be attacked on this server so far.
struct MinePirateLvNotify {
  std::int32_t mineLv = 0;
  std::int32_t pirateLv = 0;
};

struct YanxiBossProgress {
  std::int32_t pos = 0;
  std::int64_t hp = 0, hpMax = 0;
};

struct YanxiBossJDNotify {
  std::vector<YanxiBossProgress> list;
};

struct BaseRelocateReq {
  std::int32_t pos = 0;
  std::int32_t useType = 0;  // 1: paid with the item, 0: with gold
  std::int32_t mapId = 0;
};

struct BaseRelocateRsp {
  std::int32_t pos = 0;
  std::int32_t mapId = 0;
};

// An enemy has forced the player's base to another tile.
struct BeatFlyNotify {
  std::int32_t type = 0;  // 1: on the world map
  std::string name;
};

// Where the player's bases on the cross-server maps stand.
struct CrsCityPosNotity {
  std::int32_t pos = 0;
};
struct PeakWarPosNotity {
  std::int32_t pos = 0;
};
struct CityJoinInterRsp {
  std::int32_t pos = 0;
};
struct WarlordJoinMapRsp {
  std::int32_t pos = 0;
};

}  // namespace kite
