#pragma once

#include "kite/game/base_manager.h"
#include "kite/message/world/pirate.h"

namespace kite {

// Attacks on pirates: how many are left, where pirates are, the daily tasks, and the pirate siege.
class PirateManager final : public BaseManager {
 public:
  void setPirateCount(std::int32_t remainCount, std::int32_t buyCount) {
    *_counts = {remainCount, buyCount};
  }
  std::int32_t getRemainCount() const { return _counts->hdNum; }
  std::int32_t getBuyCount() const { return _counts->hdBuy; }
  std::int32_t getCanBuyCount() const;
  // Type 1: the rare pirates of a level band; any other: its camps.
  std::vector<PirateEntry> getRareInfosByIndex(std::int32_t index, std::int32_t type) const;
  // The level band that the player looked at last, or else the one for the player's level.
  std::int32_t getShownBand() const;
  void clearRareInfos() { _session->rareInfos.clear(); }
  const std::vector<PirateTask>& getKillTaskList() const { return _session->tasks.rows(); }
  int getWaitingTasks() const;  // of the day, done and not yet claimed
  const std::vector<KeyInt32>& getKillNumList() const { return _session->kills; }
  std::int64_t getTeamGongXun() const { return _session->merit; }
  const std::optional<PirateSiegeInfoRsp>& getSiegeInfo() const { return _session->siege; }
  EventRanking getSiegeRanking(std::int32_t rankType) const;
  void clearRankInfo();
  static std::int32_t getSeaExploreOpenDay();  // days from now; 0 or less: it is open

  void reqBuyPirateCount() { requestOnce<PirateTimesBuyRsp>(PirateTimesBuyReq{}); }
  void reqPirateTimesInfo() { request(PirateTimesInfoReq{}); }
  void reqRarePirateInfo(std::int32_t index) {
    *_shownBand = index;
    request(PirateListReq{index});
  }
  void reqCloseRarePanel() { request(PirateListCloseReq{}); }
  void reqPirateInfo() { request(PirateInfoReq{}); }
  void reqPirateCommit(std::int32_t id, std::int32_t opType) {
    requestOnce<PirateCommitRsp>(PirateCommitReq{id, opType}, id);
  }
  void reqPirateSiegeInfo() { request(PirateSiegeInfoReq{}); }
  void reqPirateSiegeStart() { requestOnce<PirateSiegeInfoRsp>(PirateSiegeStartReq{}); }
  void reqPirateSiegeRank(std::int32_t rankType) { request(PirateSiegeRankReq{rankType}); }
  void reqPirateSiegeRewardInfo() { request(PirateSiegeRewardInfoReq{}); }
  void reqPirateSiegeReward() { requestOnce<PirateSiegeRewardRsp>(PirateSiegeRewardReq{}); }
  void reqPirateSiegeScout(std::int32_t pos) { request(PirateSiegeScoutReq{pos}); }
  // The screens take the answers to these themselves.
  void reqPirateWarInfo(std::int32_t pos) { request(MapPirateWarSituationReq{pos}); }
  void reqPirateProfitState(std::int32_t pos) { request(PirateProfitStateReq{pos}); }
  void reqClosePiratePanel() { request(PiratePanelCloseReq{}); }
  void reqRobberRewardInfo() { request(RobberRewardInfoReq{}); }

 private:
  struct Session {
    std::map<std::int32_t, std::vector<PirateEntry>> rareInfos;
    KeyedList<PirateTask> tasks{{.key = &PirateTask::id, .unknown = Unknown::Drop}};
    std::vector<KeyInt32> kills;
    std::int64_t merit = 0;
    std::optional<PirateSiegeInfoRsp> siege;
    std::map<std::int32_t, EventRanking> siegeRanks;
  };
  void registerAll() override;
  void onStatus(PirateListNotify& push);

  PerRole<std::int32_t> _shownBand{this};
  PerLogin<PirateTimesBuyRsp> _counts{this};
  PerLogin<Session> _session{this};
};

}  // namespace kite
