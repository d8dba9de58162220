/*
 * Holds what the server has said about the peak war and hands it out through const getters, while
 * the req methods send the matching questions. A request returns nothing, so a caller sends it and
 * reads the getter again once the answer has been handled. Answers are stored in a Session struct
 * per login, and the rankings keep a Session of their own. A tile to visit is stored outside the
 * Session, because it has to wait for the next entry to a map.
 */
#pragma once
#include <map>
#include <optional>

#include "kite/game/base_manager.h"
#include "kite/game/paged_list.h"
#include "kite/message/war/event_state.h"
#include "kite/rule/war/peak_war.h"
#include "kite/rule/world/world_util.h"

namespace kite {

// The rankings of the peak war.
class TopWarRanks final : public BaseManager {
 public:
  using List = PagedList<RankData>;
  // The lookup goes through a const map, so asking for a sort without a list adds no entry.
  const List& getYuXuanRankList(std::int32_t sort) const { return of(_session->qualifiers, sort); }
  const List& getFinalsRankList(std::int32_t type) const { return of(_session->finals, type); }
  // Answers a pointer, so callers have to allow for null.
  const RankData* getMyRankInfo(std::int32_t type) const;
  // Ask for the next page. A new list starts after a reset.
  void reqPeakWarPreselectRankReq(std::int32_t sort);
  void reqPeakWarFinalsRankInfoReq(std::int32_t type);
  void resetYxRankList();
  void resetFinalsRankList();
  void renew();  // begins every list anew that is held

 private:
  using Lists = std::map<std::int32_t, List>;
  // Qualifiers and finals have separate maps because both are keyed by a plain number: sort 1 and
  // type 1 are different lists.
  struct Session {
    Lists qualifiers, finals;
    std::map<std::int32_t, RankData> own;
  };
  // Answers a reference, so for a key that is absent it needs a list that outlives the call.
  static const List& of(const Lists& lists, std::int32_t key);
  void registerAll() override;

  PerLogin<Session> _session{this};
};

// The peak war as the server last described it, and the ways onto its maps.
class TopWarManager final : public BaseManager {
 public:
  // A manager with a session of its own, so resetting a ranking leaves the state of the war below
  // untouched.
  TopWarRanks ranks;

  static std::int32_t getState();
  static bool isTopWarOpen();
  std::int32_t getMyBtlId() const { return _session->ownBattle; }  // 0: the player fights in none
  // Not necessarily the battle the player fights in; compare with getMyBtlId() before treating it
  // as such.
  std::int32_t getBattleId() const { return _session->shownBattle; }
  // Shows a tile of a battle's map; who fights elsewhere may not go there.
  void visit(std::int32_t battleId, WorldUtil::Tile tile);

  // Empty until a table has been stored, which lets a caller tell an unknown state from a table
  // without entries.
  const std::optional<PeakWarServerTableRsp>& getWarServerStateInfo() const {
    return _session->servers;
  }
  // Returned by value, so the result stays usable when a later answer changes the stored rounds.
  std::vector<PeakWarPair> getMatchListInfo(std::int32_t round) const;
  const std::optional<PeakWarCampInfoRsp>& getWarCampInfo() const { return _session->camps; }
  const PeakWarBattleFieldInfoRsp* getWarStateInfo(std::int32_t battleId) const;
  const PeakWarCityState* getCityStateList(std::int32_t battleId, std::int32_t cityId) const;
  const PeakWarScoreNotfiy* getCampScoreInfo(std::int32_t battleId) const;
  // Not optional, unlike the server table: before the first answer this is a default-constructed
  // message.
  const PeakWarSpecialEnergyRsp& getEnergyInfo() const { return _session->energy; }
  std::int32_t getShopItemBuyTimes(std::int32_t itemId) const;
  const PeakWarShopInfoRsp& getShop() const { return _session->shop; }
  std::int32_t getRewardState(std::int32_t reward) const;
  int countRewards() const;  // that wait
  const PeakWarFinalsRewardsInfoRsp& getResult() const { return _session->result; }

  void reqPeakWarServerTableReq() { request(PeakWarServerTableReq{}); }
  void reqPeakWarMatchTableReq() { request(PeakWarMatchTableReq{}); }
  void reqPeakWarBattleInfoReq(std::int32_t round, std::int32_t id) {
    request(PeakWarBattleInfoReq{round, id});
  }
  void reqPeakWarSceneEnterReq(std::int32_t id) { request(PeakWarSceneEnterReq{id}); }
  void reqPeakWarShopInfoReq() { request(PeakWarShopInfoReq{}); }
  void reqPeakWarItemExchangeReq(std::int32_t itemId, std::int32_t amount) {
    requestOnce<PeakWarItemExchangeRsp>(PeakWarItemExchangeReq{itemId, amount});
  }
  void reqPeakWarCityScoutReq(std::int32_t id, std::int32_t pos) {
    request(PeakWarCityScoutReq{id, pos});
  }
  void reqPeakWarCampInfoReq(std::int32_t id) { request(PeakWarCampInfoReq{id}); }
  void reqPeakWarRewardsInfoReq() { request(PeakWarRewardsInfoReq{}); }
  // Hands the reward type to requestOnce along with the answer type; the item exchange above hands
  // over no such value.
  void reqPeakWarRewardsGetReq(std::int32_t type) {
    requestOnce<PeakWarRewardsGetRsp>(PeakWarRewardsGetReq{type}, type);
  }
  void reqPeakWarFinalsRewardsInfoReq() { request(PeakWarFinalsRewardsInfoReq{}); }
  void reqPeakWarBattleFieldInfoReq(std::int32_t id) { request(PeakWarBattleFieldInfoReq{id}); }
  void reqPeakWarBattleFieldPosReq(std::int32_t id) { request(PeakWarBattleFieldPosReq{id}); }
  void reqPeakWarCityStateInfoReq(std::int32_t id) { request(PeakWarCityStateInfoReq{id}); }
  void reqPeakWarScoreReq(std::int32_t id) { request(PeakWarScoreReq{id}); }
  void reqPeakWarSpecialEnergyReq() { request(PeakWarSpecialEnergyReq{}); }
  void reqPeakWarSpecialEnergyBuyReq() {
    requestOnce<PeakWarSpecialEnergyBuyRsp>(PeakWarSpecialEnergyBuyReq{});
  }

 private:
  struct Session {
    std::int32_t season = 0;  // to which all of this belongs
    std::int32_t ownBattle = 0, shownBattle = 0;
    std::optional<PeakWarServerTableRsp> servers;
    std::map<std::int32_t, std::vector<PeakWarPair>> rounds;
    std::optional<PeakWarCampInfoRsp> camps;
    std::map<std::int32_t, PeakWarBattleFieldInfoRsp> battles;
    // A vector may move its elements when it grows, so a pointer to a city state should not be
    // kept across updates.
    std::map<std::int32_t, std::vector<PeakWarCityState>> strongholds;
    std::map<std::int32_t, PeakWarScoreNotfiy> scores;
    PeakWarSpecialEnergyRsp energy;
    PeakWarShopInfoRsp shop;
    std::vector<KeyInt32> rewards;
    PeakWarFinalsRewardsInfoRsp result;
  };
  void registerAll() override;
  void follow(KfzStateNotify& notice);
  void enter(PeakWarSceneEnterRsp& entered);

  PerLogin<Session> _session{this};
  // An empty optional means that no tile waits. Being outside Session, it is not lost when a new
  // Session is assigned.
  PerRole<std::optional<WorldUtil::Tile>> _goTo{this};  // on the next entry
};

inline TopWarManager& topWar() { return the<TopWarManager>(); }

}  // namespace kite
