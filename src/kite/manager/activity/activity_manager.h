#pragma once
#include <map>
#include <optional>

#include "kite/game/base_manager.h"
#include "kite/game/free_uses.h"
#include "kite/rule/activity/state.h"

namespace kite {

// The activities that run, with their details, rankings and red counts, as the server last told
// them. It sends every claim and draw. What only single activities keep is in ActivityServices.
class ActivityManager final : public BaseManager {
 public:
  using Ids = std::vector<std::int32_t>;

  const ActIconInfo* getActIconInfo(std::int32_t actId) const;  // none: it does not run
  const ActInfoRsp* getActivityDetailInfo(std::int32_t actId) const;
  const ActTopRankRsp* getActRankInfo(std::int32_t actId) const;
  static const ActivityCommonCfg* getActivityCfg(std::int32_t actId);
  bool isRunning(std::int32_t actId) const { return getActIconInfo(actId) != nullptr; }
  // Text key of why nothing can be drawn or bought; empty while the activity is played.
  std::string whyClosed(std::int32_t actId) const;
  // Record and detail together; both are empty where the activity does not run.
  activity::ActivityState stateOf(std::int32_t actId) const;
  // For the rules of rule/activity/bonuses.h.
  std::function<std::optional<ActIconInfo>(std::int32_t)> running() const;

  Ids getActList(std::int32_t actType) const;  // in the order of their menu
  int getRewardsNum(std::int32_t actType) const;
  int countWithRewards(std::int32_t actType) const;  // activities, not rewards

  // An activity is new until the player has opened it.
  bool isNew(std::int32_t actId) const;
  void updateHuodongClickMap(std::int32_t actId);

  void reqActStateListReq() { request(ActStateListReq{}); }
  void reqActInfoReq(std::int32_t actId) { request(ActInfoReq{actId}); }
  // False while the same row still waits for its answer.
  bool reqActRewardDrawReq(std::int32_t actId, std::int32_t index = 1, std::int32_t subIndex = 0,
                           std::int32_t type = 0, std::string param1 = {});
  void reqActLotteryReq(std::int32_t actId, std::int32_t num = 1, std::int32_t type = 0);
  void reqActTopRankReq(std::int32_t actId, std::int32_t index = 0) {
    request(ActTopRankReq{actId, index});
  }
  void reqActDrawDetailReq(std::int32_t actId) { request(ActDrawDetailReq{actId}); }
  void reqActRewardPlayerInfo(std::int32_t actId) { request(ActRewardPlayerInfoReq{actId}); }

  // Where vouchers pay for draws, each pool has its own.
  FreeUses& freeDraws(std::int32_t actId, int pool = 0);
  int getTableUpdates() const { return _tableUpdates; }  // since the start of the client
  const ActLotteryRsp& getLastDraw() const { return _session->lastDraw; }
  std::vector<ActDrawRecord> getActDrawNotice(std::int32_t actId) const;
  // Presents the officer that a draw has won, once its result has been seen.
  void checkNewOfficer();
  // The result of a draw has been seen: what waited for that goes on.
  static void toFlyResourceEffect();

  // For answers of single activities that change the record or the detail.
  ActIconInfo* changeIcon(std::int32_t actId);
  ActInfoRsp* changeDetail(std::int32_t actId);

  // Only the activity window that was opened last shows draw results.
  void addHost(const void* host);
  void removeHost(const void* host);
  bool isTopHost(const void* host) const {
    return !_session->hosts.empty() && _session->hosts.back() == host;
  }

 private:
  struct Session {
    std::map<std::int32_t, ActIconInfo> icons;
    std::set<std::int32_t> listed, playOver;
    std::map<std::int32_t, ActInfoRsp> details;
    std::map<std::int32_t, ActTopRankRsp> rankings;
    std::map<std::int32_t, std::map<int, FreeUses>> freeDraws;
    std::map<std::int32_t, std::vector<ActDrawRecord>> drawRecords;
    std::map<std::int32_t, int> clicks;  // 1: opened
    ActLotteryRsp lastDraw;
    std::int32_t newOfficer = 0;  // whose presentation waits
    std::vector<const void*> hosts;
  };

  void registerAll() override;
  void followPlay();
  void onList(const ActStateListRsp& list);
  void onState(const ActIconInfo& info);
  void store(const ActIconInfo& info);
  void end(std::int32_t actId);
  void onDetail(const ActInfoRsp& detail);
  void onClaim(const ActRewardDrawRsp& claim);
  void onDraw(const ActLotteryRsp& draw);
  void keepNewOfficer(const ActLotteryRsp& draw);
  void saveHuodongClickMap();

  PerLogin<Session> _session{this};
  int _tableUpdates = 0;
};

}  // namespace kite
