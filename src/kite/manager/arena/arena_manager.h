#pragma once
#include "kite/manager/arena/arena_reports.h"

namespace kite {

// The arena's ladder: the player's record and opponents, the arena formation, the daily reward and
// the shop.
class ArenaManager final : public BaseManager {
 public:
  ArenaReports reports{ArenaReport};

  const std::optional<ArenaInfoRsp>& getArenaInfo() const { return _session->info; }
  const WeaponFormation& getFormationInfo() const { return _session->formation; }
  bool hasOwnFormation() const { return _session->hasOwnFormation; }
  const std::vector<ArenaReportBrief>& getTopTenReportList() const { return _session->topTen; }
  const std::optional<ArenaRankEntry>& getTheFirstInfo() const { return _session->first; }
  std::int32_t getRewardStatus() const { return *_rewardStatus; }
  std::optional<std::int32_t> getArenaShopList(std::int32_t key) const;  // how many were bought

  std::int32_t getOwnRank() const;  // 0: not known
  // The rank that the player had when the last challenge went out.
  std::int32_t getLastRank() const { return _session->lastRank; }
  std::int64_t roleAt(std::int32_t rank) const;  // 0: not listed
  double getCdTime() const;
  std::int64_t cooldownPrice() const;
  std::optional<std::int64_t> challengePrice() const;  // none: the VIP level allows no more today

  void reqArenaInfoReq() { request(ArenaInfoReq{}); }
  void reqArenaFormationReq() { request(ArenaFormationReq{}); }
  void reqArenaFormationSettingReq(WeaponFormation troop) {
    requestOnce<ArenaFormationSettingRsp>(ArenaFormationSettingReq{std::move(troop)});
  }
  void reqArenaChallengeReq(std::int32_t rank);
  void reqArenaBuyTimesReq() { requestOnce<ArenaBuyTimesRsp>(ArenaBuyTimesReq{}); }
  // Once the cooldown is cleared, that rank is challenged.
  void reqArenaCleanCdTimeReq(std::int32_t rank);
  void reqArenaRankRewardReq() { requestOnce<ArenaRankRewardRsp>(ArenaRankRewardReq{}); }
  void reqArenaRewardStatus() { request(ArenaRewardStateReq{}); }
  void reqArenaShopListReq() { request(ArenaShopListReq{}); }
  void reqArenaExchangeReq(std::int32_t key) {
    requestOnce<ArenaExchangeRsp>(ArenaExchangeReq{key}, key);
  }
  void reqArenaReportReq() { request(ArenaReportReq{}); }
  void reqArenaShareReportReq(std::int64_t roleId, std::int64_t reportId,
                              std::int32_t readType = 0) {
    request(ArenaShareReportReq{roleId, reportId, readType});
  }
  void reqArenaTheFirstReq() { request(ArenaTheFirstReq{}); }

 private:
  struct Session {
    std::optional<ArenaInfoRsp> info;
    WeaponFormation formation;
    bool hasOwnFormation = false;
    std::vector<ArenaReportBrief> topTen;
    std::optional<ArenaRankEntry> first;
    std::map<std::int32_t, std::int32_t> bought;
    std::int32_t lastRank = 0, rankAfterCooldown = 0;
  };
  void registerAll() override;
  void keepFormation(const WeaponFormation& troop, std::int32_t initial);
  void onReports(ArenaReportRsp& lists);
  void onCooldownCleared();

  PerLogin<Session> _session{this};
  PerRole<std::int32_t> _rewardStatus{this};
};

}  // namespace kite
