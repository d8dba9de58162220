#pragma once
#include "kite/manager/arena/arena_reports.h"
#include "kite/message/arena/fair_play.h"

namespace kite {

class Roster;

// Fair play: the player's season, the two troops, rankings, reports and the shop.
class FairPlayManager final : public BaseManager {
 public:
  struct Army {
    WeaponFormation troop;
    std::vector<FairShipInfo> shipList;
  };
  enum class Tip : bool { None, Shown };

  ArenaReports reports{FairPlayReport};

  const std::optional<FairPlayInfoRsp>& getFairInfo() const { return *_info; }
  std::int32_t getSeason() const { return *_info ? (*_info)->season : 1; }
  bool isOpen(Tip tip = Tip::Shown) const;
  std::int32_t getSurplusChallengeNum() const;  // of the free battles

  const Army* getFairPlayArmyInfo(std::int32_t armyType) const;  // null until it has been fetched
  // The season's officers and carriers, with the equipment that this troop has given them.
  static const Roster& roster(std::int32_t armyType);

  const FairPlayRankRsp* getRanking(std::int32_t rankType) const;
  std::int32_t getShopBuyInfo(std::int32_t key) const;  // how many were bought

  void reqFairPlayInfo() { request(FairPlayInfoReq{}); }
  void reqFairPlayMatch() { requestOnce<FairPlayMatchRsp>(FairPlayMatchReq{}); }
  void reqFairPlayBuy() { requestOnce<FairPlayBuyRsp>(FairPlayBuyReq{}); }
  void reqFairPlayFight(std::int32_t armyType);
  void reqFairPlayShipEquip(std::int32_t shipIndex, std::int32_t equipIndex, std::int32_t id,
                            std::int32_t armyType) {
    request(FairPlayShipEquipReq{shipIndex, equipIndex, id, armyType});
  }
  // A save that is the first half of an attack is not confirmed by a tip.
  void reqFairPlayArmySet(const WeaponFormation& troop, std::int32_t armyType,
                          Tip tip = Tip::Shown);
  void reqFairPlayArmyInfo(std::int32_t armyType) { request(FairPlayArmyInfoReq{armyType}); }
  void reqFairPlayRank(std::int32_t rankType) { request(FairPlayRankReq{rankType}); }
  void reqFairPlayReport() { request(FairPlayReportReq{}); }
  void reqFairPlayShopInfo() { request(FairPlayShopInfoReq{}); }
  void reqFairPlayExchange(std::int32_t id) {
    requestOnce<FairPlayExchangeRsp>(FairPlayExchangeReq{id}, id);
  }
  void reqFairPlayRewardInfo() { request(FairPlayRewardInfoReq{}); }

 private:
  struct Session {
    std::map<std::int32_t, Army> armies;
    std::map<std::int32_t, FairPlayRankRsp> rankings;
    std::map<std::int32_t, std::int32_t> bought;
    Tip afterSave = Tip::Shown;
  };
  void registerAll() override;
  void registerSeason();
  void registerArmies();
  // A step that changes the info, and does nothing while none is held.
  template <class Change>
  auto intoInfo(Change change) {
    return [this, change](auto& message) {
      if (*_info) change(**_info, message);
    };
  }

  PerLogin<Session> _session{this};
  PerRole<std::optional<FairPlayInfoRsp>> _info{this};
};

}  // namespace kite
