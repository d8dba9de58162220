/*
 * Connects the local war to the shared model. No stage number is kept for this war: whether it
 * runs comes from ActivityManager, and the phase from the sign-up state together with the schedule
 * table. The handlers fill the first troop slot and pass the rest to the base class's take
 * methods. Sign-up can be withdrawn here, which also empties the troops.
 */
#include "kite/manager/corps/war/team_battle_manager.h"

#include "kite/config/table.h"
#include "kite/core/clock.h"
#include "kite/game/answers.h"
#include "kite/kit/text/time_text.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/corps/local_war.h"
#include "kite/rule/war/schedule.h"

namespace kite {

const ManagerRow<TeamBattleManager> teamBattleManagerRow;

void TeamBattleManager::registerArea() {
  on<CorpsWarSignUpInfoRsp>([this](auto& info) {
    _war->troops[0] = warTroopIn(info);
    takeSignUp(info.state, info.signUpCorpsList);
  });
  on<CropsWarSignUpRsp>([this] { takeSignedUp(JustSignedUp); });
  // No new list is requested after a withdrawal, so the own corps is taken out of the held one by
  // hand.
  on<CorpsWarSignUpCancelRsp>([this] {
    _war->signUpState = NotSignedUp;
    _war->troops = {};
    std::erase_if(_war->corps, [](auto& row) { return row.corpsId == role().junTuanId; });
    announce(News::Withdrawn);
  });
  // This push brings a sign-up state and not a stage. _war->stage therefore stays WarOff, which is
  // why the questions about running, sign-up and battle are overridden.
  on<CorpsWarStateNotify>([this](auto& push) {
    _war->signUpState = push.state;
    announce(News::Stage);
  });
  // The push can be about any activity. For the team war, whatever its new state, the last run's
  // sign-up, corps and troops are dropped, so they can't be taken for those of the next run.
  on<ActStateNotify>([this](auto& push) {
    if (push.info.id != GameDef::ACTIVITY_TEAMWAR_ID) return;
    _war->signUpState = NotSignedUp;
    _war->corps.clear();
    _war->troops = {};
    announce(News::Stage);
  });
  on<CorpsMemberSignUpInfoRsp>([this](auto& info) { takeMembers(info.memberList); });
  on<CorpsWarSettingRsp>([this](auto& saved) { takeSavedTroop(1, warTroopIn(saved)); });
  on<CorpsWarSettingInfoRsp>([this](auto& info) {
    _war->troops[0] = warTroopIn(info);
    announce(News::Troops);
  });
  on<CorpsWarTechInfoRsp>([this](auto& info) { takeTechs(info.techIdList); });
  on<CorpsWarTechLearningRsp>([this](auto& learned) { takeLearned(learned.id); });
  on<corpsReportRsp>([this](auto& found) {
    // The list of all reports is taken as complete, whatever page the answer names; the other two
    // lists grow page by page.
    takeReports(found.reportType, found.reportType == ReportsOfAll ? 0 : found.page,
                found.reportList);
  });
  on<CorpsWarBattleResultNotify>([this](auto& push) { takeResult(push.battlePairList); });
  on<CorpsRankNotify>([this](auto& ranks) { takeCorpsRanks(0, ranks.rankList); });
  on<CorpsWarMemberRankRsp>([this](auto& ranks) { takeMemberRanks(ranks.page, ranks.rankList); });
}

bool TeamBattleManager::isRunning() const {
  return the<ActivityManager>().isRunning(GameDef::ACTIVITY_TEAMWAR_ID);
}

// A state not yet told compares unequal, so sign-up counts as open until the server says
// otherwise.
bool TeamBattleManager::isSignUpOver() const { return getSignUpState() == SignUpOver; }

// Until the next battle begins, or the next sign-up ends.
static double secondsLeft(auto times) {
  constexpr std::int32_t scheduleRow = 2;
  // If the table lacks the row the result is 0 for both times, and hasBattleBegun, comparing 0
  // with 0, stays false.
  const auto* hours = config<HuoDongShiJianCfg>().find(scheduleRow);
  const auto now = getServerTime();
  return hours ? double(secondsUntil(*hours, times, getDayOfWeek(now),
                                     std::int64_t(now) - getZeroTime(now)))
               : 0;
}

// Sign-up stays over until midnight.
bool TeamBattleManager::hasBattleBegun() const {
  // Once a time has passed, its next occurrence is counted. Say sign-up ends at 20:00 and the
  // battle begins at 20:30 every day. At 20:10 the battle is 20 minutes off and the next sign-up
  // end 23 h 50 min, so it hasn't begun. At 20:40 they are 23 h 50 min and 23 h 20 min off, so it
  // has.
  return isSignUpOver() &&
         secondsLeft(&HuoDongShiJianCfg::kaishi) > secondsLeft(&HuoDongShiJianCfg::bmjieshu);
}

// Counts to the end of sign-up first, then to the start of the battle, and has nothing to count
// once that has begun.
std::optional<CorpsWarModel::Deadline> TeamBattleManager::nextDeadline() const {
  if (!isRunning() || hasBattleBegun()) return {};
  return Deadline{isSignUpOver(), secondsLeft(isSignUpOver() ? &HuoDongShiJianCfg::kaishi
                                                             : &HuoDongShiJianCfg::bmjieshu)};
}

void TeamBattleManager::reqSignUpCancel() {
  requestOnce<CorpsWarSignUpCancelRsp>(CorpsWarSignUpCancelReq{});
}

void TeamBattleManager::reqSignUpInfo() { request(CorpsWarSignUpInfoReq{}); }

void TeamBattleManager::reqSignUp() { requestOnce<CropsWarSignUpRsp>(CorpsWarSignUpReq{}); }

void TeamBattleManager::reqMemberSignUpInfo() { request(CorpsMemberSignUpInfoReq{}); }

void TeamBattleManager::reqTroops() { request(CorpsWarSettingInfoReq{}); }

void TeamBattleManager::reqSetting(const CorpsWarTroop& troop) {
  requestOnce<CorpsWarSettingRsp>(withWarTroop<CorpsWarSettingReq>(troop));
}

void TeamBattleManager::reqTechInfo() { request(CorpsWarTechInfoReq{}); }

void TeamBattleManager::reqTechLearning(std::int32_t key) {
  requestOnce<CorpsWarTechLearningRsp>(CorpsWarTechLearningReq{key}, key / warTechStep);
}

void TeamBattleManager::reqReports(CorpsWarReportType type) {
  request(corpsReportReq{type, getReportInfo(type).nextPage()});
}

void TeamBattleManager::reqCorpsRank() {
  // The ranks come back as a CorpsRankNotify, so that opcode is announced as expected before the
  // request goes out.
  the<Answers>().expect({opcodeOf<CorpsRankNotify>()});
  request(CorpsWarRankReq{});
}

void TeamBattleManager::reqMemberRank() {
  request(CorpsWarMemberRankReq{getScoreRankInfo().nextPage()});
}

void TeamBattleManager::reqEnter() { request(CorpsWarEnterReq{}); }

void TeamBattleManager::reqLeave() { request(CorpsWarLeaveReq{}); }

}  // namespace kite
