#pragma once
#include <optional>
#include <set>

#include "kite/event/world/map.h"
#include "kite/game/base_manager.h"
#include "kite/game/paged_list.h"
#include "kite/manager/war/event_state.h"
#include "kite/rule/war/warlord.h"

namespace kite {

// The warlord war as the client knows it: the player's own base, the rankings and the targets.
class KfWarlordManager final : public BaseManager {
 public:
  using Ranks = PagedList<RankData>;

  static const KfzStateNotify& getActState() { return the<EventState>().of(KfzEvent::Warlord); }
  static bool isWarlordOpen() { return kite::isWarlordOpen(getActState().state); }
  static bool isInWarlordAct(std::int32_t mapId) { return mapId == 1 && isWarlordOpen(); }
  // Whether the player has a base in the war. If not, it tells why, or offers to join.
  bool hasJoinWarlord() const;
  static bool canJoin();
  static bool checkWarlordOpenDay();

  // None before the first notice; without a base it is blank.
  const std::optional<WarlordSelfInfoNotify>& getSelfInfo() const { return _kept->own; }
  const WarlordInfoNotify& getWarlordInfo() const { return _kept->summary; }
  bool isInPunishment() const { return _session->isPunished; }

  void reqWarlordJoinMap(std::int32_t pos) {
    requestOnce<WarlordJoinMapRsp>(WarlordJoinMapReq{pos});
  }
  void reqWarlordSkilUse(WarlordSkill skill, std::int32_t pos = 0) {
    requestOnce<WarlordSelfInfoNotify>(WarlordSkillUseReq{skill, pos});
  }
  void reqWarlordMemState() { request(WarlordMemStateReq{}); }
  void reqWarlordIsTopTen(std::int64_t roleId) { request(WarlordIsTopTenReq{roleId}); }

  // Null until the first page has come.
  const Ranks* getRankInfoByType(WarlordRank type) const;
  const RankData* getSelfRankByType(WarlordRank type) const;
  void reqWarlordRank(WarlordRank type);  // the next page
  void clearAll() { _session->ranks.clear(); }

  std::int64_t getCurScore(const JunFaMuBiaoCfg& target) const {
    return target.type == target.Score ? _session->score : _session->robbed;
  }
  bool hasGetReward(std::int32_t index) const { return _session->claimed.contains(index); }
  int getTargetRewardNum() const { return _session->rewards; }
  void reqWarlordScoreTarget() { request(WarlordScoreTargetReq{}); }
  void reqGetWarlordReward(std::int32_t index) {
    requestOnce<WarlordScoreRewardRsp>(WarlordScoreRewardReq{index}, index);
  }

 private:
  struct Session {
    std::map<std::int32_t, Ranks> ranks;
    std::map<std::int32_t, RankData> ownRanks;
    std::set<std::int32_t> claimed;
    std::int64_t score = 0, robbed = 0;
    int rewards = 0;
    bool isPunished = false;
    std::set<std::int64_t> warned;  // seconds of the running countdown
  };
  struct Kept {
    std::int32_t season = 0;  // to which these belong
    std::optional<WarlordSelfInfoNotify> own;
    WarlordInfoNotify summary;
  };
  void registerAll() override;
  void registerRanks();
  void followState();
  void onSelfInfo(WarlordSelfInfoNotify& own);
  void warnOfKnockout();
  EventName::WARLORD_FACTS facts() const;
  void limitTroops(EventName::MAP_WAR_TROOPS& asked) const;

  PerLogin<Session> _session{this};
  PerRole<Kept> _kept{this};
};

}  // namespace kite
