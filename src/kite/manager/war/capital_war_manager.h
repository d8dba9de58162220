/*
 * Gives screens read access to the stored state of the siege and sends the requests that renew it.
 * A request returns nothing itself: its answer arrives later and is stored by the handlers of
 * registerAll(), so getters may still give empty or former values right after it.
 */
#pragma once
#include <map>
#include <optional>

#include "kite/game/base_manager.h"
#include "kite/rule/war/capital_war.h"

namespace kite {

// The siege of the capital as the server last described it.
class CapitalWarManager final : public BaseManager {
 public:
  // PlayerRanks is 2. The values go to the server as the type of a rank request and are also the
  // keys of Session::ranks.
  enum RankType : std::int32_t { CorpsRanks = 1, PlayerRanks };

  const std::optional<CityCapitalInfoRsp>& getWarInfo() const { return _last->info; }
  const std::optional<CityCapitalSettlementRsp>& getSettlementInfo() const {
    return _last->settlement;
  }
  std::vector<RankData> getRankList(std::int32_t type) const;  // by rank
  const RankData* getMyRankInfo(std::int32_t type) const;
  const CityCapitalTask* getWarTaskInfo(std::int32_t index) const;
  std::int32_t getRewardsNum() const { return _session->rewards; }
  // False as well while the server hasn't told the state yet, since open begins at 0.
  bool getWarIsOpen() const { return _last->open == 1; }
  const CityCapitalDefendCorpsNotify& getCapitalDefendInfo() const { return _session->defender; }
  // State 1 means that the gift can be collected; a successful collection sets it to 2.
  bool isGiftWaiting() const { return _last->settlement && _last->settlement->state == 1; }
  static bool checkWarOpenDay();  // tells the player when it is too early

  void reqCityCapitalInfoReq() { request(CityCapitalInfoReq{}); }
  void reqCityCapitalCampListReq(std::int32_t side) { request(CityCapitalCampListReq{side}); }
  void reqCityCapitalRankInfoReq(std::int32_t type) { request(CityCapitalRankInfoReq{type}); }
  void reqCityCapitalTaskInfoReq() { request(CityCapitalTaskInfoReq{}); }
  void reqCityCapitalTaskCollectReq(std::int32_t index) {
    requestOnce<CityCapitalTaskCollectRsp>(CityCapitalTaskCollectReq{index}, index);
  }
  void reqCityCapitalSettlementReq() { request(CityCapitalSettlementReq{}); }
  void reqCityCapitalGiftCollectReq() {
    requestOnce<CityCapitalGiftCollectRsp>(CityCapitalGiftCollectReq{});
  }

 private:
  // Begins afresh with each login, so ranks and tasks must be asked for again.
  struct Session {
    std::map<std::int32_t, CityCapitalRankInfoRsp> ranks;  // by type
    std::map<std::int32_t, CityCapitalTask> tasks;
    std::int32_t rewards = 0;
    CityCapitalDefendCorpsNotify defender;
  };
  // Empty optionals tell an answer that hasn't come from one with plain values.
  struct Last {
    std::optional<CityCapitalInfoRsp> info;
    std::optional<CityCapitalSettlementRsp> settlement;
    std::int32_t open = 0;
  };
  void registerAll() override;
  void changeOpen(CityCapitalActOpenRsp& answer);

  PerLogin<Session> _session{this};
  PerRole<Last> _last{this};
};

inline CapitalWarManager& capitalWar() { return the<CapitalWarManager>(); }

}  // namespace kite
