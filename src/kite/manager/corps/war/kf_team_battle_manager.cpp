/*
 * Connects the cross-server war to the shared model: server messages go to the base class's take
 * methods, and the req methods send this war's own messages. A member has one troop here, kept in
 * the first slot. The stage comes by push, so the base class's answers about sign-up and battle
 * apply unchanged. Reports and corps ranks come as whole lists, while member ranks come page by
 * page.
 */
#include "kite/manager/corps/war/kf_team_battle_manager.h"

#include "kite/manager/war/event_state.h"
#include "kite/message/corps/cross_war.h"

namespace kite {

const ManagerRow<KfTeamBattleManager> kfTeamBattleManagerRow;

void KfTeamBattleManager::registerArea() {
  on<KfCorpsWarStateNotify>([this](auto& push) { takeStage(push.state, push.endTime); });
  // The troop arrives with the sign-up answer and is stored first, so whoever reacts to the SignUp
  // news already finds it in place.
  on<KfCorpsWarSignUpInfoRsp>([this](auto& info) {
    _war->troops[0] = warTroopIn(info);
    takeSignUp(info.state, info.signUpCorpsList);
    announce(News::Troops);
  });
  on<KfCorpsWarSignUpRsp>([this] { takeSignedUp(1); });
  on<KfCorpsMemberSignUpInfoRsp>([this](auto& info) { takeMembers(info.memberList); });
  // With a single troop the answer needs no index, and slot 1 is filled.
  on<KfCorpsWarSettingRsp>([this](auto& saved) { takeSavedTroop(1, warTroopIn(saved)); });
  on<KfCorpsWarTechInfoRsp>([this](auto& info) { takeTechs(info.techIdList); });
  on<KfCorpsWarTechLearningRsp>([this](auto& learned) { takeLearned(learned.id); });
  // Page 0 is passed although reqReports asks for page 1: the answer is taken as the complete list
  // and replaces what was held.
  on<KfCorpsReportRsp>([this](auto& found) { takeReports(found.reportType, 0, found.reportList); });
  on<KfCorpsWarBattleResultNotify>([this](auto& push) { takeResult(push.battlePairList); });
  on<KfCorpsWarRankRsp>([this](auto& ranks) { takeCorpsRanks(0, ranks.rankList); });
  on<KfCorpsWarMemberRankRsp>([this](auto& ranks) { takeMemberRanks(ranks.page, ranks.rankList); });
  on<KfCorpsWarLastInfoRsp>([this](auto& last) { takePrize(last.prize, last.state == 1); });
  on<KfCorpsWarGetRewardRsp>([this] { takeClaim(); });
}

bool KfTeamBattleManager::checkKfTeamBattleOpenDay() const {
  return crossServerWars.checkVisit(isRunning(), "kf_battle_37");
}

void KfTeamBattleManager::reqSignUpInfo() { request(KfCorpsWarSignUpInfoReq{}); }

void KfTeamBattleManager::reqSignUp() { requestOnce<KfCorpsWarSignUpRsp>(KfCorpsWarSignUpReq{}); }

void KfTeamBattleManager::reqMemberSignUpInfo() { request(KfCorpsMemberSignUpInfoReq{}); }

// The troop is part of the sign-up answer, so this also refreshes the sign-up state and the corps
// list.
void KfTeamBattleManager::reqTroops() { reqSignUpInfo(); }

void KfTeamBattleManager::reqSetting(const CorpsWarTroop& troop) {
  requestOnce<KfCorpsWarSettingRsp>(withWarTroop<KfCorpsWarSettingReq>(troop));
}

void KfTeamBattleManager::reqTechInfo() { request(KfCorpsWarTechInfoReq{}); }

void KfTeamBattleManager::reqTechLearning(std::int32_t key) {
  requestOnce<KfCorpsWarTechLearningRsp>(KfCorpsWarTechLearningReq{key}, key / warTechStep);
}

void KfTeamBattleManager::reqReports(CorpsWarReportType type) {
  request(KfCorpsReportReq{type, 1});
}

void KfTeamBattleManager::reqCorpsRank() { request(KfCorpsWarRankReq{}); }

// Asks for the page after those already held, so repeated calls walk down the ranking until
// cleanRankListInfo starts it over.
void KfTeamBattleManager::reqMemberRank() {
  request(KfCorpsWarMemberRankReq{getScoreRankInfo().nextPage()});
}

void KfTeamBattleManager::reqLastInfo() { request(KfCorpsWarLastInfoReq{}); }

void KfTeamBattleManager::reqGetReward() {
  requestOnce<KfCorpsWarGetRewardRsp>(KfCorpsWarGetRewardReq{});
}

void KfTeamBattleManager::reqEnter() { request(KfCorpsWarEnterReq{}); }

void KfTeamBattleManager::reqLeave() { request(KfCorpsWarLeaveReq{}); }

}  // namespace kite
