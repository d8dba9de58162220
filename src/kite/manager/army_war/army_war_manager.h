/*
 * Windows of the army war read and send through this class. The req methods send a message, the
 * answer is stored in one of the two records at the end of the class, and the getters hand out
 * references or pointers into them. An empty optional or a null pointer means that there is no
 * answer yet, which is not the same as an answered empty list. What a getter returned should not
 * be kept across a stage change, and for the data of a segment not across setSegment, since both
 * drop stored facts.
 */
#pragma once
#include <map>
#include <optional>

#include "kite/event/army_war/army_war.h"
#include "kite/game/base_manager.h"
#include "kite/message/war/event_state.h"
#include "kite/rule/army_war/army_war.h"

namespace kite {

// What the client knows of the army war, and its talk with the server about it.
class ArmyWarManager final : public BaseManager {
 public:
  struct ActInfo {
    std::int32_t stage = ArmyWarOff;
    const KfzStateNotify* notice = nullptr;  // none before the first one
  };
  ActInfo getActInfo() const;
  // False without a notice; otherwise just a subState of 1 counts as open.
  bool isLineUpOpen() const { return getActInfo().notice && getActInfo().notice->subState == 1; }

  // The squad record; none before the first answer.
  const std::optional<ArmyWarZuDuiInfoRsp>& getBaseInfo() const { return _session->squad; }
  // A held record is not enough: it stays after the player has left, with isIn at 0.
  bool isInSquad() const { return getBaseInfo() && getBaseInfo()->isIn == 1; }
  bool isLeader() const;
  // After its second defeat in the finals; known once the matches of its league are.
  bool isKnockedOut() const { return _facts->defeats >= 2; }
  // The id 0 has to be refused, because the record itself has id 0 once the squad is left and
  // would match it.
  bool isOwnSquad(std::int64_t id) const {
    return id != 0 && getBaseInfo() && getBaseInfo()->id == id;
  }
  // Unlike the optionals, an empty list here can mean no applicants as well as no answer yet.
  const std::vector<ArmyWarApplicant>& getApplyList() const { return _session->applicants; }
  const std::optional<ArmyWarApplyLimitRsp>& getSettingInfo() const { return _session->limits; }

  // Both give nothing until the server has answered.
  const std::optional<std::vector<std::string>>& getSrvList() const { return _facts->servers; }
  const ArmyWarRankInfoRsp* getRankInfo(std::int32_t type, std::int32_t segment) const;
  const std::optional<ArmyWarSegmentInfoRsp>& getOverviewInfo() const { return _facts->overview; }
  const std::optional<std::vector<ArmyWarReportRow>>& getTeamBattleReport() const {
    return _facts->battles;
  }
  // Empty again from the moment another report is asked for until its answer arrives.
  const std::optional<ArmyWarReportRsp>& getMemberReportList() const { return _session->report; }
  // Null for a day that the last list of matches did not contain.
  const std::vector<ArmyWarMatchPair>* getMatchInfo(std::int32_t day) const;
  const std::vector<ArmyWarFlowerRow>* getBetList(std::int32_t segment) const;
  const std::optional<ArmyWarBetInfoRsp>& getBetRecordingInfo() const { return _facts->bets; }
  // A status, not an amount: countRewards takes 1 as a reward that waits. It is 0 until the first
  // push.
  std::int32_t getBetReward() const { return _session->betStatus; }
  const std::optional<ArmyWarJieSuanInfoRsp>& getSettlement() const { return _facts->settlement; }
  // After collecting, the state is the one that the answer brought, so this turns false without
  // loading the settlement again.
  bool isSettlementWaiting() const { return getSettlement() && getSettlement()->state == 1; }
  // From 0 to 2. With a bet status of 1 and a settlement in state 1 it gives 2; with a bet status
  // of 2 and no settlement, 0.
  int countRewards() const { return int(getBetReward() == 1) + isSettlementWaiting(); }

  // The segment that the window of one segment shows. Another one forgets what the last one held.
  std::int32_t getSegment() const { return _session->segment; }
  // Sends nothing. After a switch the caller has to ask for the overview, battles or finals of the
  // new segment itself.
  void setSegment(std::int32_t segment);

  // Posts in the world chat have to wait for each other.
  double getCdTime() const { return _session->recruitAgain.left(); }
  void checkCdTime();

  void reqArmyWarServerListReq() { request(ArmyWarServerListReq{}); }
  void reqArmyWarZuDuiInfoReq() { request(ArmyWarZuDuiInfoReq{}); }
  void reqArmyWarJoinReq(std::int64_t id) { requestOnce<ArmyWarJoinRsp>(ArmyWarJoinReq{id}, id); }
  void reqArmyWarBackTeamReq() { requestOnce<ArmyWarBackTeamRsp>(ArmyWarBackTeamReq{}); }
  void reqArmyWarTeamInfoReq(std::int64_t id) { request(ArmyWarTeamInfoReq{id}); }
  void reqArmyWarKickOutReq(std::int64_t id);
  void reqArmyWarExitReq() { requestOnce<ArmyWarExitRsp>(ArmyWarExitReq{}); }
  void reqArmyWarTeamRenameReq(std::int64_t id, const std::string& name) {
    requestOnce<ArmyWarTeamRenameRsp>(ArmyWarTeamRenameReq{id, name});
  }
  void reqArmyWarApplyListReq() { request(ArmyWarApplyListReq{}); }
  // An answer whose roleId is 0 is handled as a decision on the whole list; if that accepted them,
  // the list is asked for again.
  void reqArmyWarProcessApplyReq(std::int64_t roleId, std::int32_t isPass) {
    requestOnce<ArmyWarProcessApplyRsp>(ArmyWarProcessApplyReq{roleId, isPass}, roleId);
  }
  void reqArmyWarApplyLimitReq() { request(ArmyWarApplyLimitReq{}); }
  void reqArmyWarSettingLimitReq(const ArmyWarSettingLimitReq& limits) {
    requestOnce<ArmyWarSettingLimitRsp>(limits);
  }
  void reqArmyWarInviteTeamReq(std::int64_t roleId, const std::string& comment) {
    requestOnce<ArmyWarInviteTeamRsp>(ArmyWarInviteTeamReq{0, roleId, comment}, roleId);
  }
  void reqArmyWarDuiLieReq(std::int64_t id) { request(ArmyWarDuiLieReq{id}); }
  void reqArmyWarFormationInfoReq(std::int64_t slot, std::int64_t id) {
    request(ArmyWarFormationInfoReq{slot, id});
  }
  void reqArmyWarSaveFormationReq(std::vector<std::int64_t> slots) {
    requestOnce<ArmyWarSaveFormationRsp>(ArmyWarSaveFormationReq{std::move(slots)});
  }
  // The answer is filed under the type and index that it carries, and getRankInfo finds it there
  // as type and segment. Pairs asked for and answered before are asked for again after a stage
  // change.
  void reqArmyWarRankInfoReq(std::int32_t type, std::int32_t segment) {
    request(ArmyWarRankInfoReq{type, segment});
  }
  void reqArmyWarSegmentInfoReq(std::int32_t segment) { request(ArmyWarSegmentInfoReq{segment}); }
  // These numbers go into the request, 0 for shown and 1 for left, so the order of the names
  // matters.
  enum Watching : std::int32_t { BattlesShown, BattlesLeft };
  void reqArmyWarModOpenReq(Watching type, std::int32_t segment) {
    request(ArmyWarModOpenReq{type, segment});
  }
  void reqArmyWarBattleListReq(std::int32_t segment) { request(ArmyWarBattleListReq{segment}); }
  void reqArmyWarReportReq(std::int32_t segment, std::int64_t battle, std::int32_t type) {
    // Dropped before asking, or the window would show the previous battle's report until the
    // answer comes. Pushed rows for a report are ignored in the meantime, as there is none to put
    // them in.
    _session->report.reset();
    request(ArmyWarReportReq{segment, battle, type});
  }
  void reqArmyWarMatchListReq(std::int32_t segment) { request(ArmyWarMatchListReq{segment}); }
  void reqArmyWarFinalsBatInfoReq(std::int32_t segment, std::int64_t battle) {
    request(ArmyWarFinalsBatInfoReq{segment, battle});
  }
  void reqArmyWarFlowerListReq(std::int32_t segment) { request(ArmyWarFlowerListReq{segment}); }
  void reqArmyWarFlowerInfoReq(std::int32_t segment, std::int64_t battle) {
    request(ArmyWarFlowerInfoReq{segment, battle});
  }
  void reqArmyWarBetReq(const ArmyWarBetReq& bet) { requestOnce<ArmyWarBetRsp>(bet, bet.costType); }
  void reqArmyWarBetInfoReq() { request(ArmyWarBetInfoReq{}); }
  void reqArmyWarBetRewardReq() { requestOnce<ArmyWarBetRewardRsp>(ArmyWarBetRewardReq{}); }
  void reqArmyWarJieSuanInfoReq() { request(ArmyWarJieSuanInfoReq{}); }
  void reqArmyWarJieSuanCollectReq() {
    requestOnce<ArmyWarJieSuanCollectRsp>(ArmyWarJieSuanCollectReq{});
  }

 private:
  // Outlives a change of stage, except that the early stages clear the squad, the applicants and
  // the limits one by one.
  struct Session {
    std::optional<ArmyWarZuDuiInfoRsp> squad;
    // Names of members who are being removed: the new list may come before the confirmation.
    std::map<std::int64_t, std::string> removed;
    std::vector<ArmyWarApplicant> applicants;
    std::optional<ArmyWarApplyLimitRsp> limits;
    std::optional<ArmyWarReportRsp> report;
    // Set by a push and not by an answer, which is why a stage change must not wipe it: nothing
    // here would ask for it again.
    std::int32_t betStatus = 0;
    // Starts at the lowest value that setSegment lets through.
    std::int32_t segment = 1;
    Countdown recruitAgain;
  };
  // Out of date when another stage begins.
  struct StageFacts {
    std::optional<std::vector<std::string>> servers;
    // Held for several segments side by side, since the segment is part of the key.
    std::map<std::pair<std::int32_t, std::int32_t>, ArmyWarRankInfoRsp> ranks;  // type, segment
    std::optional<ArmyWarSegmentInfoRsp> overview;
    std::optional<std::vector<ArmyWarReportRow>> battles;
    // Of one segment only; setSegment clears them because the day alone does not tell segments
    // apart.
    std::map<std::int32_t, std::vector<ArmyWarMatchPair>> finals;  // by day
    int defeats = 0;                                               // of the own squad in them
    std::optional<ArmyWarFlowerListRsp> matches;                   // that take bets
    std::optional<ArmyWarBetInfoRsp> bets;
    std::optional<ArmyWarJieSuanInfoRsp> settlement;
  };
  void registerAll() override;
  void registerSquad();
  void registerBattles();
  void registerRewards();

  // Two records, because a new stage replaces the second as a whole while the first keeps most of
  // what it has.
  PerLogin<Session> _session{this};
  PerLogin<StageFacts> _facts{this};
};

}  // namespace kite
