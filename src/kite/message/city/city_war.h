#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/message/world/map.h"

// The city war. Map 0 is the world, 1 the cross-server map.
namespace kite {

namespace Code {
constexpr std::int32_t CityNotOurs = 22601;
constexpr std::int32_t CityWarNotOn = 22602;
constexpr std::int32_t CityProtected = 22603;
constexpr std::int32_t CityClosed = 22604;
constexpr std::int32_t CityLevelTooLow = 22605;
constexpr std::int32_t CityNoTax = 22606;
constexpr std::int32_t CityNoRepairsLeft = 22607;
constexpr std::int32_t CityUndamaged = 22608;
constexpr std::int32_t CityNotPresident = 22609;
constexpr std::int32_t CityNoMailsLeft = 22610;
constexpr std::int32_t CityFactoryBarred = 22611;
}  // namespace Code

// The `status` of a city on its tile, in the city lists, and on the overview map.
enum CityTileStatus : std::int32_t { TileSettled, TileProtected, TileRising = 10, TileFalling };
enum CityListStatus : std::int32_t { ListSettled, ListAtWar, ListOpen };
// Cities on the overview map. MapTaken: it was just taken, and is protected for a while.
enum CityMapStatus : std::int32_t { MapIdle, MapClosed, MapOpen = 10, MapHeld, MapTaken };

// When the present war began and ends, or else the next one.
struct CityWarStateNotify {
  std::int32_t mapId = 0;
  std::int32_t isRunning = 0;
  std::int64_t from = 0, until = 0;
  std::int32_t energyBought = 0;  // how often the player has bought energy for it
};

// The edition of the cross-server war. The request also brings all that is pushed on entering.
struct HkfActInfoReq {};
struct HkfActInfoNotity {
  std::int32_t status = 0;  // 0: off, 1: players move in, 2: the war
  std::int32_t num = 0;     // of the war that is on or comes next
  std::vector<std::string> srvNameList = {};
};
struct CityJoinInterReq {
  std::int32_t pos = 0;  // the base goes to a free tile near it
};

struct CityScoutReq {
  std::int32_t pos = 0, mapId = 0;
};

struct CityStateRecord {
  std::int32_t cityId = 0;
  std::int64_t corpsId = 0;
  std::string corpsName = {}, corpsSrvName = {};
  std::int32_t status = 0;  // CityListStatus
  std::int64_t frCur = 0, frMax = 0;
  std::int64_t time2 = 0;  // when it was taken, or until when a factory city is protected
};
struct CityStateListReq {
  std::int32_t mapId = 0;
};
struct CityStateListRsp {
  std::int32_t mapId = 0;
  std::vector<CityStateRecord> infoList = {};
};

struct CityBattleStatus {
  std::int32_t cityId = 0;
  std::int32_t status = 0;  // CityMapStatus
  std::int64_t corpsId = 0;
  std::string corpsName = {};
  std::int32_t warStatus = 0;  // attacks on their way, at most 3
};
struct CityBattleInfoReq {
  std::int32_t mapId = 0;
};
struct CityBattleInfoRsp {
  std::int32_t mapId = 0;
  std::vector<CityBattleStatus> infoList = {};
};

// The cities of the player's corps.
struct CityLineOccupyNotify {
  std::vector<std::int32_t> idList = {};
};
// The properties that offices, branch cities and facilities add to the player's units.
struct CityUnitBonusNotify {
  std::vector<KeyInt32> list = {};
};

// Factory cities.
struct CityCnInfoReq {};
struct CityCnInfoRsp {
  std::vector<KeyInt32> infoList = {};  // capacity levels by city
};
struct CityCnInfoNotify {
  std::int32_t cityId = 0, lv = 0;
};
struct ZlCityAtkInfoReq {
  std::int32_t cityId = 0;
};
struct ZlCityAtkInfoRsp {
  std::int32_t cityId = 0;
  std::int64_t time = 0;  // before which the corps can't attack it
  std::int32_t type = 0;  // 1: the corps holds another factory city, 2: it is taking one
};
struct CityAbandonReq {
  std::int32_t cityId = 0;
};
struct CityAbandonRsp {
  std::int32_t cityId = 0;
};

struct CityBonusRow {
  enum State : std::int32_t { Closed, Ready, Collected };

  std::int32_t cityId = 0;
  std::int32_t officeRate = 0, fangRongRate = 0, leaderRate = 0;  // in percent
  std::int64_t ttlRob = 0;
  std::int32_t state = Closed;
  std::vector<KeyInt32> itemList = {};
};
struct CityBonusReq {};
struct CityBonusRsp {
  std::vector<CityBonusRow> cityBonusList = {};
};
struct CityOwnBonusRep {};
struct CityOwnBonusRsp {
  std::int64_t jing = 0, tie = 0, you = 0, dian = 0, gui = 0,
               jsmz = 0;   // what can be collected now
  std::int32_t rate1 = 0;  // of the player's offices, in percent
  std::int32_t rate2 = 0;  // the average output of the cities, in percent
  std::int64_t ttlRob = 0;
  std::int64_t tjJing = 0, tjTie = 0, tjYou = 0, tjDian = 0, tjGui = 0,
               tjJsmz = 0;  // all that the corps has collected
};
struct CityTaxReq {
  std::int32_t cityId = 0;  // 0: all
};
struct CityTaxRsp {
  std::int32_t cityId = 0, result = 0;
};

struct CityRecoveryReq {
  std::int32_t type = 0;  // row of CsFanRongduCfg
  std::int32_t id = 0;
  std::int64_t frCur = 0;  // the prosperity that the player saw
};
struct CityRecoveryRsp {
  std::int32_t id = 0;
  std::int64_t frCur = 0;
  std::int32_t remainNum = 0;
};

struct CityOfficeRecord {
  std::int32_t officeId = 0;
  std::int64_t id = 0;    // of its holder
  std::string name = {};  // empty: it is vacant
  std::int32_t head = 0, lv = 0;
  std::int64_t power = 0, corpsId = 0;
  std::string corpsName = {}, corpsSrvName = {};
};
struct CityAllOfficeListReq {};
struct CityAllOfficeListRsp {
  std::vector<CityOfficeRecord> infoList = {};
};
struct CityTeamOfficeListReq {};
struct CityTeamOfficeListRsp {
  std::vector<CityOfficeRecord> infoList = {};
};
struct CitySetOffcieReq {
  std::int32_t officeId = 0;
  std::int64_t id = 0;
  std::int32_t type = 0;  // 0: appoint, 1: dismiss
};
struct CitySetOffcieRsp {
  std::int32_t type = 0;
  CityOfficeRecord info = {};
};
struct CityOfficeNotify {
  std::int32_t type = 0;
  CityOfficeRecord info = {};
};

// The president's mails to the whole server.
struct CityNationMailNumReq {};
struct CityNationMailNumRsp {
  std::int32_t num = 0;
};
struct CityNationMailReq {
  std::string context = {};
  std::int32_t officeId = 0;
};
struct CityNationMailRsp {
  std::int32_t result = 0, num = 0;
};

struct CityMeritRow {
  std::int64_t id = 0;
  std::int32_t rank = 0;
  std::string name = {};
  std::int64_t value = 0;   // power
  std::int64_t value1 = 0;  // merit
  std::int64_t value2 = 0;  // battles won
};
struct CityMeritListReq {
  std::int32_t page = 0;
  std::int32_t type = 0;  // 0: players, 1: corps
  std::int32_t mapId = 0;
};
struct CityMeritListRsp {
  std::int32_t mapId = 0, type = 0;
  std::vector<CityMeritRow> list = {};
};
struct CityLastMeritListReq {
  std::int32_t mapId = 0;
};
struct CityLastMeritListRsp {
  std::int32_t mapId = 0;
  std::vector<std::string> infoList = {};  // the first three
};

// What a war has brought the player. It is claimed as a reward reminder.
struct CityRewardInfoReq {
  std::int32_t type = 0;  // the map
};
struct CityRewardInfoRsp {
  std::int32_t type = 0;
  std::int32_t openTimes = 0;           // the edition
  std::int64_t gx = 0, gj = 0, jg = 0;  // contribution, merit, and enemy power destroyed
  std::int32_t rank = 0;
  std::vector<KeyInt32> gxWpList = {}, gjWpList = {};  // from the corps's cities, and for merit
  std::int32_t cityId = 0, isLeader = 0;               // the best city that the player has taken
};

}  // namespace kite
