#pragma once

#include "kite/game/base_manager.h"
#include "kite/message/world/battlefield.h"

namespace kite {

// The simulated battlefield: challenges, score rewards and the ranking. Its hit tests are rules.
class SimulateBattleFieldManager final : public BaseManager {
 public:
  const std::optional<MoniZcInfoRsp>& getMNZCInfo() const { return _session->info; }
  std::int32_t getScoreRewardInfo(std::int32_t id) const;  // 0 while it is unknown
  const EventRanking& getRankInfo() const { return _session->ranking; }
  // What waits on the two tabs of its window.
  int getChallengeDot() const;
  int getScoreDot() const { return _session->info ? _session->info->dotNum : 0; }

  void reqMoniZcInfoReq() { request(MoniZcInfoReq{}); }
  void reqMoniZcBuyTimesReq() { requestOnce<MoniZcBuyTimesRsp>(MoniZcBuyTimesReq{}); }
  void reqMoniZcGetRewardReq(std::int32_t index) {
    requestOnce<MoniZcGetRewardRsp>(MoniZcGetRewardReq{index}, index);
  }
  void reqMoniZcRankReq() { request(MoniZcRankReq{}); }
  void reqMoniZcScoreInfoReq() { request(MoniZcScoreInfoReq{}); }
  void reqMoniZcChallengeReq() { requestOnce<MoniZcChallengeRsp>(MoniZcChallengeReq{}); }
  void reqMoniZcShootingReq(FieldPoint pos, std::vector<std::int32_t> hitList,
                            double time = getServerTime()) {
    request(MoniZcShootingReq{pos, std::move(hitList), time});
  }

 private:
  struct Session {
    std::optional<MoniZcInfoRsp> info;
    KeyedList<KeyInt32> rewards{{.key = &KeyInt32::key}};
    EventRanking ranking;
  };
  void registerAll() override;

  PerLogin<Session> _session{this};
};

}  // namespace kite
