#pragma once
#include <array>
#include <map>
#include <optional>

#include "kite/event/city/city.h"
#include "kite/game/base_manager.h"
#include "kite/message/city/city_war.h"
#include "kite/rule/city/city.h"

namespace kite {

// The offices of the cities and their holders.
class CityOffices final : public BaseManager {
 public:
  const CityOfficeRecord* getOfficeInfo(std::int32_t officeId) const;  // none: it is vacant
  const std::vector<CityOfficeRecord>& getTeamOfficeInfoList() const { return _session->ours; }
  // The offices below the president: those that are held come first.
  std::vector<std::int32_t> getOfficeList(std::int32_t mapId) const;
  std::vector<const ChengShiGuanZhiCfg*> officesOf(std::int64_t roleId) const;
  std::string namesOf(std::int64_t roleId) const;  // of those offices, in one line
  std::int32_t getNoticeNum() const { return _session->noticesLeft; }

  void reqCityAllOfficeListReq() { request(CityAllOfficeListReq{}); }
  void reqCityTeamOfficeListReq() { request(CityTeamOfficeListReq{}); }
  void reqCitySetOffcieReq(std::int32_t officeId, std::int64_t roleId, std::int32_t type) {
    requestOnce<CitySetOffcieRsp>(CitySetOffcieReq{officeId, roleId, type});
  }
  void reqCityNationMailNumReq() { request(CityNationMailNumReq{}); }
  void reqCityNationMailReq(std::string text, std::int32_t officeId) {
    requestOnce<CityNationMailRsp>(CityNationMailReq{std::move(text), officeId});
  }

 private:
  struct Session {
    std::map<std::int32_t, CityOfficeRecord> holders;
    std::vector<CityOfficeRecord> ours;
    std::int32_t noticesLeft = 0;
  };
  void registerAll() override;
  void change(std::int32_t type, const CityOfficeRecord& office);

  PerLogin<Session> _session{this};
};

// The merit ranks of a war, and what it has brought the player.
class CityWarResults final : public BaseManager {
 public:
  std::vector<CityMeritRow> getCityWarMeritList(std::int32_t mapId, std::int32_t type) const;
  std::vector<std::string> getTopThreeList(std::int32_t mapId) const;
  const CityRewardInfoRsp* getCityRewardInfo(std::int32_t mapId) const;
  static bool isRewardWaiting(std::int32_t mapId);
  void noteRead(std::int32_t mapId) const;

  void reqCityMeritListReq(std::int32_t page, std::int32_t type, std::int32_t mapId = WorldMap) {
    request(CityMeritListReq{page, type, mapId});
  }
  void askAgain(std::int32_t mapId);  // for the ranks that were asked for before
  void reqCityLastMeritListReq(std::int32_t mapId) { request(CityLastMeritListReq{mapId}); }
  void reqCityRewardInfoReq(std::int32_t mapId) { request(CityRewardInfoReq{mapId}); }

 private:
  struct Session {
    std::map<std::pair<std::int32_t, std::int32_t>, std::vector<CityMeritRow>> merits;
    std::map<std::int32_t, std::vector<std::string>> topThree;
    std::map<std::int32_t, CityRewardInfoRsp> rewards;
  };
  void registerAll() override;
  void openUnread();

  PerLogin<Session> _session{this};
};

// The cities of both maps as the server last described them: the war, holders, tax and repairs.
class CityWarManager final : public BaseManager {
 public:
  CityOffices offices;
  CityWarResults results;

  // The guide opens by itself once after each login, until the player silences it.
  static bool isGuideSilenced();
  static void silenceGuide(bool silent);
  bool isGuideDue();

  const CityWarStateNotify& getWarState(std::int32_t mapId) const {
    return _session->wars[mapId != WorldMap];
  }
  bool checkIsInCityWar(std::int32_t mapId = WorldMap) const {
    return getWarState(mapId).isRunning != 0;
  }
  void askIfOutdated(std::int32_t mapId);  // a phone that slept through a war was not told of it
  const std::optional<HkfActInfoNotity>& getKuafActInfo() const { return _session->edition; }
  // Of the cross-server war that is on or comes next.
  std::int32_t getEdition() const { return _session->edition ? _session->edition->num : 1; }
  // Between two cross-server wars nobody can move a base to their map.
  bool isMoveInOpen() const { return !_session->edition || _session->edition->status != 0; }
  bool checkKuaFuCityOpenDay() const;

  const CityStateRecord* getWarCityInfo(std::int32_t cityId) const;
  const CityBattleStatus* getCityStatusInfoByCityId(std::int32_t cityId) const;
  // The cities of a style: those of the given grade first, then held ones, contested ones and the
  // rest.
  std::vector<std::int32_t> getCityList(ZhuChengShuXingCfg::Style style,
                                        std::int32_t firstGrade = 0) const;
  std::vector<std::int32_t> getMyTeamCityList(std::int32_t mapId) const;
  std::int32_t getFactoryCapLv(std::int32_t cityId) const;
  const ZlCityAtkInfoRsp* getCityAtkInfo(std::int32_t cityId) const;

  const std::vector<CityBonusRow>& getCityBonusList() const { return _session->taxes; }
  const CityOwnBonusRsp& getOwnBonusInfo() const { return _session->ownBonus; }
  std::int32_t getRepairCityNum() const { return *_repairsLeft; }
  void setRepairCityNum(std::int32_t left) { *_repairsLeft = left; }

  void reqCityScoutReq(const ChengShiCfg& city) { request(CityScoutReq{tileOf(city), city.kuafu}); }
  void reqCityStateListReq(std::int32_t mapId = WorldMap) { request(CityStateListReq{mapId}); }
  void reqCityBattleInfoReq(std::int32_t mapId = WorldMap) { request(CityBattleInfoReq{mapId}); }
  void reqCityCnInfoReq() { request(CityCnInfoReq{}); }
  void reqZlCityAtkInfoReq(std::int32_t cityId) { request(ZlCityAtkInfoReq{cityId}); }
  void reqCityAbandonReq(std::int32_t id) { requestOnce<CityAbandonRsp>(CityAbandonReq{id}); }
  void reqCityJoinInterReq(std::int32_t pos) {
    requestOnce<CityJoinInterRsp>(CityJoinInterReq{pos});
  }
  void reqCityOwnBonusRep() { request(CityOwnBonusRep{}); }
  void reqCityBonusReq() { request(CityBonusReq{}); }
  void reqCityTaxReq(std::int32_t cityId = 0) { requestOnce<CityTaxRsp>(CityTaxReq{cityId}); }
  void reqCityRecoveryReq(std::int32_t type, std::int32_t cityId, std::int64_t seen) {
    requestOnce<CityRecoveryRsp>(CityRecoveryReq{type, cityId, seen});
  }

 private:
  struct Session {
    std::array<CityWarStateNotify, 2> wars;
    std::optional<HkfActInfoNotity> edition;
    std::map<std::int32_t, CityStateRecord> states;
    std::map<std::int32_t, CityBattleStatus> battles;
    std::map<std::int32_t, std::int32_t> capacities;
    std::map<std::int32_t, ZlCityAtkInfoRsp> attacks;
    std::vector<KeyInt32> unitBonuses;
    std::vector<CityBonusRow> taxes;
    CityOwnBonusRsp ownBonus;
    bool isGuideShown = false;
  };
  void registerAll() override;
  void registerTax();
  void followTiles(MapCityInfoNotify& push);

  PerLogin<Session> _session{this};
  PerRole<std::int32_t> _repairsLeft{this};
};

inline CityWarManager& cityWar() { return the<CityWarManager>(); }

}  // namespace kite
