/*
 * Checks the rules and the server side of the wars between corps and of the corps drill. The first
 * tests call plain rule functions. The others run a local server whose clock they move with pass()
 * or restart(), talk to it through phones as a client would, or alter a player directly with
 * change(). War stages are set by command instead of being waited for. A phone collects what it is
 * told until heard() takes it, so tests that look for a message depend on what was taken before.
 * The WarringCorps tests share a fixture in which Anna and the member belong to corps 1 and Boris
 * to corps 2.
 */
#include <gtest/gtest.h>

#include "kite/message/activity/activity.h"
#include "kite/message/corps/contest.h"
#include "kite/message/corps/corps.h"
#include "kite/message/corps/cross_war.h"
#include "kite/message/corps/local_war.h"
#include "kite/message/service/mail.h"
#include "kite/message/war/rewards.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/war/schedule.h"
#include "server/activity/ranks.h"
#include "server/armory/armory.h"
#include "server/attempts.h"
#include "server/bag/bag.h"
#include "server/commander/commander.h"
#include "server/corps/drill.h"
#include "server/corps/war/war.h"
#include "server/phone.h"
#include "server/stand_ins.h"
#include "server/troop/formations.h"
#include "server/world/marches.h"

namespace server {
namespace {

using namespace GameDef;

constexpr std::int32_t tank = 11010001, squad = 11020001, firstBoss = 13401;

// The fee is rounded for each position on its own, and what the last troop cost is then deducted.
// 49 units cost 0, 149 cost 1 and 150 cost 2. Two positions of 150 tanks cost 2 + 2, less 1 for
// the last 100, which leaves 3; rounding the sum of 300 would give 2. A troop cheaper than the
// last one costs nothing, and nothing is handed back.
TEST(CorpsWarRules, ATroopCostsOneInAHundredBeyondTheLastOne) {
  using Troop = std::vector<WeaponUnit>;
  const struct {
    Troop troop, last;
    std::vector<ItemCount> fee;
  } cases[] = {{{{1, tank, 49}}, {}, {}},
               {{{1, squad, 149}, {2, tank, 150}}, {}, {{squad, 1}, {tank, 2}}},
               {{{1, tank, 150}, {2, tank, 150}}, {{3, tank, 100}}, {{tank, 3}}},
               {{{1, tank, 100}}, {{1, tank, 900}, {2, squad, 900}}, {}}};
  for (const auto& [troop, last, fee] : cases)
    EXPECT_TRUE(sameFields(warEntryFee(troop, last), fee));
}

TEST(CorpsWarRules, TimesThatHavePassedMeanTomorrow) {
  // The two lists belong together by position: day 1 closes at 23:40 and day 3 at 12:00, written
  // as hour * 100 + minute.
  const HuoDongShiJianCfg row{.kaifang = {1, 3}, .bmjieshu = {2340, 1200}};
  const auto left = [&](int weekday, int hour, int minute) {
    return secondsUntil(row, &HuoDongShiJianCfg::bmjieshu, weekday, hour * 3600 + minute * 60) / 60;
  };
  EXPECT_EQ(left(3, 11, 35), 25);
  // A day without a war falls back on the first time of the row, so 23:00 is 40 minutes before
  // 23:40.
  EXPECT_EQ(left(5, 23, 0), 40);  // no war on that day
  // The deadline passed ten minutes ago, so the next one is 24 hours less 10 minutes away.
  EXPECT_EQ(left(1, 23, 50), 23 * 60 + 50);

  // Both arguments are minutes of the day, the chosen one first and the present one second. A lead
  // of exactly 30 minutes is still too short; 31 is enough.
  EXPECT_EQ(drillStartAt(599, 600), DrillStart::Tomorrow);
  EXPECT_EQ(drillStartAt(630, 600), DrillStart::TooSoon);
  EXPECT_EQ(drillStartAt(631, 600), DrillStart::Today);
}

TEST(StandInCorps, GoOnTakingPartInWarsWhenAPlayerTakesOver) {
  LocalServer server;
  Phone anna(server, "anna");
  server->change(populate);
  server.change(anna.id, [](Player& p) {
    p.role.jueSeMing = "Anna";
    p.get<Armory>().stock = {{tank, 100}};
    for (const auto war : corpsWarKinds)
      runCommand(p, "stage " + std::to_string(warEventOf(war)) + " " + std::to_string(WarSignUp));
    runCommand(p, "corps 3");
  });
  const auto& corps = server.world().all<Corps>().at(roleAt(server.world(), anna.id).junTuanId);
  server.change(anna.id, [](Player& p) { makeChief(p.world, changeCorps(p), p.id); });
  for (const auto war : corpsWarKinds) EXPECT_TRUE(isSignedUp(server.world(), war, corps)) << war;

  // There are more corps than rows in the list of battles, which must not be full of their
  // placings.
  anna.cheat("stage " + std::to_string(warEventOf(LocalWar)) + " " + std::to_string(WarFighting));
  // Stops one second before the fighting ends, when the results are in but the next stage has not
  // begun.
  server.pass(stageOfWar(server.world(), LocalWar).until - server.clock.seconds() - 1);
  server.change(anna.id, [](Player& p) {
    auto reports = warReports(p, LocalWar, ReportsOfAll);
    // Cuts the list to the first page a client would get. The minimum matters because resize()
    // would otherwise pad a shorter list with empty rows.
    reports.resize(std::min(reports.size(), warReportPageSize));
    EXPECT_GT(std::ranges::count(reports, CorpsWarBattlePair::Fight, &CorpsWarBattlePair::type), 0);
  });
}

// Two corps of level 9: Anna's with a second member, and that of Boris.
struct WarringCorps : testing::Test {
  // The order of the phones matters: Anna founds the first corps, which gets id 1, before the
  // member enters it by that id. Boris then founds corps 2. Names and positions are derived from
  // the last digit of the role id, so that the three differ.
  WarringCorps() {
    for (Phone* phone : {&anna, &member, &boris}) {
      server.change(phone->id, [&](Player& p) {
        p.role.jueSeMing = "P" + std::to_string(p.id % 10);
        p.role.zuoBiao = 50060 + 2 * (p.id % 10);
        p.role.daiBing = 5000;
        p.get<Armory>().stock = {{tank, 30000}};
        give(p, ITEM_GOLD, 10000);
        if (phone == &member) return enterCorps(p, 1);
        foundCorps(p, "Corps " + p.role.jueSeMing).halls[CorpsHall] = 9;
      });
    }
  }
  // Any player can run the command, since a stage applies to the whole server. Afterwards the
  // phones are emptied, so that a later heard() returns what the test itself caused and not the
  // news of the stage.
  void stage(CorpsWarKind war, std::int32_t state) {
    server.change(boris.id, [&](Player& p) {
      runCommand(p, "stage " + std::to_string(warEventOf(war)) + " " + std::to_string(state));
    });
    for (Phone* phone : {&anna, &member, &boris}) phone->heard();
  }
  // Passing through WarOff makes the sign-up begin anew, whatever stage the war was in before.
  void open(CorpsWarKind war) {
    stage(war, WarOff);
    stage(war, WarSignUp);
  }
  // Works on the server directly and signs the whole corps up first, because a troop is refused
  // while its corps is not signed up. It is therefore meant for a chief; an ordinary member calls
  // setWarTroop() alone.
  void enter(Phone& phone, CorpsWarKind war, std::int64_t tanks) {
    server.change(phone.id, [&](Player& p) {
      signUp(p, war);
      setWarTroop(p, war, 1, {{{1, tank, tanks}}});
    });
  }
  // Logs in from a phone of its own and joins the messages in the answer with those that arrive
  // within the next second. A test that expects exactly one message thus also notices one that is
  // sent twice.
  template <class Message>
  std::vector<Message> toldAtLogin(const std::string& account) {
    Phone phone(server);
    const auto roles = phone.ask(FetchRoleListReq{account}).get<FetchRoleListRes>().roleList;
    auto told = phone.ask(PlayerLoginReq{roles.at(0).roleId}).all<Message>();
    server.pass(1);
    std::ranges::move(phone.heard().all<Message>(), std::back_inserter(told));
    return told;
  }
  std::int64_t tanksOf(const Phone& phone) {
    return look(server.world(), phone.id).get<Armory>().stock.at(tank);
  }
  std::int64_t goldOf(const Phone& phone) { return roleAt(server.world(), phone.id).jinBi; }
  // Sets a drill for the minute that is 40 minutes ahead.
  Heard setDrill(Phone& phone, std::int32_t boss = firstBoss, double ahead = 2400) {
    // The remainder carries a time past midnight into the next day: 23:50 plus 40 minutes gives
    // minute 30, that is 0:30. Cutting off the seconds moves the start forward by less than a
    // minute, so that passing 2400 seconds always reaches it while the lead stays above 30
    // minutes.
    const auto minute = std::int32_t(std::fmod(server.world().now + ahead, secondsOfDay) / 60);
    return phone.ask(CorpsBossStartReq{boss, minute / 60, minute % 60, 1});
  }

  // The server must stay declared before the phones, as members are constructed in this order and
  // the phones are given the server.
  LocalServer server;
  Phone anna{server, "anna"}, member{server, "member"}, boris{server, "boris"};
};

TEST_F(WarringCorps, SignUpNeedsAnOfficerAndEndsAtTheDeadline) {
  open(LocalWar);
  const CorpsWarSettingReq troop{{{1, tank, 1000}}};
  EXPECT_EQ(member.ask(troop).refusal(), Code::WarNotSignedUp);
  EXPECT_NE(member.ask(CorpsWarSignUpReq{}).refusal(), 0);
  anna.ask(CorpsWarSignUpReq{}).get<CropsWarSignUpRsp>();
  EXPECT_EQ(member.heard().get<CorpsWarStateNotify>().state, SignedUp);
  const CorpsWarSettingReq smaller{{{1, tank, 200}}};
  // The fee of 10 for 1000 tanks is owed once. Going down to 200 returns nothing, and going up
  // again costs nothing; measured against the 200 alone, the last step would cost another 8. The
  // 1000 tanks themselves stay in the armory, so just 10 are missing.
  for (const auto& next : {troop, troop, smaller, troop})
    member.ask(next).get<CorpsWarSettingRsp>();
  EXPECT_EQ(tanksOf(member), 30000 - 10);
  anna.ask(CorpsWarSignUpCancelReq{}).get<CorpsWarSignUpCancelRsp>();
  EXPECT_EQ(tanksOf(member), 30000);
  anna.ask(CorpsWarSignUpReq{});
  member.ask(troop).get<CorpsWarSettingRsp>();

  // From here on the troop is fixed: a new one is refused, yet the registered 1000 can still be
  // looked up.
  stage(LocalWar, WarMuster);
  EXPECT_EQ(boris.ask(CorpsWarSignUpReq{}).refusal(), Code::WarSignUpClosed);
  EXPECT_EQ(member.ask(troop).refusal(), Code::WarSignUpClosed);
  EXPECT_EQ(
      member.ask(CorpsWarSettingInfoReq{}).get<CorpsWarSettingInfoRsp>().unitList.at(0).amount,
      1000);
}

TEST_F(WarringCorps, OnlyACorpsThatIsSignedUpPreparesAndOnlyUntilTheBattle) {
  open(LocalWar);
  const auto signUp = frame(CorpsWarSignUpReq{}), withdraw = frame(CorpsWarSignUpCancelReq{}),
             learn = frame(CorpsWarTechLearningReq{1001});
  // The rows run in order and build on each other: Anna's first two requests fail because her
  // corps is not signed up, the third signs it up, and the fourth fails for that very reason. A
  // refusal of 0 means that the request was accepted.
  expectRefusals({{anna, withdraw, Code::WarNotSignedUp},
                  {anna, learn, Code::WarNotSignedUp},
                  {anna, signUp, 0},
                  {anna, signUp, Code::WarAlreadySignedUp},
                  {member, withdraw, Code::NoCorpsRight},
                  {member, frame(CorpsWarSettingReq{}), Code::WarTroopEmpty},
                  {boris, learn, Code::WarNotSignedUp}});
  stage(LocalWar, WarFighting);
  expectRefusals({{anna, withdraw, Code::WarSignUpClosed}, {anna, learn, Code::WarTechClosed}});
}

TEST_F(WarringCorps, WhoeverLeavesBeforeTheBattleGetsTheEntryFeeBack) {
  open(LocalWar);
  anna.ask(CorpsWarSignUpReq{});
  member.ask(CorpsWarSettingReq{{{1, tank, 1000}}}).get<CorpsWarSettingRsp>();
  enter(boris, LocalWar, 1000);
  stage(LocalWar, WarMuster);
  EXPECT_EQ(tanksOf(member), 30000 - 10);
  // During the muster the fee of 10 is still returned. Boris leaves after the fighting has begun
  // and does not get his back.
  server.change(member.id, leaveCorps);
  EXPECT_EQ(tanksOf(member), 30000);
  stage(LocalWar, WarFighting);
  server.change(boris.id, leaveCorps);
  EXPECT_EQ(tanksOf(boris), 30000 - 10);
}

TEST_F(WarringCorps, WhoeverLeftWhileLookingAtTheSignUpsDoesNotBlockThem) {
  open(LocalWar);
  // The request makes the member an onlooker of the sign-ups. Anna's sign-up must then succeed
  // although that onlooker has no corps any more.
  member.ask(CorpsWarSignUpInfoReq{});
  server.change(member.id, leaveCorps);
  EXPECT_EQ(anna.ask(CorpsWarSignUpReq{}).refusal(), 0);
}

TEST_F(WarringCorps, ATroopOfAllUnitsCanBeRegisteredAgain) {
  open(LocalWar);
  anna.ask(CorpsWarSignUpReq{});
  // The first registration takes its fee of 10 out of the 1000, which leaves 990. Registering the
  // same 1000 again must still work, so units already registered count as available; the 1001st is
  // one too many.
  server.change(anna.id, [](Player& p) { p.get<Armory>().stock = {{tank, 1000}}; });
  for (int times = 0; times < 2; ++times)
    anna.ask(CorpsWarSettingReq{{{1, tank, 1000}}}).get<CorpsWarSettingRsp>();
  EXPECT_EQ(anna.ask(CorpsWarSettingReq{{{1, tank, 1001}}}).refusal(), Code::TooFewUnits);
  // In small parts it costs more, and there is nothing left to pay that with.
  server.change(anna.id, [](Player& p) { p.get<Armory>().stock[tank] = 0; });
  // These are 900 tanks, fewer than the registered 1000, but each part of 150 costs 2. The fee is
  // 12, of which 10 are paid, and the missing 2 cannot be taken from an empty armory.
  const CorpsWarSettingReq parts{{{1, tank, 150},
                                  {2, tank, 150},
                                  {3, tank, 150},
                                  {4, tank, 150},
                                  {5, tank, 150},
                                  {6, tank, 150}}};
  EXPECT_EQ(anna.ask(parts).refusal(), Code::TooFewUnits);
}

TEST_F(WarringCorps, MembersHearOfASignUpForTheWarsBetweenServers) {
  open(CrossServerWar);
  anna.ask(KfCorpsWarSignUpReq{}).get<KfCorpsWarSignUpRsp>();
  EXPECT_EQ(member.heard().get<KfCorpsWarStateNotify>().state, WarSignUp);
  open(ContestWar);
  anna.ask(KfCorpsWarPlusSignUpReq{}).get<KfCorpsWarPlusSignUpRsp>();
  EXPECT_EQ(member.heard().get<KfCorpsWarPlusStateNotify>().state, WarSignUp);
  // Boris is in another corps. His phone was emptied by open(), so an earlier notice of the stage
  // cannot disturb this check.
  EXPECT_TRUE(boris.heard().all<KfCorpsWarPlusStateNotify>().empty());
}

TEST_F(WarringCorps, ALoginDuringAnyStageIsToldThatStage) {
  open(CrossServerWar);
  // WarOff is included: a login is told of that stage too, and just once.
  for (const auto state : {WarSignUp, WarMuster, WarFighting, WarResults, WarOff}) {
    server.change(boris.id, [&](Player& p) {
      runCommand(p, "stage crossCorpsWar " + std::to_string(state));
    });
    const auto told = toldAtLogin<KfCorpsWarStateNotify>("anna");
    ASSERT_EQ(told.size(), 1);
    EXPECT_EQ(told[0].state, state);
  }
}

// So that the client can remind the player before it is too late.
TEST_F(WarringCorps, ALoginTellsWhichTroopOfTodayIsMissing) {
  open(LocalWar);
  enter(anna, LocalWar, 10);
  // Both are told that the corps is signed up. The member's empty list of units is what shows that
  // a troop is missing.
  for (const auto& [name, units] : {std::pair{"anna", 1U}, {"member", 0U}}) {
    const auto told = toldAtLogin<CorpsWarSignUpInfoRsp>(name);
    ASSERT_EQ(told.size(), 1);
    EXPECT_EQ(told[0].state, SignedUp);
    EXPECT_EQ(told[0].unitList.size(), units);
  }
}

TEST_F(WarringCorps, TheStrongerTroopWinsAndItsRewardIsPaidOnce) {
  open(CrossServerWar);
  enter(anna, CrossServerWar, 10);
  enter(boris, CrossServerWar, 2000);
  // Anna enters the war and is sent its results as they come. Boris does not, which is why his
  // phone stays silent below although he wins.
  anna.ask(KfCorpsWarEnterReq{});
  stage(CrossServerWar, WarFighting);
  EXPECT_TRUE(
      anna.ask(KfCorpsReportReq{ReportsOfAll, 1}).get<KfCorpsReportRsp>().reportList.empty());
  server.pass(4);
  EXPECT_EQ(anna.heard().get<KfCorpsWarBattleResultNotify>().battlePairList.at(0).atkId, boris.id);
  EXPECT_TRUE(boris.heard().all<KfCorpsWarBattleResultNotify>().empty());
  EXPECT_EQ(boris.ask(KfCorpsWarGetRewardReq{}).refusal(), Code::WarNoReward);

  // Two days pass during the restart, so the prize has to be found again in what the server has
  // kept. New phones log in for the rest of the test.
  server.restart(2 * secondsOfDay);
  Phone winner(server, "boris"), idler(server, "member");
  const auto prize = winner.ask(KfCorpsWarLastInfoReq{}).last<KfCorpsWarLastInfoRsp>().prize;
  EXPECT_EQ(prize.corpsRank, 1);
  const auto gold = goldOf(winner);
  winner.ask(KfCorpsWarGetRewardReq{}).get<KfCorpsWarGetRewardRsp>();
  EXPECT_EQ(winner.ask(KfCorpsWarGetRewardReq{}).refusal(), Code::WarRewardClaimed);
  // The first item of this prize is gold, so its count is the expected gain.
  EXPECT_EQ(goldOf(winner), gold + prize.items.at(0).count);
  // The member registered no troop and has nothing to claim, which is a different refusal from
  // that of a reward already taken.
  EXPECT_EQ(idler.ask(KfCorpsWarGetRewardReq{}).refusal(), Code::WarNoReward);
  EXPECT_FALSE(server.world().all<Corps>().at(2).warGifts.empty());
}

TEST_F(WarringCorps, ARegisteredTroopIsAsStrongAsItsOwnerIsByNow) {
  constexpr std::int32_t attackBuff = 20205;
  const auto power = [&] {
    const auto& corps = server.world().all<Corps>().at(roleAt(server.world(), anna.id).junTuanId);
    return fieldedTroops(server.world(), LocalWar, corps).at(0).power();
  };
  open(LocalWar);
  server.change(anna.id, [](Player& p) {
    constexpr std::int32_t shells = 26000101;
    addBuff(p, attackBuff);
    p.get<Ammunition>().pieces[1] = {1, shells, 1};
    signUp(p, LocalWar);
    setWarTroop(p, LocalWar, 1, {.unitList = {{1, tank, 1000}}, .ammoInfo = {shells, 1}});
  });
  const auto strengthened = power();
  server.change(anna.id, [](Player& p) { p.get<Ammunition>().pieces = {}; });
  // The shells stay with the registered troop even when their owner has none left. The buff is
  // read from the owner at the time of asking, so the power falls once the buff has run out.
  EXPECT_EQ(power(), strengthened) << "used up since";
  server.pass(600);
  EXPECT_LT(power(), strengthened);
}

TEST_F(WarringCorps, WhoeverLeavesTheCorpsGetsAnUnclaimedRewardByMail) {
  open(CrossServerWar);
  enter(anna, CrossServerWar, 10);
  enter(boris, CrossServerWar, 2000);
  stage(CrossServerWar, WarFighting);
  server.change(anna.id, leaveCorps);
  server.restart(2 * secondsOfDay);
  Phone winner(server, "boris"), deserter(server, "anna");
  // Takes the messages of the login away, so that the mail found below is the one caused by
  // leaving.
  winner.heard();
  server.change(winner.id, leaveCorps);
  EXPECT_TRUE(winner.heard().get<MailInfoNotify>().mailList.at(0).hasReward());
  // Anna left during the fighting, before there were results, and is refused with the same code as
  // the winner whose reward went out by mail.
  for (Phone* phone : {&winner, &deserter})
    EXPECT_EQ(phone->ask(KfCorpsWarGetRewardReq{}).refusal(), Code::WarRewardClaimed);
}

TEST_F(WarringCorps, AMemberWhoLeavesBeforeTheResultsHasScoredForTheOldCorps) {
  constexpr EventId race = 12071;
  anna.cheat("stage " + std::to_string(race));
  open(LocalWar);
  for (Phone* phone : {&anna, &boris}) enter(*phone, LocalWar, 100);
  // The corps is already signed up by Anna, so the member just registers a troop.
  server.change(member.id, [](Player& p) { setWarTroop(p, LocalWar, 1, {{{1, tank, 100}}}); });
  stage(LocalWar, WarFighting);
  const auto oldCorps = roleAt(server.world(), anna.id).junTuanId;
  const auto newCorps = roleAt(server.world(), boris.id).junTuanId;
  server.change(member.id, [=](Player& p) {
    leaveCorps(p);
    enterCorps(p, newCorps);
  });
  stage(LocalWar, WarResults);
  const Board scores = corpsRanks(server.world(), race);
  // The old corps scores for Anna and the member, the new one for Boris alone. Having changed
  // sides, the member has no share in the corps prize of this event.
  EXPECT_EQ(std::pair(scores.scoreOf(oldCorps), scores.scoreOf(newCorps)), std::pair(2L, 1L));
  EXPECT_FALSE(sharesInCorpsPrize(server.world(), race, member.id));
}

TEST_F(WarringCorps, ContestTroopsShareNothing) {
  open(ContestWar);
  anna.ask(KfCorpsWarPlusSignUpReq{});
  server.change(anna.id, [](Player& p) { p.get<Armory>().stock[tank] = 150; });
  const struct {
    // The steps run in order against 150 tanks. With 100 in troop 1, troop 2 can have 50 but not
    // 51, and not the tactic that troop 1 holds. Troop 1 then moves to tactic 3, which frees
    // tactic 1. There is no fourth troop, and nothing is left for a third. A refused step leaves
    // the earlier registrations as they were.
    std::int32_t index, tanks, tactic, refusal;
  } steps[] = {{1, 100, 1, 0},
               {2, 51, 0, Code::TooFewUnits},
               {2, 50, 1, Code::WarTroopsOverlap},
               {2, 50, 2, 0},
               {1, 100, 3, 0},
               {4, 1, 0, Code::Impossible},
               {3, 1, 0, Code::TooFewUnits}};
  for (const auto& [index, tanks, tactic, refusal] : steps) {
    const KfCorpsWarPlusSettingReq troop{
        .idx = index, .unitList = {{1, tank, tanks}}, .tactId = tactic};
    EXPECT_EQ(anna.ask(troop).refusal(), refusal) << index << " " << tanks;
  }
  // A registered troop can get another tactic while its units are away.
  server.change(anna.id, [](Player& p) { p.get<Armory>().stock.clear(); });
  // Tactic 2 still belongs to troop 2, while tactic 1 has been free since troop 1 gave it up.
  for (const auto& [tactic, refusal] : {std::pair(4, 0), {2, Code::WarTroopsOverlap}, {1, 0}})
    EXPECT_EQ(
        anna.ask(KfCorpsWarPlusSettingReq{.idx = 1, .unitList = {{1, tank, 100}}, .tactId = tactic})
            .refusal(),
        refusal);
  // So can its units be placed anew, but no others.
  for (const auto& [index, tanks, refusal] :
       {std::tuple(1, 60, 0), {1, 61, Code::TooFewUnits}, {2, 51, Code::TooFewUnits}, {2, 40, 0}})
    EXPECT_EQ(
        anna.ask(KfCorpsWarPlusSettingReq{.idx = index, .unitList = {{1, tank, tanks}}}).refusal(),
        refusal);
}

TEST_F(WarringCorps, EveryAttemptAtATechnologyCostsGoldAndOnlyTheNextLevelIsTaken) {
  open(LocalWar);
  enter(anna, LocalWar, 10);
  EXPECT_EQ(anna.ask(CorpsWarTechLearningReq{1002}).refusal(), Code::WarTechChanged);
  // The key moves on when an attempt succeeds, but gold is charged for failed ones as well. The
  // check has to be an ASSERT: if the gold ran out, the key would stay where it is and the loop
  // would not end.
  for (std::int32_t key = 1001; key <= 1010;) {
    const auto gold = goldOf(member);
    const auto refusal = member.ask(CorpsWarTechLearningReq{key}).refusal();
    ASSERT_EQ(goldOf(member), gold - warTech(LocalWar, key)->cost);
    key += refusal == 0;
  }
  // A level replaces the one before it, so the list holds the last key and not all ten.
  EXPECT_EQ(anna.heard().last<CorpsWarTechInfoRsp>().techIdList, std::vector{1010});
}

TEST_F(WarringCorps, OnlyAChiefSetsADrillAndOneAtATime) {
  EXPECT_NE(setDrill(member).refusal(), 0);
  EXPECT_EQ(setDrill(anna, firstBoss + 1).refusal(), Code::DrillLocked);
  // 1200 seconds are 20 minutes, short of the required lead of more than 30.
  EXPECT_EQ(setDrill(anna, firstBoss, 1200).refusal(), Code::DrillTooSoon);
  EXPECT_EQ(setDrill(anna).refusal(), 0);
  EXPECT_EQ(member.heard().get<CorpsBossAssemblyNotify>().bossId, firstBoss);
  EXPECT_EQ(setDrill(anna).refusal(), Code::DrillAlreadySet);

  // Nobody attacks: the escorts get away, and the drill is lost.
  server.pass(2400 + 660);
  const auto progress = anna.ask(CorpsBossActInfoReq{}).get<CorpsBossActInfoRsp>();
  EXPECT_EQ(progress.maxAmount, 12);
  EXPECT_EQ(anna.ask(YanxiDefensiveInfoReq{progress.pos})
                .get<YanxiDefensiveInfoRsp>()
                .buffList.at(0)
                .value,
            15);
  server.pass(1200);
  EXPECT_EQ(anna.heard().get<CorpsBossRewardInfoRsp>().result, 0);
  EXPECT_EQ(setDrill(anna).refusal(), Code::DrillCoolingDown);
}

TEST_F(WarringCorps, OfficialsCallToADrillOnceAMinuteAndMembersMarchOneByOne) {
  const auto pos = setDrill(anna).get<CorpsBossInfoRsp>().actBossXY;
  const auto call = frame(CorpsBossAssemblyReq{});
  // The first call was accepted, so the second within the same minute is refused. After the 2400
  // seconds below, Anna can call again.
  expectRefusals(
      {{member, call, Code::NoCorpsRight}, {anna, call, 0}, {anna, call, Code::DrillJustCalled}});
  server.pass(2400);
  server.change(anna.id, [&](Player& p) {
    p.role.dengJi = 30;  // may have several troops away
    // Puts a drill troop of Anna's on the way without a real march. The higher level keeps the
    // limit on troops from being the cause of the refusal, which must come from the drill's own
    // rule of one march at a time.
    auto& first = p.world.all<MarchingTroop>().add();
    first.roleId = p.id;
    first.kind = TROOP_YANXI;
  });
  const auto march =
      frame(marchRequest(TROOP_YANXI, pos, strongestLineUp(look(server.world(), anna.id))));
  expectRefusals({{anna, call, 0}, {anna, march, Code::DrillMarchUnderWay}});
}

TEST_F(WarringCorps, ADrillEndsWithItsCorpsAndStillPaysWhoeverFought) {
  ASSERT_EQ(setDrill(boris).refusal(), 0);
  const auto corpsId = roleAt(server.world(), boris.id).junTuanId;
  const auto rewards = [&] {
    const auto mails = anna.ask(MailInfoReq{}).get<MailInfoRsp>().mailList;
    return std::ranges::count_if(mails, [](auto& mail) { return mail.hasReward(); });
  };
  const auto before = rewards();
  // Enters one march of Anna's into the drill's record instead of having her fight. She is not in
  // the corps of Boris, so her reward depends on that record and not on membership.
  server->change([&](World& world) { world.all<Drill>().change(corpsId).marches[anna.id] = 1; });
  // Boris is the sole member, so the corps ends when he quits, and its drill with it.
  boris.ask(CorpsQuitReq{corpsId}).get<CorpsQuitRsp>();
  EXPECT_FALSE(server.world().all<Drill>().find(corpsId));
  EXPECT_EQ(rewards(), before + 1) << "she had left the corps before";
}

TEST_F(WarringCorps, MarchesWinTheDrillForAllMembers) {
  const auto pos = setDrill(anna).get<CorpsBossInfoRsp>().actBossXY;
  const auto march = [&](Phone& phone) {
    return phone
        .ask(marchRequest(TROOP_YANXI, pos, strongestLineUp(look(server.world(), phone.id))))
        .refusal();
  };
  EXPECT_EQ(march(anna), Code::DrillNotStarted);
  server.pass(2400);
  EXPECT_EQ(march(boris), Code::DrillOfOthers);
  server.pass(1);
  // Both join after the drill has begun. The helper marches once and the latecomer does not, which
  // decides who is told of the settlement below.
  Phone latecomer(server, "latecomer"), helper(server, "helper");
  for (const Phone* phone : {&latecomer, &helper})
    server.change(phone->id, [&](Player& p) {
      p.get<Armory>().stock = {{tank, 100}};
      enterCorps(p, roleAt(p.world, anna.id).junTuanId);
    });
  EXPECT_EQ(march(helper), 0);
  for (int marches = 0; marches < 5; ++marches) {
    ASSERT_EQ(march(anna), 0);
    // 95 seconds let the troop return before the next march, since a second one at the same time
    // would be refused. Five rounds take 475 seconds.
    server.pass(95);
  }
  EXPECT_TRUE(latecomer.heard().all<CorpsBossRewardInfoRsp>().empty());
  EXPECT_EQ(helper.heard().all<CorpsBossRewardInfoRsp>().size(), 1);
  // The member never marched but was in the corps when the drill began, and so takes part in the
  // win. A result of 1 is a win, 0 a loss.
  const auto settlement = member.heard().get<CorpsBossRewardInfoRsp>();
  EXPECT_EQ(settlement.result, 1);
  EXPECT_EQ(settlement.lvChanged, 1);
  // In the first round the login announces the reward and the claim succeeds; in the second
  // nothing is announced and the claim is refused.
  for (const std::size_t unclaimed : {1, 0}) {
    const auto told = member.ask(PlayerLoginReq{member.id}).all<CorpsBossRewardInfoRsp>();
    EXPECT_EQ(told.size(), unclaimed);
    EXPECT_EQ(member.ask(CorpsBossRewardReq{}).refusal(), unclaimed ? 0 : Code::WarNoReward);
  }
}

}  // namespace
}  // namespace server
