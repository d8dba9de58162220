/*
 * Plays the army war from the forming of squads to the last reward against a server in the test
 * process. Phones act as players: they send requests and read either the direct answer, a refusal
 * code or what the server sent them unasked. The fixture moves the event with a stage command,
 * while the tests about sessions and downtime let the clock run instead. Within a test the phones
 * share one world, so the order of requests matters, and many checks rest on what an earlier one
 * left behind.
 */
#include "kite/message/army_war/army_war.h"
#include "kite/message/chat/chat.h"
#include "kite/message/corps/congress.h"
#include "kite/message/service/cheat.h"
#include "kite/message/service/mail.h"
#include "kite/message/war/conquest.h"
#include "kite/message/war/event_state.h"
#include "kite/rule/army_war/army_war.h"
#include "kite/rule/bag/item.h"
#include "server/arena/ladder.h"
#include "server/armory/armory.h"
#include "server/army_war/battles.h"
#include "server/attempts.h"
#include "server/bag/bag.h"
#include "server/stand_ins.h"

namespace server {
namespace {

// The one kind of unit in these tests; its stock is what the troops compete for.
constexpr std::int32_t tank = 11010001;

struct ArmyWar : testing::Test {
  // Both players get the same means, but only Anna joins the arena. That difference lets her found
  // a squad while Boris is refused.
  ArmyWar() {
    for (Phone* phone : {&anna, &boris}) {
      server.change(phone->id, [&](Player& p) {
        p.role.jueSeMing = phone == &anna ? "Anna" : "Boris";
        p.role.daiBing = 5000;
        p.get<Armory>().stock = {{tank, 30000}};
        give(p, GameDef::ITEM_GOLD, 1000);
        if (phone == &anna) joinArena(p);
      });
    }
    stage("0");
  }
  // The first digit is the state of the event, and an optional second number picks a step within
  // it. Reading heard() and dropping the result empties both phones, so later checks see what came
  // after the change.
  void stage(const std::string& wanted) {
    server.change(anna.id, [&](Player& p) { runCommand(p, "stage armyWar " + wanted); });
    for (Phone* phone : {&anna, &boris}) phone->heard();
  }
  // Looks into the world directly, so reading the purse sends no request.
  std::int64_t goldOf(const Phone& phone) { return roleAt(server.world(), phone.id).jinBi; }
  // Asks as the player would, so the tests see the squad through the answer and not through the
  // stored data.
  static ArmyWarZuDuiInfoRsp squadOf(Phone& phone) {
    return phone.ask(ArmyWarZuDuiInfoReq{}).get<ArmyWarZuDuiInfoRsp>();
  }

  // The server must stay declared before the phones: they are built with it and, as members are
  // destroyed in reverse order, are gone before it is.
  LocalServer server;
  Phone anna{server, "anna"}, boris{server, "boris"};
};

TEST_F(ArmyWar, SquadsFormOnlyInTheirStageAndEndWithTheirLeader) {
  EXPECT_EQ(anna.ask(ArmyWarBackTeamReq{}).refusal(), Code::SquadStageOver);
  stage("2");
  EXPECT_EQ(boris.ask(ArmyWarBackTeamReq{}).refusal(), Code::MayNotLeadSquad);
  anna.ask(ArmyWarBackTeamReq{}).get<ArmyWarBackTeamRsp>();
  EXPECT_EQ(anna.ask(ArmyWarBackTeamReq{}).refusal(), Code::AlreadyInSquad);
  const auto id = squadOf(anna).id;
  EXPECT_EQ(boris.ask(ArmyWarDuiLieReq{id}).refusal(), Code::NotInSquad) << "rivals may not see it";

  const ArmyWarProcessApplyReq accept{boris.id, AcceptSquadApplicant};
  // Boris has not applied yet, so a leader cannot pull him in by accepting him.
  EXPECT_EQ(anna.ask(accept).refusal(), Code::ApplicationGone);
  // Id 0 applies to squads at large instead of one; here Anna's is the only one there.
  boris.ask(ArmyWarJoinReq{0}).get<ArmyWarJoinRsp>();
  EXPECT_EQ(squadOf(boris).list.at(0).value1, 1);
  EXPECT_EQ(anna.heard().get<ArmyWarApplyListRsp>().list.at(0).name, "Boris");
  anna.ask(accept).get<ArmyWarProcessApplyRsp>();
  // Boris learns of his admission without asking, from the squad information that is sent to him.
  EXPECT_EQ(boris.heard().last<ArmyWarZuDuiInfoRsp>().id, id);
  anna.ask(ArmyWarTeamRenameReq{id, "Herons"}).get<ArmyWarTeamRenameRsp>();
  EXPECT_EQ(boris.heard().get<ArmyWarZuDuiInfoRsp>().teamName, "Herons");
  for (const auto refusal : {boris.ask(ArmyWarKickOutReq{anna.id}).refusal(),
                             boris.ask(ArmyWarSaveFormationReq{{1}}).refusal(),
                             boris.ask(ArmyWarTeamRenameReq{id, "Mine"}).refusal(),
                             boris.ask(ArmyWarSettingLimitReq{id}).refusal()})
    EXPECT_EQ(refusal, Code::NotSquadLeader);

  // When the leader leaves, the squad ends for its members too: Boris is told he is in none, and
  // the old id leads nowhere.
  anna.ask(ArmyWarExitReq{}).get<ArmyWarExitRsp>();
  EXPECT_EQ(boris.heard().last<ArmyWarZuDuiInfoRsp>().isIn, 0);
  EXPECT_EQ(boris.ask(ArmyWarJoinReq{id}).refusal(), Code::SquadGone);

  // Whoever meets the limits joins at once; an invitation goes before both.
  anna.ask(ArmyWarBackTeamReq{});
  const auto next = squadOf(anna).id;
  anna.ask(ArmyWarSettingLimitReq{next, SquadByLimits}).get<ArmyWarSettingLimitRsp>();
  EXPECT_EQ(boris.heard().last<ArmyWarZuDuiInfoRsp>().list.at(0).value3, 1);
  anna.ask(ArmyWarSettingLimitReq{next, SquadByLimits, 50}).get<ArmyWarSettingLimitRsp>();
  // The cast gives both values one type, which a braced list in a range-for needs. With a limit of
  // 50, neither the direct way nor the application to squads at large gets Boris in.
  for (const auto squad : {next, std::int64_t(0)})
    EXPECT_EQ(boris.ask(ArmyWarJoinReq{squad}).refusal(), Code::SquadLimitsUnmet);
  anna.ask(ArmyWarInviteTeamReq{0, boris.id}).get<ArmyWarInviteTeamRsp>();
  boris.ask(ArmyWarJoinReq{next}).get<ArmyWarJoinRsp>();
  EXPECT_EQ(squadOf(boris).id, next);

  // Without the limit Boris would join at once again, so it must be the removal that turns his
  // next request into a mere application.
  anna.ask(ArmyWarSettingLimitReq{next, SquadByLimits}).get<ArmyWarSettingLimitRsp>();
  anna.ask(ArmyWarKickOutReq{boris.id}).get<ArmyWarKickOutRsp>();
  boris.ask(ArmyWarJoinReq{next}).get<ArmyWarJoinRsp>();
  EXPECT_EQ(squadOf(boris).isIn, 0) << "whom the leader has removed needs approval";
  stage("3");
  // Boris is in no squad at this point, yet the refusal names the stage: that check goes before
  // the one for membership.
  EXPECT_EQ(boris.ask(ArmyWarExitReq{}).refusal(), Code::SquadStageOver);
}

TEST_F(ArmyWar, ApplicantsReadThatASquadHasEndedWithoutThem) {
  stage("2");
  anna.ask(ArmyWarBackTeamReq{}).get<ArmyWarBackTeamRsp>();
  boris.ask(ArmyWarJoinReq{0}).get<ArmyWarJoinRsp>();
  // Empties the phone, so the mail found below can only have come after the squad ended.
  boris.heard();
  anna.ask(ArmyWarExitReq{}).get<ArmyWarExitRsp>();
  constexpr std::int32_t disbandedMail = 1805;
  EXPECT_EQ(boris.heard().get<MailInfoNotify>().mailList.at(0).cfgId, disbandedMail);
}

TEST_F(ArmyWar, AStandInWhomALeaderHasDeclinedLeavesRoomForOthers) {
  server->change([](World& world) { populate(world); });
  stage("2");
  anna.ask(ArmyWarBackTeamReq{}).get<ArmyWarBackTeamRsp>();
  const auto apply = [&] {
    return anna.cheat("habit applyToSquad").get<ArmyWarApplyListRsp>().list.at(0).roleId;
  };
  const auto first = apply();
  anna.ask(ArmyWarProcessApplyReq{first, RefuseSquadApplicant}).get<ArmyWarProcessApplyRsp>();
  EXPECT_NE(apply(), first);
}

TEST_F(ArmyWar, ALeaderDecidesAboutNoOtherSquad) {
  Phone clara(server, "clara"), dora(server, "dora"), foreigner(server, "foreigner");
  server.change(clara.id, joinArena);
  // Puts this player on another server, for which Anna's squad must not exist and whom she cannot
  // invite.
  server.change(foreigner.id, [](Player& p) { p.get<Residence>().server = 2; });
  stage("2");
  for (Phone* leader : {&anna, &clara}) leader->ask(ArmyWarBackTeamReq{}).get<ArmyWarBackTeamRsp>();
  const auto first = squadOf(anna).id;
  const auto accept = [](const Phone& phone) {
    return frame(ArmyWarProcessApplyReq{phone.id, AcceptSquadApplicant});
  };
  const auto join = frame(ArmyWarJoinReq{first});
  const auto remove = [](const Phone& phone) { return frame(ArmyWarKickOutReq{phone.id}); };
  const auto invite = [](const Phone& phone) { return frame(ArmyWarInviteTeamReq{0, phone.id}); };
  // The rows run in order and build on each other; 0 stands for a request that is accepted.
  // Boris's application to the first squad cannot be accepted by Clara, but can by Anna. Dora then
  // applies to squads at large, so both leaders may decide about her, and Clara does so in the
  // last row.
  expectRefusals(
      {{boris, join, 0},
       {clara, accept(boris), Code::ApplicationGone},
       {anna, accept(boris), 0},
       {dora, frame(ArmyWarJoinReq{}), 0},
       {boris, accept(dora), Code::NotSquadLeader},
       {boris, invite(dora), Code::NotSquadLeader},
       {clara, remove(boris), Code::NotInSquad},
       {clara, remove(anna), Code::NotInSquad},
       {anna, remove(anna), Code::NotInSquad},
       {clara, invite(boris), Code::AlreadyInSquad},
       {clara, join, Code::AlreadyInSquad},
       {clara, frame(ArmyWarTeamRenameReq{0, squadOf(anna).teamName}), Code::SquadNameTaken},
       {clara, frame(ArmyWarFormationInfoReq{anna.id * 10 + 1, first}), Code::NotInSquad},
       {anna, frame(ArmyWarFormationInfoReq{clara.id * 10 + 1, first}), Code::NotInSquad},
       {foreigner, join, Code::SquadGone},
       {anna, invite(foreigner), Code::NoSuchCitizen},
       {clara, accept(dora), 0}});
  // Dora's entry into Clara's squad also withdraws her application to Anna, which is why accepting
  // her next fails.
  EXPECT_TRUE(anna.heard().last<ArmyWarApplyListRsp>().list.empty());
  expectRefusals({{anna, accept(dora), Code::ApplicationGone},
                  {dora, frame(ArmyWarExitReq{}), 0},
                  {dora, join, 0}});
  // Dora's new application is waiting, but Boris is a plain member and gets an empty list.
  EXPECT_TRUE(boris.ask(ArmyWarApplyListReq{}).get<ArmyWarApplyListRsp>().list.empty());
  server->change([&](World& world) {
    populateBy(world, squadSize - 2);
    for (int each = 0; each < squadSize - 2; ++each)
      world.all<WarSquad>().change(first).members.push_back(firstStandInId + each);
  });
  // A full squad refuses Dora but keeps her application: once Boris has left, the same request
  // succeeds.
  expectRefusals({{anna, accept(dora), Code::SquadFull},
                  {anna, invite(clara), Code::AlreadyInSquad},
                  {boris, frame(ArmyWarExitReq{}), 0},
                  {anna, accept(dora), 0}});
  stage("3");
  expectRefusals({{anna, remove(dora), Code::SquadStageOver},
                  {anna, invite(boris), Code::SquadStageOver},
                  {anna, accept(boris), Code::SquadStageOver},
                  {boris, join, Code::SquadStageOver}});
  clara.heard();
  // Dora took the seat of Boris, so the number is still squadSize, and the requests refused in
  // stage 3 have changed nothing. Clara is alone again since Dora left.
  EXPECT_EQ(squadOf(anna).memberList.size(), std::size_t(squadSize));
  EXPECT_EQ(squadOf(clara).memberList.size(), 1u);
}

TEST_F(ArmyWar, TroopsShareNothingAndFightInTheOrderOfTheLeader) {
  stage("2");
  anna.ask(ArmyWarBackTeamReq{});
  const auto id = squadOf(anna).id;
  // A troop's key is the player's id times ten plus its index, so the last digit tells which troop
  // stands in that place of the line-up.
  const auto keys = [&] {
    std::vector<std::int64_t> all;
    for (const auto& slot : anna.ask(ArmyWarDuiLieReq{id}).get<ArmyWarDuiLieRsp>().list)
      all.push_back(slot.time % 10);
    return all;
  };
  EXPECT_EQ(keys(), std::vector<std::int64_t>{1}) << "the strongest troop goes until one is set";
  // Puts the given number of tanks into one troop and returns the refusal code, 0 if it was
  // accepted.
  const auto set = [&](std::int32_t index, std::int64_t tanks, int growth = PlacedByHand) {
    return anna
        .ask(
            ConquestArmyModifyReq{.unitList = {{1, tank, tanks}}, .index = index, .growth = growth})
        .refusal();
  };
  // Of 150 tanks the first troop takes 100. The second may then have 50 but not 51, and after that
  // not a single tank is left for another.
  server.change(anna.id, [](Player& p) { p.get<Armory>().stock[tank] = 150; });
  EXPECT_EQ(set(1, 100), 0);
  EXPECT_NE(set(2, 51), 0);
  EXPECT_EQ(set(2, 50), 0);
  EXPECT_NE(set(4, 1), 0);
  const auto first = anna.id * 10 + 1, second = anna.id * 10 + 2;
  // Saves the second troop ahead of the first; the line-up must keep this order and not sort by
  // index.
  anna.ask(ArmyWarSaveFormationReq{{second, first}}).get<ArmyWarSaveFormationRsp>();
  EXPECT_EQ(keys(), (std::vector<std::int64_t>{2, 1}));
  // A stored troop keeps its units, also those that are lost since.
  server.change(anna.id, [](Player& p) { p.get<Armory>().stock[tank] = 100; });
  EXPECT_EQ(keys(), (std::vector<std::int64_t>{2, 1}));
  // A troop that grows with the army leaves the player free to change the others.
  for (const auto index : {1, 2}) EXPECT_EQ(set(index, 50, GrowsWithArmy), 0);
  // The troops hold 50 each of the 100 tanks. Setting the first to 80 by hand is allowed because
  // the second gives way and shrinks to 100 - 80 = 20.
  EXPECT_EQ(set(1, 80), 0);
  const auto troops = anna.ask(ConquestArmyInfoReq{}).get<ConquestArmyInfoRsp>();
  ASSERT_EQ(troops.unitList2.size(), 1);
  EXPECT_EQ(troops.unitList2[0].amount, 20);
  stage("3");
  EXPECT_EQ(anna.ask(ArmyWarSaveFormationReq{{first}}).refusal(), Code::LineUpLocked);
}

TEST_F(ArmyWar, IsFoughtToTheEndAndPaysEachBetAndRewardOnce) {
  server->change([](World& world) { populate(world); });
  stage("2");
  anna.ask(ArmyWarBackTeamReq{});
  stage("4 1");
  // The squad has been given a segment by now; the reward at the end depends on it.
  const auto segment = squadOf(anna).index;
  ASSERT_GE(segment, 1);

  stage("5 1");
  const auto open = anna.ask(ArmyWarFlowerListReq{1}).get<ArmyWarFlowerListRsp>().infoList;
  ASSERT_EQ(open.size(), 4);
  const auto sheet = anna.ask(ArmyWarFlowerInfoReq{1, open[0].result}).get<ArmyWarFlowerInfoRsp>();
  const auto gold = goldOf(anna);
  const auto other = anna.ask(ArmyWarFlowerInfoReq{1, open[1].result}).get<ArmyWarFlowerInfoRsp>();
  // The squad exists but fights in another match, so a bet on it in this battle is refused.
  EXPECT_EQ(anna.ask(ArmyWarBetReq{1, sheet.batId, other.atkId, GoldBet}).refusal(),
            Code::Impossible);
  // One bet for gold on each side makes sure that one of them wins. The second is dearer than the
  // first, and the order matters for the sums below: the attacker has bet 0, the defender bet 1.
  for (const auto squad : {sheet.atkId, sheet.defId})
    anna.ask(ArmyWarBetReq{1, sheet.batId, squad, GoldBet}).get<ArmyWarBetRsp>();
  EXPECT_EQ(goldOf(anna), gold - paidBet(0).cost - paidBet(1).cost);
  EXPECT_LT(paidBet(0).cost, paidBet(1).cost);
  // The free bet goes to the attacker as well and is counted apart from those for gold; there is
  // just one for this match.
  anna.ask(ArmyWarBetReq{1, sheet.batId, sheet.atkId, FreeBet}).get<ArmyWarBetRsp>();
  EXPECT_EQ(anna.ask(ArmyWarBetReq{1, sheet.batId, sheet.atkId, FreeBet}).refusal(),
            Code::NoBetsLeft);
  const auto betOn = anna.ask(ArmyWarFlowerListReq{1}).get<ArmyWarFlowerListRsp>().infoList;
  EXPECT_EQ(betOn[0].status, open[0].status) << "there is a third bet for gold";
  // The match has not been fought, so there is nothing to collect yet.
  EXPECT_EQ(anna.ask(ArmyWarBetRewardReq{}).refusal(), Code::NoSquadReward);

  stage("5 3");
  EXPECT_EQ(anna.ask(ArmyWarBetReq{1, sheet.batId, sheet.atkId, GoldBet}).refusal(),
            Code::BettingClosed);
  // Bets are paid out in the points of the conquest store, not in gold.
  const auto points = [&] {
    return anna.ask(ConquestStoreInfoReq{}).get<ConquestStoreInfoRsp>().score;
  };
  const bool attackerWon = battleWith(server.world(), sheet.batId).match->winner == sheet.atkId;
  // The outcome is read from the world, as the test cannot know it beforehand. If the attacker
  // won, the first bet for gold and the free one count, otherwise the second bet for gold.
  const auto won =
      attackerWon ? paidBet(0).count + armyWarSettings().freexianhua.count : paidBet(1).count;
  const auto before = points();
  anna.ask(ArmyWarBetRewardReq{}).get<ArmyWarBetRewardRsp>();
  EXPECT_EQ(anna.ask(ArmyWarBetRewardReq{}).refusal(), Code::NoSquadReward);
  // A winning bet pays twice its count, and the refused second claim has added nothing.
  EXPECT_EQ(points(), before + 2 * won);

  // The next victory pays for itself alone.
  stage("5 5");
  const auto matches = anna.ask(ArmyWarFlowerListReq{1}).get<ArmyWarFlowerListRsp>().infoList;
  // Status 1 marks a match that still takes bets. The list needs a name of its own, because the
  // iterator found here points into it.
  const auto next = std::ranges::find(matches, 1, &ArmyWarFlowerRow::status);
  ASSERT_NE(next, matches.end());
  const auto later = anna.ask(ArmyWarFlowerInfoReq{1, next->result}).get<ArmyWarFlowerInfoRsp>();
  for (const auto squad : {later.atkId, later.defId})
    anna.ask(ArmyWarBetReq{1, later.batId, squad, GoldBet}).get<ArmyWarBetRsp>();
  stage("5 7");
  const auto between = points();
  anna.ask(ArmyWarBetRewardReq{}).get<ArmyWarBetRewardRsp>();
  const auto winner = battleWith(server.world(), later.batId).match->winner;
  // The steps of the price start anew with this match, so its bets are again 0 and 1. Had the
  // earlier win been paid a second time, the sum would be too high.
  EXPECT_EQ(points(), between + 2 * paidBet(winner == later.atkId ? 0 : 1).count);

  stage("6");
  for (std::int32_t each = 1; each <= armyWarSegments; ++each) {
    const auto& cup = cupOf(server.world(), FinalsBattle, each)->cup;
    // Fourteen matches suit eight sides that go out at their second defeat. An unbeaten champion
    // leaves two defeats to each of the other seven, 7 * 2 = 14. A champion with one defeat leaves
    // one to the other finalist and two to the remaining six, 1 + 1 + 12 = 14.
    EXPECT_EQ(cup.matches.size(), 14);
    std::map<std::int64_t, int> defeats;
    // Indexing the map creates missing entries with 0, so an unbeaten champion can be looked up
    // below like the others.
    for (const Match& match : cup.matches) ++defeats[match.loser()];
    const auto champion = findMatch(cup, championCell)->winner;
    for (const Side& side : cup.sides) {
      const int most = side.id == champion ? 1 : 2;
      EXPECT_LE(defeats[side.id], most);
      EXPECT_GE(defeats[side.id], side.id == champion ? 0 : 1);
    }
    EXPECT_EQ(finalsOrder(server.world(), each).front(), champion);
  }
  const auto result = anna.ask(ArmyWarJieSuanInfoReq{}).get<ArmyWarJieSuanInfoRsp>();
  EXPECT_EQ(result.index, segment);
  // State 1 means that the reward is there to be claimed.
  EXPECT_EQ(result.state, 1);
  const auto reward = armyWarReward(segment, result.rank, 1);
  const auto purse = goldOf(anna);
  anna.ask(ArmyWarJieSuanCollectReq{}).get<ArmyWarJieSuanCollectRsp>();
  // Compares with the first item of the reward alone, so a larger gain is fine too.
  EXPECT_GE(goldOf(anna), purse + reward.at(0).count);
  EXPECT_EQ(anna.ask(ArmyWarJieSuanCollectReq{}).refusal(), Code::SquadRewardClaimed);
  EXPECT_EQ(boris.ask(ArmyWarJieSuanCollectReq{}).refusal(), Code::NoSquadReward);

  stage("0");
  // A new war has to begin before this can be checked: squads and bets of the finished one must
  // not reach into it.
  stage("2");
  EXPECT_EQ(squadOf(anna).isIn, 0) << "nothing of the last war is left";
  EXPECT_TRUE(anna.ask(ArmyWarBetInfoReq{}).get<ArmyWarBetInfoRsp>().betList.empty());
}

TEST_F(ArmyWar, TakesNoMoreBetsThanItOffersAndNoneFromBeginners) {
  server->change([](World& world) { populate(world); });
  stage("5 1");
  const auto match =
      anna.ask(ArmyWarFlowerListReq{1}).get<ArmyWarFlowerListRsp>().infoList.at(0).result;
  const auto squad = anna.ask(ArmyWarFlowerInfoReq{1, match}).get<ArmyWarFlowerInfoRsp>().atkId;
  const auto bet = [&](std::int32_t cost) { return frame(ArmyWarBetReq{1, match, squad, cost}); };
  // One level below the required one, so the check is made right at the limit.
  server.change(boris.id, [](Player& p) { p.role.dengJi = armyWarSettings().xianhualv - 1; });
  expectRefusals({{boris, bet(FreeBet), Code::LevelTooLow}});
  // The table has one entry for each bet for gold that a match offers. All of them succeed, and
  // the one after the last is refused.
  for (std::size_t paid = 0; paid < armyWarSettings().xianhuaJinbi.size(); ++paid)
    expectRefusals({{anna, bet(GoldBet), 0}});
  expectRefusals({{anna, bet(GoldBet), Code::NoBetsLeft}});
}

TEST_F(ArmyWar, ASessionOfTheFinalsTakesBetsUntilItsNewsArrives) {
  server->change([](World& world) { populate(world); });
  stage("5 1");
  const auto isOpen = [&](std::int64_t match) {
    const auto list = anna.ask(ArmyWarFlowerListReq{1}).get<ArmyWarFlowerListRsp>().infoList;
    return std::ranges::find(list, match, &ArmyWarFlowerRow::result)->status != 0;
  };
  for (const std::int32_t cell : {1, 3}) {  // in the first and the second session
    // Builds the id of a match from its cup and its cell, the same number that the list carries as
    // result.
    const auto match = cupId(FinalsBattle, 1) * Battle::ofOneCup + cell;
    const auto time = anna.ask(ArmyWarFlowerInfoReq{1, match}).get<ArmyWarFlowerInfoRsp>().time;
    // Stops one second before the match is due: with a time of 1000 and a clock at 400, 599
    // seconds pass. The single second after that must both close the bets and bring the notice.
    server.pass(double(time) - 1 - server.clock.seconds());
    EXPECT_TRUE(isOpen(match));
    server.pass(1);
    EXPECT_EQ(anna.heard().all<KfzStateNotify>().size(), 1) << "so windows ask for the result";
    EXPECT_FALSE(isOpen(match));
  }
}

TEST_F(ArmyWar, GoesOnByTheCalendarWhileTheServerIsOff) {
  server->change([](World& world) { populate(world); });
  stage("2");
  anna.ask(ArmyWarBackTeamReq{}).get<ArmyWarBackTeamRsp>();
  const auto over = [&] { return stageBegins(server.world(), armyWarEvent, ArmyWarOver); };
  // The server is off until one hour before the war ends, so it has to catch up on the stages it
  // slept through when it starts.
  server.restart(over() - server.clock.seconds() - 3600);  // between two sessions of the finals
  EXPECT_EQ(armyWarStage(server.world()).state, ArmyWarFinals);
  // Together 3700 seconds, 100 more than remain. After the first two steps 800 seconds are still
  // left, so the third crosses the end.
  for (const double rest : {1800.0, 1000.0, 900.0}) server.pass(rest);
  EXPECT_EQ(armyWarStage(server.world()).state, ArmyWarOver);
  Phone again(server, "anna");
  const auto result = again.ask(ArmyWarJieSuanInfoReq{}).get<ArmyWarJieSuanInfoRsp>();
  EXPECT_EQ(result.state, 1);
  EXPECT_NE(result.winName, "");
  const auto battle = again.ask(ArmyWarReportReq{}).get<ArmyWarReportRsp>();
  EXPECT_FALSE(battle.infoList.empty()) << "the duels of the selection are kept";
}

TEST_F(ArmyWar, ALoginInAnyStageIsToldThatStageOnce) {
  for (const auto* wanted : {"1", "2", "3", "4 1", "4 3", "5 1", "5 8", "6", "0"}) {
    server.change(boris.id,
                  [&](Player& p) { runCommand(p, std::string("stage armyWar ") + wanted); });
    // This phone gets no name and logs in by hand, so the messages that answer the login can be
    // counted.
    Phone again(server);
    again.ask(FetchRoleListReq{"anna"});
    auto told = again.ask(PlayerLoginReq{anna.id}).all<KfzStateNotify>();
    std::erase_if(told, [](auto& notice) { return notice.id != KfzEvent::ArmyWar; });
    ASSERT_EQ(told.size(), 1) << wanted;
    // The first character is the state, so 4 1 and 4 3 must both be announced as 4.
    EXPECT_EQ(told[0].state, wanted[0] - '0');
    EXPECT_EQ(told[0].subState, isLineUpOpen(told[0].state));
  }
}

TEST_F(ArmyWar, GoesOnWithFewSquadsOrNone) {
  for (const bool hasSquad : {false, true}) {
    stage("2");
    if (hasSquad) anna.ask(ArmyWarBackTeamReq{}).get<ArmyWarBackTeamRsp>();
    stage("5 4");
    // Goes one below and one above the valid segments on purpose: these requests must get an
    // answer too.
    for (std::int32_t each = 0; each <= armyWarSegments + 1; ++each) {
      anna.ask(ArmyWarMatchListReq{each}).get<ArmyWarMatchListRsp>();
      anna.ask(ArmyWarSegmentInfoReq{each}).get<ArmyWarSegmentInfoRsp>();
      anna.ask(ArmyWarFlowerListReq{each}).get<ArmyWarFlowerListRsp>();
    }
    stage("6");
    const auto result = anna.ask(ArmyWarJieSuanInfoReq{}).get<ArmyWarJieSuanInfoRsp>();
    // The bool is compared as a number: rank 0 without a squad, rank 1 for the only one.
    EXPECT_EQ(result.rank, hasSquad);
    EXPECT_EQ(anna.ask(ConquestStoreInfoReq{}).get<ConquestStoreInfoRsp>().score > 0, hasSquad)
        << "a round without an opponent is won";
    // Ends the war with Anna's reward unclaimed, which the check after the loop relies on.
    stage("0");
  }
  EXPECT_FALSE(anna.ask(MailInfoReq{}).get<MailInfoRsp>().mailList.empty())
      << "what was not claimed comes by mail";
}

}  // namespace
}  // namespace server
