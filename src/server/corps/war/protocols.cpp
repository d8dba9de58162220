// The messages of the three corps wars, and their stages.
#include <set>

#include "kite/message/activity/activity.h"
#include "kite/message/corps/contest.h"
#include "kite/message/corps/cross_war.h"
#include "kite/message/corps/local_war.h"
#include "server/corps/war/war.h"
#include "server/troop/formations.h"

namespace server {
namespace {

constexpr auto greeting = "corpsWarStages";

// Pages count from 1, and a lower number is read as 1. With 25 rows and a size of 10, page 3
// starts at 20 and holds the last five rows. Page 4 would start at 30, is held back to 25 and
// comes out empty, so a page past the end is no error.
template <class Row>
std::vector<Row> pageOf(const std::vector<Row>& rows, std::int32_t page, std::size_t size) {
  const auto from = std::min(rows.size(), std::size_t(std::max(page, 1) - 1) * size);
  return {rows.begin() + std::ptrdiff_t(from),
          rows.begin() + std::ptrdiff_t(std::min(rows.size(), from + size))};
}

// The page has a default for the contest, whose handler passes none and so shows the first page.
std::vector<CorpsWarBattlePair> reportPage(Player& p, CorpsWarKind war, std::int32_t type,
                                           std::int32_t page = 1) {
  return pageOf(warReports(p, war, type), page, warReportPageSize);
}

std::vector<CorpsWarMemberRank> memberPage(Player& p, CorpsWarKind war, std::int32_t page) {
  std::vector<CorpsWarMemberRank> rows;
  // pageOf returns copies, so the loop does not depend on the full ranking, which is gone by then.
  // Only the rows of this page are stripped of their corps id.
  for (const auto& one : pageOf(memberRanking(p.world, war), page, warRankPageSize))
    rows.push_back(one.row);
  return rows;
}

// Fills the response by position, so Rsp must begin with the claimed flag, followed by the prize.
template <class Rsp>
Rsp lastInfo(const Player& p, CorpsWarKind war) {
  const auto held = warPrizeOf(p, war);
  return {held.isClaimed, held.prize};
}

Topic membersWindow(const Player& p, CorpsWarKind war) {
  // Corps and war share one number: corps 12 and a war numbered 2 give 122. The windows of
  // different corps stay apart only while the numbers of the wars are below 10.
  return {TopicKind::CorpsWarMembers, p.role.junTuanId * 10 + war};
}

template <class Req, class Rsp>
void answerMembers(CorpsWarKind war) {
  answer<Req>([war](Player& p, auto&) {
    // From now on tellMembers reaches this player as well, under the corps that the player has at
    // this moment.
    watch(p, membersWindow(p, war));
    return Rsp{memberSignUps(p, war)};
  });
}

// For those who are looking at who takes part.
void tellMembers(Player& p, CorpsWarKind war) {
  const auto window = membersWindow(p, war);
  // Spares building the list when nobody has the window open.
  if (watching(p.world, window).empty()) return;
  // The window belongs to one corps, so a single list made through p serves all who watch it.
  const auto members = memberSignUps(p, war);
  if (war == LocalWar) tell(p.world, window, CorpsMemberSignUpInfoRsp{members});
  if (war == CrossServerWar) tell(p.world, window, KfCorpsMemberSignUpInfoRsp{members});
  if (war == ContestWar) tell(p.world, window, KfCorpsPlusMemberSignUpInfoRsp{members});
}

std::int32_t localState(Player& p) {
  // The stage is asked first: once signing up is over, the answer is the same whether or not the
  // corps takes part. This relies on the later stages having higher numbers than WarSignUp.
  if (stageOfWar(p.world, LocalWar).state > WarSignUp) return SignUpOver;
  return isOwnCorpsSignedUp(p, LocalWar) ? SignedUp : NotSignedUp;
}

// Pushes its message instead of returning it, so that it serves the player who asked as well as
// onlookers who did not.
void showSignUps(Player& p, CorpsWarKind war) {
  const auto rows = signedUpCorps(p.world, war);
  const bool takesPart = isOwnCorpsSignedUp(p, war);
  if (war == LocalWar)
    p.push(withWarTroop(warTroopOf(p, war), CorpsWarSignUpInfoRsp{localState(p), rows}));
  if (war == CrossServerWar)
    p.push(withWarTroop(warTroopOf(p, war), KfCorpsWarSignUpInfoRsp{takesPart, rows}));
  if (war != ContestWar) return;
  // The set names each server once, in ascending order: corps from servers 3, 1 and 3 give 1 and
  // 3.
  std::set<std::int32_t> servers;
  for (const auto& row : rows) servers.insert(corpsWithId(p.world, row.corpsId).server);
  p.push(KfCorpsWarPlusSignUpInfoRsp{
      takesPart ? 2 : 0, rows, {servers.begin(), servers.end()}, contestLandforms(p.world)});
}

// The key is the war alone, so players of all corps share this window, unlike the one for members.
Topic signUpWindow(CorpsWarKind war) { return {TopicKind::CorpsWarSignUp, war}; }

template <class Req>
void answerSignUpInfo(CorpsWarKind war) {
  answer<Req>([war](Player& p, auto&) {
    watch(p, signUpWindow(war));
    // This push is the reply, so the handler itself returns nothing.
    showSignUps(p, war);
  });
}

// For those who are looking at the corps that take part.
void tellOnlookers(Player& p, CorpsWarKind war) {
  for (const auto id : watching(p.world, signUpWindow(war))) {
    if (id == p.id) continue;
    // The message holds the onlooker's own troop and whether the onlooker's own corps takes part,
    // so it is built anew for each one.
    Player onlooker(p.world, id);
    // An onlooker may have left the corps since opening the window, and showSignUps needs a corps
    // to look up.
    if (onlooker.role.junTuanId != 0) showSignUps(onlooker, war);
  }
}

CorpsWarTroop fieldTroop(Player& p, CorpsWarKind war, int index, const CorpsWarTroop& troop) {
  // This comes first because it can refuse the troop, and then nobody must be told. The stored
  // troop is passed on rather than the one received: its ammunition value may have been filled in,
  // and an emptied contest troop comes back blank.
  const auto set = setWarTroop(p, war, index, troop);
  tellMembers(p, war);
  tellOnlookers(p, war);
  return set;
}

template <class InfoReq, class InfoRsp, class LearnReq, class LearnRsp>
void answerTech(CorpsWarKind war) {
  answer<InfoReq>(
      [war](Player& p, auto&) { return InfoRsp{warTechsOf(p.world, war, p.role.junTuanId)}; });
  answer<LearnReq>([war](Player& p, auto& m) {
    // A failed attempt has already been reported by tryWarTech, so there is no further reply.
    if (!tryWarTech(p, war, m.id)) return;
    p.push(LearnRsp{m.id});
    // Technologies belong to the corps and not to the learner, so the corps gets the whole new
    // list, while LearnRsp goes to the learner alone.
    tellCorps(p.world, corpsOf(p), InfoRsp{warTechsOf(p.world, war, p.role.junTuanId)});
  });
}

template <class EnterReq, class LeaveReq>
void answerFollowing(CorpsWarKind war) {
  answer<EnterReq>([war](Player& p, auto&) { followWar(p, war, true); });
  answer<LeaveReq>([war](Player& p, auto&) { followWar(p, war, false); });
}

template <class InfoReq, class InfoRsp, class ClaimReq, class ClaimRsp>
void answerPrize(CorpsWarKind war) {
  answer<InfoReq>([war](Player& p, auto&) { return lastInfo<InfoRsp>(p, war); });
  answer<ClaimReq>([war](Player& p, auto&) {
    // Claiming comes before the reply, so a refusal there leaves no ClaimRsp.
    claimWarPrize(p, war);
    return ClaimRsp{};
  });
}

// Tells the other members who are online that the corps has signed up or withdrawn.
void tellLocalState(Player& p) {
  for (const auto& seat : corpsOf(p).members)
    if (seat.roleId != p.id) tell(p.world, seat.roleId, CorpsWarStateNotify{localState(p)});
  tellOnlookers(p, LocalWar);
}

// The cross-server wars have no such message. Their stage, told again, makes the clients ask anew.
void tellSignUp(Player& p, CorpsWarKind war);

void answerLocalWar() {
  // As a constant it can be named in the lambdas below without a capture. The shared templates get
  // the war as an argument and have to capture it.
  constexpr auto war = LocalWar;
  answerSignUpInfo<CorpsWarSignUpInfoReq>(war);
  answer<CorpsWarSignUpReq>([](Player& p, auto&) {
    signUp(p, war);
    tellLocalState(p);
    return CropsWarSignUpRsp{};
  });
  answer<CorpsWarSignUpCancelReq>([](Player& p, auto&) {
    // Also clears the troops of the members and returns the units they cost, so the onlookers must
    // be told after it.
    withdraw(p, war);
    tellLocalState(p);
    return CorpsWarSignUpCancelRsp{};
  });
  answer<CorpsWarSettingReq>([](Player& p, auto& m) {
    // This war has a single troop for each player, so the index is fixed at 1.
    return withWarTroop<CorpsWarSettingRsp>(fieldTroop(p, war, 1, warTroopIn(m)));
  });
  answer<CorpsWarSettingInfoReq>(
      [](Player& p, auto&) { return withWarTroop<CorpsWarSettingInfoRsp>(warTroopOf(p, war)); });
  answer<corpsReportReq>([](Player& p, auto& m) {
    return corpsReportRsp{m.reportType, m.page, reportPage(p, war, m.reportType, m.page)};
  });
  answer<CorpsWarRankReq>(
      [](Player& p, auto&) { return CorpsRankNotify{corpsRanking(p.world, war)}; });
  answer<CorpsWarMemberRankReq>(
      [](Player& p, auto& m) { return CorpsWarMemberRankRsp{m.page, memberPage(p, war, m.page)}; });
  answerMembers<CorpsMemberSignUpInfoReq, CorpsMemberSignUpInfoRsp>(war);
  answerTech<CorpsWarTechInfoReq, CorpsWarTechInfoRsp, CorpsWarTechLearningReq,
             CorpsWarTechLearningRsp>(war);
  answerFollowing<CorpsWarEnterReq, CorpsWarLeaveReq>(war);
}

void answerCrossServerWar() {
  constexpr auto war = CrossServerWar;
  answerSignUpInfo<KfCorpsWarSignUpInfoReq>(war);
  answer<KfCorpsWarSignUpReq>([](Player& p, auto&) {
    signUp(p, war);
    tellSignUp(p, war);
    return KfCorpsWarSignUpRsp{};
  });
  answer<KfCorpsWarSettingReq>([](Player& p, auto& m) {
    return withWarTroop<KfCorpsWarSettingRsp>(fieldTroop(p, war, 1, warTroopIn(m)));
  });
  answer<KfCorpsReportReq>([](Player& p, auto& m) {
    // The page of the request chooses the rows, but this reply does not repeat it as the one of
    // the local war does.
    return KfCorpsReportRsp{m.reportType, reportPage(p, war, m.reportType, m.page)};
  });
  answer<KfCorpsWarRankReq>(
      [](Player& p, auto&) { return KfCorpsWarRankRsp{corpsRanking(p.world, war)}; });
  answer<KfCorpsWarMemberRankReq>([](Player& p, auto& m) {
    return KfCorpsWarMemberRankRsp{m.page, memberPage(p, war, m.page)};
  });
  answerMembers<KfCorpsMemberSignUpInfoReq, KfCorpsMemberSignUpInfoRsp>(war);
  answerTech<KfCorpsWarTechInfoReq, KfCorpsWarTechInfoRsp, KfCorpsWarTechLearningReq,
             KfCorpsWarTechLearningRsp>(war);
  answerFollowing<KfCorpsWarEnterReq, KfCorpsWarLeaveReq>(war);
  answerPrize<KfCorpsWarLastInfoReq, KfCorpsWarLastInfoRsp, KfCorpsWarGetRewardReq,
              KfCorpsWarGetRewardRsp>(war);
}

// Lays the three troops out in one row of fields, six for each, in the order of their indexes. A
// troop that is not set adds its default values, so the later ones keep their places.
KfCorpsWarPlusSignUpTroopRsp contestTroops(const Player& p) {
  const auto a = warTroopOf(p, ContestWar, 1), b = warTroopOf(p, ContestWar, 2),
             c = warTroopOf(p, ContestWar, 3);
  return {a.unitList, a.generalUnitList, a.shipIndex, a.ammoInfo, a.ammoNjd, a.tactId,
          b.unitList, b.generalUnitList, b.shipIndex, b.ammoInfo, b.ammoNjd, b.tactId,
          c.unitList, c.generalUnitList, c.shipIndex, c.ammoInfo, c.ammoNjd, c.tactId};
}

std::vector<CorpsWarRank> contestPage(const World& world, std::int32_t page) {
  return pageOf(corpsRanking(world, ContestWar), page, warRankPageSize);
}

void answerContest() {
  constexpr auto war = ContestWar;
  answerSignUpInfo<KfCorpsWarPlusSignUpInfoReq>(war);
  answer<KfCorpsWarPlusSignUpReq>([](Player& p, auto&) {
    signUp(p, war);
    tellSignUp(p, war);
    return KfCorpsWarPlusSignUpRsp{1};
  });
  answer<KfCorpsWarPlusSignUpTroopReq>([](Player& p, auto&) { return contestTroops(p); });
  answer<KfCorpsWarPlusSettingReq>([](Player& p, auto& m) {
    // The index comes from the client as it is: setWarTroop refuses one outside 1 to
    // warTroopsOf(war).
    return withWarTroop(fieldTroop(p, war, m.idx, warTroopIn(m)), KfCorpsWarPlusSettingRsp{m.idx});
  });
  answer<KfCorpsPlusReportReq>([](Player& p, auto& m) {
    return KfCorpsPlusReportRsp{m.reportType, reportPage(p, war, m.reportType)};
  });
  answer<KfCorpsWarPlusRankReq>([](Player& p, auto& m) {
    return KfCorpsWarPlusRankRsp{m.page, contestPage(p.world, m.page)};
  });
  answerMembers<KfCorpsPlusMemberSignUpInfoReq, KfCorpsPlusMemberSignUpInfoRsp>(war);
  answerTech<CorpsWarPlusTechInfoReq, CorpsWarPlusTechInfoRsp, CorpsWarPlusTechLearningReq,
             CorpsWarPlusTechLearningRsp>(war);
  answerFollowing<kfCorpsWarplusEnterReq, kfCorpsWarplusLeaveReq>(war);
  answerPrize<KfCorpsWarPlusLastInfoReq, KfCorpsWarPlusLastInfoRsp, KfCorpsWarPlusGetRewardReq,
              KfCorpsWarPlusGetRewardRsp>(war);
}

// So that the client can remind the player of a troop that is not set yet.
void showOwnTroops(Player& p, CorpsWarKind war) {
  showSignUps(p, war);
  // The sign-up messages of the other two wars carry the player's troop with them. The one of the
  // contest does not, so its three troops follow separately.
  if (war == ContestWar) p.push(contestTroops(p));
}

// Matters for the local war only: StageOnly leaves out the activity's record once signing up is
// over, while Everything, used after login and after a change of corps, sends it at any stage.
enum class Told : bool { StageOnly, Everything };

// The record of the local war's activity makes the client forget its sign-up, so it goes first.
void tellStage(Player& p, CorpsWarKind war, Told told) {
  // Without a corps there is nothing to tell, and the calls below need one. Callers may therefore
  // pass a player who has just left.
  if (!p.world.all<Corps>().find(p.role.junTuanId)) return;
  const Stage stage = stageOfWar(p.world, war);
  const auto from = std::int64_t(stage.from), until = std::int64_t(stage.until);
  if (war == CrossServerWar) {
    p.push(KfCorpsWarStateNotify{stage.state, from, until});
    p.push(lastInfo<KfCorpsWarLastInfoRsp>(p, war));
  } else if (war == ContestWar) {
    p.push(KfCorpsWarPlusStateNotify{stage.state, from, until});
    p.push(lastInfo<KfCorpsWarPlusLastInfoRsp>(p, war));
    // The first page of the ranking is sent unasked as soon as the results are out.
    if (stage.state == WarResults) {
      p.push(CrsCorpsWarPlusBtlInfoNotify{});
      p.push(KfCorpsPlusRankNotify{contestPage(p.world, 1)});
    }
  } else {
    if (told == Told::Everything || stage.state <= WarSignUp) {
      // The times are those of the whole run, not of the current stage, and the status stays on
      // until the war is off.
      p.push(ActStateNotify{{.id = GameDef::ACTIVITY_TEAMWAR_ID,
                             .status = stage.state != WarOff,
                             .time1 = std::int64_t(stage.runFrom),
                             .time3 = std::int64_t(stage.runUntil)}});
    }
    p.push(CorpsWarStateNotify{localState(p)});
  }
  // Troops can be set in this stage only, so a reminder at any other would be of no use.
  if (stage.state == WarSignUp) showOwnTroops(p, war);
}

void tellSignUp(Player& p, CorpsWarKind war) {
  // Each member gets a message of their own, since prize and troops differ between them.
  tellEach(
      p.world, corpsOf(p), [war](Player& member) { tellStage(member, war, Told::StageOnly); },
      p.id);
  tellOnlookers(p, war);
}

void tellAllStages(Player& p) {
  for (const auto war : corpsWarKinds) tellStage(p, war, Told::Everything);
}

void beginStage(World& world, CorpsWarKind war, std::int32_t state) {
  // The battle and the prizes come before the messages below, because tellStage reads the prize
  // and the ranking and would otherwise send old ones.
  if (state == WarFighting) fightWar(world, war);
  if (state == WarResults) {
    revealAllResults(world, war);
    payWarPrizes(world, war);
  }
  // Goes through a copy, so the loop stays valid even if the list of online players changes
  // meanwhile.
  for (const auto& [id, presence] : std::map(world.online)) {
    if (roleAt(world, id).junTuanId == 0) continue;
    Player member(world, id);
    tellStage(member, war, Told::StageOnly);
  }
}

const Feature corpsWars([] {
  answerLocalWar();
  answerCrossServerWar();
  answerContest();

  for (const auto war : corpsWarKinds) {
    onStage(warEventOf(war),
            [war](World& world, const Stage& stage) { beginStage(world, war, stage.state); });
    enrolls(warEventOf(war), WarSignUp, [war](Player& p) {
      // signUp refuses a corps that already takes part, so it is called only when needed. The
      // troop can be set only after it.
      if (!isOwnCorpsSignedUp(p, war)) signUp(p, war);
      const auto best = strongestLineUp(p.state());
      setWarTroop(p, war, 1, {best.unitList, best.generalUnitList, best.shipIndex});
    });
  }
  // The stages follow the login record, which empties the client's managers.
  atLogin([](Player& p, auto&) {
    // A delay of 0 still puts the stages into a deadline of their own, which the handler for this
    // name below answers.
    if (p.role.junTuanId != 0) p.later(0, greeting);
  });
  due(greeting, [](Player& p, auto) { tellAllStages(p); });
  afterwards<Role>([](Player& p, const Role& before) {
    // A player who has left for no corps also gets here, but tellStage then sends nothing.
    if (p.role.junTuanId != before.junTuanId && isOnline(p.world, p.id)) tellAllStages(p);
  });
});

}  // namespace

void pushWarResult(World& world, CorpsWarKind war, RoleId to, const CorpsWarBattlePair& result) {
  if (war == LocalWar) tell(world, to, CorpsWarBattleResultNotify{{result}});
  if (war == CrossServerWar) tell(world, to, KfCorpsWarBattleResultNotify{{result}});
  if (war == ContestWar) tell(world, to, KfCorpsWarPlusBattleResultNotify{{result}});
}

}  // namespace server
