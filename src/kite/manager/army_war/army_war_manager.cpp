/*
 * Answers and pushes from the server are written into two records here, and the getters read from
 * those. The session record holds the squad side, the chosen segment and the last report; the
 * stage facts hold what goes out of date when the war moves on. A change of the event's state
 * empties the facts, then asks again for the rankings and bets that had been held. Handlers for
 * pushes and confirmations mostly amend a record that is already there, so the full answer has to
 * come first.
 */
#include "kite/manager/army_war/army_war_manager.h"

#include <algorithm>

#include "kite/core/find.h"
#include "kite/event/event_name.h"
#include "kite/event/war/event_state.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/screen/visits.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/war/event_state.h"

namespace kite {

const ManagerRow<ArmyWarManager> armyWarManagerRow;

void ArmyWarManager::registerAll() {
  registerSquad();
  registerBattles();
  registerRewards();
  on<EventName::EVENT_STATE_CHANGED>([this](auto& event) {
    if (event.id != KfzEvent::ArmyWar) return;
    // The old facts are moved out because their keys tell what to ask for again. The assignment
    // after it is needed: an optional that was moved from still counts as filled.
    const auto former = std::move(*_facts);
    *_facts = {};
    for (const auto& [key, old] : former.ranks) reqArmyWarRankInfoReq(key.first, key.second);
    if (former.bets) reqArmyWarBetInfoReq();
    if (event.state == ArmyWarOver) reqArmyWarJieSuanInfoReq();
    // In the stages up to ArmyWarArena the squad, its applicants and its limits are forgotten too;
    // in later stages they stay as they are.
    if (event.state > ArmyWarArena) return;
    _session->squad.reset();
    _session->applicants.clear();
    _session->limits.reset();
  });
}

void ArmyWarManager::registerSquad() {
  on<ArmyWarZuDuiInfoRsp>(keep(_session->squad));
  // An answer with id 0 marks all listed squads, any other id just its own row. The tip depends on
  // the squad record held at this moment, since this answer does not change isIn.
  on<ArmyWarJoinRsp>([this](auto& answer) {
    if (_session->squad) {
      for (auto& row : _session->squad->list)
        if (answer.id == 0 || row.id == answer.id) row.value1 = 1;
    }
    showTip(isInSquad() ? "armyWar_joined" : "team_1110");
  });
  on<ArmyWarBackTeamRsp>(tip("armyWar_84"));
  // Taking the name out of the map makes a repeated answer silent. The tip does not depend on the
  // member list, which may already lack the member or be gone.
  on<ArmyWarKickOutRsp>([this](auto& answer) {
    if (const auto removed = _session->removed.extract(answer.id))
      showTip("squad_member_removed", removed.mapped());
    if (!_session->squad) return;
    std::erase_if(_session->squad->memberList,
                  [&](auto& member) { return member.id == answer.id; });
  });
  on<ArmyWarExitRsp>([this] {
    // The record stays, with id and isIn at 0, so that isInSquad and isOwnSquad turn false while
    // getBaseInfo still counts as answered.
    if (_session->squad) _session->squad->id = _session->squad->isIn = 0;
    showTip("squad_left");
  });
  on<ArmyWarTeamRenameRsp>([this](auto& answer) {
    // isOwnSquad is true only while a squad record is held, so the record can be used without
    // another test.
    if (isOwnSquad(answer.id)) _session->squad->teamName = answer.teamName;
  });
  on<ArmyWarApplyListRsp>(set(_session->applicants, &ArmyWarApplyListRsp::list));
  // A roleId of 0 speaks for all applicants at once. An answer for one applicant takes that one
  // off the list whatever the decision was.
  on<ArmyWarProcessApplyRsp>([this](auto& answer) {
    if (answer.roleId == 0 && answer.isPass == AcceptSquadApplicant) {
      reqArmyWarApplyListReq();  // applicants for whom there was no room still wait
      return showTip("corps_all_accepted");
    }
    if (answer.roleId == 0) {
      _session->applicants.clear();
      return showTip("corps_all_declined");
    }
    std::erase_if(_session->applicants, [&](auto& one) { return one.roleId == answer.roleId; });
    if (answer.isPass == AcceptSquadApplicant) showTip("team_1094");
    if (answer.isPass == RefuseAllOfSquad) showTip("team_1095");
  });
  on<ArmyWarApplyLimitRsp>(keep(_session->limits));
  on<ArmyWarSettingLimitRsp>([this](auto& answer) {
    // Without limits held there is nothing to amend, and an answer about another squad must not
    // overwrite the own one's.
    if (!_session->limits || !isOwnSquad(answer.id)) return;
    _session->limits = {answer.joinType, answer.lvLimit, answer.powerLimit};
    showTip("common_10062");
  });
  on<ArmyWarInviteTeamRsp>(tip("world_invite_success"));
  on<ArmyWarTeamInfoRsp>(ifStillWanted([](auto& card) { open(ArmyWarTeamInfoMod{card}); }));
}

void ArmyWarManager::registerBattles() {
  on<ArmyWarServerListRsp>(set(_facts->servers, &ArmyWarServerListRsp::list));
  on<ArmyWarRankInfoRsp>([this](auto& ranks) { _facts->ranks[{ranks.type, ranks.index}] = ranks; });
  on<ArmyWarSegmentInfoRsp>(keep(_facts->overview));
  on<ArmyWarBattleListRsp>(set(_facts->battles, &ArmyWarBattleListRsp::infoList));
  on<ArmyWarReportRsp>(keep(_session->report));
  // Type 0 replaces the battle list, any other type the rows of the open report. A push that comes
  // before the full answer is dropped, so a list that is held began with an answer.
  on<ArmyWarReportNotify>([this](auto& push) {
    if (push.type == 0 && _facts->battles) _facts->battles = push.infoList;
    if (push.type != 0 && _session->report) _session->report->infoList = push.infoList;
  });
  // The finals are rebuilt as a whole from each answer. The defeats are stored only if the own
  // squad plays in the list, so that looking at another league does not reset them to 0.
  on<ArmyWarMatchListRsp>([this](auto& finals) {
    _facts->finals.clear();
    int defeats = 0;
    bool isOwnLeague = false;
    for (const auto& day : finals.list) {
      _facts->finals[day.roudId] = day.matchingPairs;
      for (const auto& pair : day.matchingPairs) {
        const bool isFirst = isOwnSquad(pair.corps1Id), isSecond = isOwnSquad(pair.corps2Id);
        isOwnLeague = isOwnLeague || isFirst || isSecond;
        // State 2 is a defeat of the first squad, state 1 of the second. Own squad first with
        // state 2, then second with state 1: two defeats, and isKnockedOut turns true.
        defeats += (isFirst && pair.state == 2) || (isSecond && pair.state == 1);
      }
    }
    if (isOwnLeague) _facts->defeats = defeats;
  });
}

void ArmyWarManager::registerRewards() {
  on<ArmyWarFlowerListRsp>(keep(_facts->matches));
  on<ArmyWarBetInfoRsp>(keep(_facts->bets));
  // Each session of the finals ends with its battles, and so decides bets.
  on<KfzStateNotify>([this](auto& notice) {
    if (notice.id == KfzEvent::ArmyWar && _facts->bets) reqArmyWarBetInfoReq();
  });
  // Marks the bets as paid on the spot, without loading them again. Of a bet with rank 1, value1
  // 300 and value3 1, and another with rank 1, value1 500 and value3 2, only the first counts: the
  // tip says 300.
  on<ArmyWarBetRewardRsp>([this](auto& answer) {
    if (!_facts->bets) return;
    std::int64_t points = 0;
    for (auto& bet : _facts->bets->betList)
      if (bet.rank == 1 && std::exchange(bet.value3, 2) != 2) points += bet.value1;
    _facts->bets->state = answer.state;
    showTip("armyWar_points_won", points);
  });
  on<ArmyWarBetStatusNotify>([this](auto& push) {
    _session->betStatus = push.status;
    for (const char* window : {"ArmyWarCoreMod", "ArmyWarFlowerMod"})
      dispatchEvent(EventName::TAB_MODULE_SET_UNREAD{window, 1, push.status});
  });
  on<ArmyWarJieSuanInfoRsp>(keep(_facts->settlement));
  on<ArmyWarJieSuanCollectRsp>([this](auto& answer) {
    if (_facts->settlement) _facts->settlement->state = answer.state;
    showReceived();
  });
}

ArmyWarManager::ActInfo ArmyWarManager::getActInfo() const {
  // Until a notice is there the stage is ArmyWarOff, so callers can compare stages without testing
  // the pointer.
  const auto* notice = the<EventState>().find(KfzEvent::ArmyWar);
  return {notice ? notice->state : ArmyWarOff, notice};
}

void ArmyWarManager::reqArmyWarKickOutReq(std::int64_t id) {
  // An id that is not in the member list leaves no name behind, and its confirmation then shows no
  // tip.
  if (_session->squad)
    for (const auto& member : _session->squad->memberList)
      if (member.id == id) _session->removed[id] = member.name;
  requestOnce<ArmyWarKickOutRsp>(ArmyWarKickOutReq{id}, id);
}

bool ArmyWarManager::isLeader() const {
  // The leader is told by name, not by id. Testing isInSquad first makes sure that the record
  // exists.
  return isInSquad() && getBaseInfo()->leaderName == role().jueSeMing;
}

const ArmyWarRankInfoRsp* ArmyWarManager::getRankInfo(std::int32_t type,
                                                      std::int32_t segment) const {
  return findIn(_facts->ranks, {type, segment});
}

const std::vector<ArmyWarMatchPair>* ArmyWarManager::getMatchInfo(std::int32_t day) const {
  return findIn(_facts->finals, day);
}

const std::vector<ArmyWarFlowerRow>* ArmyWarManager::getBetList(std::int32_t segment) const {
  // Matches are held for one segment at a time. Asking for another one gives null, not an empty
  // list.
  const auto& matches = _facts->matches;
  return matches && matches->index == segment ? &matches->infoList : nullptr;
}

void ArmyWarManager::setSegment(std::int32_t segment) {
  // The stored segment is kept within 1 and armyWarSegments. The overview, battles and finals are
  // stored without a segment as their key and must go; the rankings carry it in theirs and the
  // matches in their index. The defeats stay because they belong to the own squad, not to the
  // segment shown.
  if (std::exchange(_session->segment, std::clamp(segment, 1, armyWarSegments)) == segment) return;
  _facts->overview.reset();
  _facts->battles.reset();
  _facts->finals.clear();
}

void ArmyWarManager::checkCdTime() {
  // Starts the wait only if none is running, so that repeated calls do not lengthen it.
  if (getCdTime() <= 0) _session->recruitAgain = Countdown{armyWarSettings().worldZhaomuCd};
}

}  // namespace kite
