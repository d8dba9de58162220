/*
 * Gives other code one place to ask about city facilities and pubs and to read what came back. The
 * req methods only send; their results reach the session later, through the handlers set up in
 * registerAll. The getters return what is stored at that moment and send nothing themselves.
 */
#pragma once
#include <map>

#include "kite/game/base_manager.h"
#include "kite/message/city/city_expand.h"
#include "kite/rule/city/facility.h"

namespace kite {

// The facilities of the cities that were asked about, the pubs, and where the player sits.
class CityExpandManager final : public BaseManager {
 public:
  // Also 0 for a city whose facilities have not been asked about yet.
  std::int32_t getEpBuildLevel(std::int32_t cityId, std::int32_t facility) const;
  // What a facility does at a level; empty for level 0.
  static std::string getBuildPropertyDesc(const ChengShiCfg& city, std::int32_t facility,
                                          std::int32_t level);

  static std::int32_t checkPubOpenDay();  // days until the pubs open
  const CityPubRecord* getThreePubInfo(std::int32_t cityId) const;
  std::int64_t getPubTeamId(std::int32_t cityId) const;  // 0: nobody holds it
  const CityPubSeat* getPubRoleInfo(std::int32_t cityId, std::int32_t seat) const;
  // The reference follows the session: the next pub info or member push replaces the events behind
  // it.
  const std::vector<CityPubEvent>& getPubEvents() const { return _session->events; }
  const CityEpExpNotify& getRoleExpInfo() const { return _session->experience; }
  std::int32_t getPubTimes() const { return _session->visit.times; }
  std::int32_t getSitPubCityId() const { return _session->visit.id; }

  void reqCityEpBuildInfoReq(std::int32_t cityId) { request(CityEpBuildInfoReq{cityId}); }
  void reqCityEpBuildUpLevelReq(std::int32_t cityId, std::int32_t buildId) {
    // Asks for one level above the stored one, so the levels should be loaded first: with 3 stored
    // it asks for 4, with nothing stored for 1.
    requestOnce<CityEpBuildUpLevelRsp>(
        CityEpBuildUpLevelReq{cityId, buildId, getEpBuildLevel(cityId, buildId) + 1});
  }
  void reqCityEpSetDefendReq(std::int32_t cityId, ItemCount choice) {
    requestOnce<CityEpSetDefendRsp>(CityEpSetDefendReq{cityId, choice.id, choice.count});
  }
  void reqCityEpPubListReq() { request(CityEpPubListReq{}); }
  void reqCityEpPubInfoReq(std::int32_t cityId) { request(CityEpPubInfoReq{cityId}); }
  void reqCityEpJoinPubReq(std::int32_t cityId, std::int32_t type, std::int32_t index) {
    requestOnce<CityEpJoinPubRsp>(CityEpJoinPubReq{cityId, type, index});
  }
  void reqCityEpPubOpenStateReq(std::int32_t cityId, std::int32_t type) {
    request(CityEpPubOpenStateReq{cityId, type});
  }
  void reqCityEpBaseInfoReq() { request(CityEpBaseInfoReq{}); }

 private:
  using InCity = std::pair<std::int32_t, std::int32_t>;  // a city, and a facility or a seat of it
  struct Session {
    // The second number of the key is a facility here and a seat number in `seats`.
    std::map<InCity, std::int32_t> levels;
    CityEpPubListRsp pubs;
    // Free seats have no entry, and a guest appears at most once; seat() keeps both rules.
    std::map<InCity, CityPubSeat> seats;
    std::vector<CityPubEvent> events;
    // Written from the pub info as well as from its own push, so it shows whichever came last.
    CityEpExpNotify experience;
    // Comes from the base info or from the answer to joining a pub; both set the visits and the
    // city together.
    CityEpBaseInfoRsp visit;
  };
  void registerAll() override;
  void registerPubs();
  void seat(std::int32_t cityId, const std::vector<CityPubSeat>& seats);

  PerLogin<Session> _session{this};
};

inline CityExpandManager& cityExpand() { return the<CityExpandManager>(); }

}  // namespace kite
