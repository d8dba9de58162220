/*
 * Feeds the shared war model from the contest's messages and sends the contest's requests.
 * registerArea ties incoming messages to the base class's take methods, which store the data and
 * announce the change. The req methods only send, so their results show up later through those
 * handlers. Troops are numbered from 1 to warTroopsOf(kind), and the landforms are looked up by
 * the same number.
 */
#include "kite/manager/corps/war/army_group_vie_war_manager.h"

#include "kite/config/table.h"
#include "kite/manager/troop/troops_side_by_side.h"
#include "kite/message/corps/contest.h"

namespace kite {

const ManagerRow<ArmyGroupVieWarManager> armyGroupVieWarManagerRow;

void ArmyGroupVieWarManager::registerArea() {
  // Entering and leaving follow the pushed state here, because this class leaves reqEnter and
  // reqLeave to the base, where they do nothing.
  on<KfCorpsWarPlusStateNotify>([this](auto& push) {
    push.state == WarFighting ? request(kfCorpsWarplusEnterReq{})
                              : request(kfCorpsWarplusLeaveReq{});
    takeStage(push.state, push.endTime);
  });
  on<KfCorpsWarPlusSignUpInfoRsp>([this](auto& info) {
    *_field = {info.srvList, info.landform};
    takeSignUp(info.state, info.signUpCorpsList);
  });
  // The stored state is 2, where the cross-server war stores 1; isTroopMissing only asks that it
  // isn't 0.
  on<KfCorpsWarPlusSignUpRsp>(ifOk(&KfCorpsWarPlusSignUpRsp::state, [this] { takeSignedUp(2); }));
  on<KfCorpsPlusMemberSignUpInfoRsp>([this](auto& info) { takeMembers(info.memberList); });
  on<KfCorpsWarPlusSignUpTroopRsp>([this](auto& m) {
    _war->troops = {
        {{m.unitList1, m.generalList1, m.shipIndex1, m.ammoInfo1, m.ammoNjd1, m.tactics1},
         {m.unitList2, m.generalList2, m.shipIndex2, m.ammoInfo2, m.ammoNjd2, m.tactics2},
         {m.unitList3, m.generalList3, m.shipIndex3, m.ammoInfo3, m.ammoNjd3, m.tactics3}}};
    announce(News::Troops);
  });
  on<KfCorpsWarPlusSettingRsp>(
      [this](auto& saved) { takeSavedTroop(saved.idx, warTroopIn(saved)); });
  on<CorpsWarPlusTechInfoRsp>([this](auto& info) { takeTechs(info.techIdList); });
  // Nothing is read from the answer, so the whole list is fetched again. TechLearned goes out
  // before that list is here; takeTechs announces Tech when it comes.
  on<CorpsWarPlusTechLearningRsp>([this] {
    reqTechInfo();
    announce(News::TechLearned);
  });
  on<CrsCorpsWarPlusBtlInfoNotify>([this] {
    for (const auto type : {ReportsOfCorps, ReportsOfMine, ReportsOfAll}) reqReports(type);
  });
  on<KfCorpsPlusReportRsp>(
      [this](auto& found) { takeReports(found.reportType, 0, found.reportList); });
  on<KfCorpsWarPlusBattleResultNotify>([this](auto& push) { takeResult(push.battlePairList); });
  // The push counts as page 1, so it replaces the ranks held so far, and later pages are added to
  // it.
  on<KfCorpsPlusRankNotify>([this](auto& ranks) { takeCorpsRanks(1, ranks.rankList); });
  on<KfCorpsWarPlusRankRsp>([this](auto& ranks) { takeCorpsRanks(ranks.page, ranks.rankList); });
  on<KfCorpsWarPlusLastInfoRsp>([this](auto& last) { takePrize(last.prize, last.state == 1); });
  on<KfCorpsWarPlusGetRewardRsp>([this] { takeClaim(); });
}

const ContestLandformCfg* ArmyGroupVieWarManager::getDiXing(int index) const {
  // Index 1 reads landforms[0]. Before the sign-up answer has come the list is empty, so any index
  // gives nullptr.
  if (index < 1 || index > std::ssize(_field->landforms)) return nullptr;
  return config<ContestLandformCfg>().find(_field->landforms[std::size_t(index - 1)]);
}

Committed ArmyGroupVieWarManager::getCommitted(int index) const {
  return committedBeside(_war->troops, index);
}

int ArmyGroupVieWarManager::judgeStrateyUse(std::int32_t tacticId) const {
  for (int index = 1; index <= warTroopsOf(kind); ++index)
    if (getTroopsInfo(index).tactId == tacticId) return index;
  return 0;
}

int ArmyGroupVieWarManager::isTroopsSave() const {
  for (int index = 1; index <= warTroopsOf(kind); ++index)
    if (getTroopsInfo(index).unitList.empty()) return index;
  return 0;
}

// The sign-up answer is not read for troops in this war, so they are asked for separately.
void ArmyGroupVieWarManager::reqSignUpInfo() {
  request(KfCorpsWarPlusSignUpInfoReq{});
  reqTroops();
}

void ArmyGroupVieWarManager::reqSignUp() {
  requestOnce<KfCorpsWarPlusSignUpRsp>(KfCorpsWarPlusSignUpReq{});
}

void ArmyGroupVieWarManager::reqMemberSignUpInfo() { request(KfCorpsPlusMemberSignUpInfoReq{}); }

void ArmyGroupVieWarManager::reqTroops() { request(KfCorpsWarPlusSignUpTroopReq{}); }

// The index travels with the request, and the answer's own idx picks the slot to fill. So the
// player may turn to another troop while the save is under way.
void ArmyGroupVieWarManager::reqSetting(const CorpsWarTroop& troop) {
  requestOnce<KfCorpsWarPlusSettingRsp>(
      withWarTroop(troop, KfCorpsWarPlusSettingReq{getCurIndex()}), getCurIndex());
}

void ArmyGroupVieWarManager::reqTechInfo() { request(CorpsWarPlusTechInfoReq{}); }

void ArmyGroupVieWarManager::reqTechLearning(std::int32_t key) {
  requestOnce<CorpsWarPlusTechLearningRsp>(CorpsWarPlusTechLearningReq{key}, key / warTechStep);
}

void ArmyGroupVieWarManager::reqReports(CorpsWarReportType type) {
  request(KfCorpsPlusReportReq{type});
}

void ArmyGroupVieWarManager::reqCorpsRank() {
  request(KfCorpsWarPlusRankReq{getCorpsRankInfo().nextPage()});
}

void ArmyGroupVieWarManager::reqLastInfo() { request(KfCorpsWarPlusLastInfoReq{}); }

void ArmyGroupVieWarManager::reqGetReward() {
  requestOnce<KfCorpsWarPlusGetRewardRsp>(KfCorpsWarPlusGetRewardReq{});
}

}  // namespace kite
