/*
 * Runs peak wars on a local server with two small corps and checks marches, points, winners and
 * rewards. The fixture founds the corps, a stage command moves the war on, and passing time lets
 * troops travel and points grow. Tests then read the outcome through a phone's requests or
 * straight from the world. The order counts: corps must exist before the draw, and a march is
 * accepted only while the battles are being fought.
 */
#include "server/war/peak_war.h"

#include "kite/message/service/mail.h"
#include "kite/message/war/event_state.h"
#include "kite/message/war/rewards.h"
#include "kite/rule/world/map_events.h"
#include "server/armory/armory.h"
#include "server/attempts.h"
#include "server/days.h"
#include "server/phone.h"
#include "server/troop/formations.h"
#include "server/world/map.h"
#include "server/world/marches.h"

namespace server {
namespace {

using namespace GameDef;

constexpr std::int32_t heavyTank = 11010004, victoryMail = 1731;
constexpr std::int32_t westBattery = WorldUtil::tileToNum(5, 5);

// Anna and Boris lead the only two corps, so they meet in the first round, which is the last.
struct PeakWar : testing::Test {
  // The server is declared before the phones because members are built in this order and each
  // phone needs it.
  LocalServer server;
  Phone anna{server, "anna"}, boris{server, "boris"};

  // Both sides start equal, with level 30 and 600 tanks. The corps are founded before the stage
  // command, and Boris's deeds are entered after it.
  PeakWar() {
    for (auto [phone, name] : {std::pair{&anna, "Anna"}, std::pair{&boris, "Boris"}}) {
      server.change(phone->id, [&](Player& p) {
        p.role.jueSeMing = name;
        runCommand(p, "setLevel 30");
        p.get<Armory>().stock = {{heavyTank, 600}};
        foundCorps(p, name);
      });
    }
    server.pass(60);
    stage("1 in");
    server.change(boris.id, [](Player& p) { runCommand(p, "deed DuelWon 5"); });
  }
  // The command runs as Anna but moves the war for the whole server, Boris included.
  void stage(const std::string& where) {
    server.change(anna.id, [&](Player& p) { runCommand(p, "stage peakWar " + where); });
  }
  // Returns the refusal code, where 0 means that the march was accepted. The line-up is taken from
  // the stock at the time of the call, so units that are still away cannot march again.
  std::int32_t march(Phone& phone, std::int32_t battle) {
    auto request =
        marchRequest(TROOP_JUDIAN, westBattery, strongestLineUp(look(server.world(), phone.id)));
    request.mapId = battle;
    phone.heard();
    return phone.ask(request).refusal();
  }
  // Counts the units at home. Those on the march are missing from the stock, which is how the
  // tests see that a troop is away.
  std::int64_t unitsOf(const Phone& phone) {
    return look(server.world(), phone.id).get<Armory>().stock.at(heavyTank);
  }
};

TEST_F(PeakWar, HoldingAStrongholdWinsTheBattleAndEverybodyComesHome) {
  stage("3 1");
  const auto battle = peakBattleOf(server.world(), anna.id);
  ASSERT_EQ(battle, firstPeakBattle);
  EXPECT_EQ(march(anna, battle), Code::PeakWarNotFighting);
  stage("4 1");
  ASSERT_EQ(march(anna, battle), 0);
  // Asks anew at each call, so that the scores before and after a wait can be compared.
  const auto pair = [&] {
    const auto table = boris.ask(PeakWarMatchTableReq{}).get<PeakWarMatchTableRsp>();
    return table.matchTable.at(0).matchingPairs.at(0);
  };
  server.pass(300);  // it has arrived
  const auto before = pair().first.score + pair().second.score;
  // No march is sent in these 600 seconds, so any gain must come from holding the stronghold.
  server.pass(600);
  EXPECT_GT(pair().first.score + pair().second.score, before) << "nothing has changed hands since";
  EXPECT_EQ(unitsOf(anna), 0);

  stage("6");
  EXPECT_EQ(pair().winner, roleAt(server.world(), anna.id).junTuanId);
  EXPECT_EQ(anna.ask(PeakWarFinalsRewardsInfoReq{}).get<PeakWarFinalsRewardsInfoRsp>().corpsType, 1)
      << "the only battle was the final";
  EXPECT_FALSE(basePos(look(server.world(), anna.id), battle));
  server.pass(900);
  // The 900 seconds cover the way home. Fewer than 100 of the 600 units may be missing after the
  // fight.
  EXPECT_GT(unitsOf(anna), 500);
  const auto mails = anna.ask(MailInfoReq{}).get<MailInfoRsp>().mailList;
  EXPECT_EQ(std::ranges::count(mails, victoryMail, &MailRecord::cfgId), 1)
      << "two more rounds have passed without a match";
}

TEST_F(PeakWar, MarchesAndRelocationsEndWithWhatABattleAllows) {
  const auto allowed = settingsOf<DFDJcommonCfg>();
  stage("4 1");
  for (int marches = 0; marches < allowed.energy; ++marches) {
    ASSERT_EQ(march(anna, firstPeakBattle), 0);
    // Bringing the troop home makes its units available for the next march but must not give back
    // the energy, or the refusal after the loop would not come.
    server.change(anna.id, [](Player& p) { bringHome(p, firstPeakBattle); });
  }
  EXPECT_EQ(march(anna, firstPeakBattle), Code::PeakWarNoEnergy);

  // A function and not a fixed frame, because each relocation takes a tile and the next one has to
  // look for another that is free.
  const auto move = [&] {
    return frame(
        BaseRelocateReq{freeTileNear(server.world(), firstPeakBattle, WorldUtil::tileToNum(11, 12)),
                        0, firstPeakBattle});
  };
  for (int moves = 0; moves < allowed.moves; ++moves) expectRefusals({{anna, move(), 0}});
  Phone clara(server, "clara");
  // All three frames are built before the first is sent. Anna's refused move leaves the tile free,
  // so Boris can still take it. Clara belongs to no corps and thus to no battle.
  expectRefusals({{anna, move(), Code::PeakWarNoMoves},
                  {boris, move(), 0},
                  {clara, frame(PeakWarSpecialEnergyBuyReq{}), Code::PeakWarNotInBattle}});
}

TEST_F(PeakWar, WhoLeavesTheCorpsInBattleGetsTheTroopsBack) {
  stage("4 1");
  ASSERT_EQ(march(anna, firstPeakBattle), 0);
  // Clears what was heard earlier, so that the last notice below is the one caused by leaving.
  anna.heard();
  server.change(anna.id, leaveCorps);
  EXPECT_EQ(anna.heard().last<KfzStateNotify>().subState, 0);
  EXPECT_FALSE(basePos(look(server.world(), anna.id), firstPeakBattle));
  server.pass(900);
  // No time passes between the march and the departure, so the troop has not fought and all 600
  // units return.
  EXPECT_EQ(unitsOf(anna), 600);
}

TEST_F(PeakWar, ACorpsThatDisbandsHoldsAndWinsNothingMore) {
  stage("4 1");
  ASSERT_EQ(march(anna, firstPeakBattle), 0);
  server.pass(300);
  server.pass(300);
  // Anna is the only member, so her leaving dissolves the corps.
  server.change(anna.id, leaveCorps);
  const auto scores = boris.ask(PeakWarScoreReq{firstPeakBattle}).get<PeakWarScoreNotfiy>();
  EXPECT_GT(scores.score1 + scores.score2, 0);
  // The points that were earned remain, but neither side gains more. Boris has sent no troop and
  // still wins below, since no other corps is left.
  EXPECT_EQ(scores.rate1 + scores.rate2, 0);
  stage("6");
  const auto table = boris.ask(PeakWarMatchTableReq{}).get<PeakWarMatchTableRsp>();
  EXPECT_EQ(table.matchTable.at(0).matchingPairs.at(0).winner,
            roleAt(server.world(), boris.id).junTuanId);
}

TEST_F(PeakWar, TheSlightestLeadWinsAlsoForWhoeverHoldsAStrongholdWithoutABattle) {
  server.change(anna.id, [](Player& p) { p.get<Armory>().stock = {{heavyTank, 30}}; });
  stage("4 1");
  const auto changeBattle = [&](const std::function<void(PeakBattle&)>& change) {
    server->change([&](World& world) { change(world.all<PeakBattle>().change(firstPeakBattle)); });
  };
  // Without guards the stronghold falls to the 30 tanks with no fight, which gives Anna's side a
  // holder who has not battled.
  changeBattle([](PeakBattle& battle) { battle.guards[westBattery] = {}; });
  ASSERT_EQ(march(anna, firstPeakBattle), 0);
  server.pass(300);
  const auto own = roleAt(server.world(), anna.id).junTuanId;
  Phone dora(server, "dora");
  server.change(dora.id, [&](Player& p) {
    runCommand(p, "setLevel 30");
    p.get<Armory>().stock = {{heavyTank, 30}};
    enterCorps(p, own);
  });
  // Dora joined after the battle had begun, so she enters its scene before she marches.
  dora.ask(PeakWarSceneEnterReq{firstPeakBattle});
  ASSERT_EQ(march(dora, firstPeakBattle), 0);
  server.pass(300);
  changeBattle([&](PeakBattle& battle) {
    // Set together with the scores, so that the time already gone by is not counted on top of
    // them.
    battle.countedUntil = server.world().now;
    // Both scores are 143 without their fractions. The winner is right only if 143.9 and 143.2 are
    // compared in full.
    for (auto& camp : battle.camps) camp.score = camp.corpsId == own ? 143.9 : 143.2;
  });
  Phone clara(server, "clara");
  server.change(clara.id, [&](Player& p) {
    // Clara passes through the losing corps first and ends in the winning one, with merit earned
    // in each. In the first pass she has no corps yet, so there is nothing to leave.
    for (const auto corpsId : {roleAt(p.world, boris.id).junTuanId, own}) {
      if (p.role.junTuanId != 0) leaveCorps(p);
      enterCorps(p, corpsId);
      addPeakMerit(p, 1, 10);
    }
  });
  stage("6");
  // Personal wins are counted apart from the corps reward: Clara has none and may still claim.
  const auto wins = [](Phone& phone) {
    return phone.ask(PeakWarFinalsRewardsInfoReq{}).get<PeakWarFinalsRewardsInfoRsp>().wins;
  };
  EXPECT_EQ(wins(anna), 1);
  EXPECT_EQ(wins(clara), 0) << "she came over from the losers";
  EXPECT_EQ(clara.ask(PeakWarRewardsGetReq{CorpsReward}).refusal(), 0) << "but won with the others";
  EXPECT_EQ(wins(dora), 0) << "she joined during the battle, and nobody attacked her";
}

TEST_F(PeakWar, WhoeverComesBackSharesInTheSuccessOfTheCorps) {
  stage("4 1");
  const auto first = roleAt(server.world(), anna.id).junTuanId,
             second = roleAt(server.world(), boris.id).junTuanId;
  Phone clara(server, "clara");
  // Clara ends where she began. The merit from her first stay must survive the change of corps, or
  // the claim below would be refused.
  server.change(clara.id, [&](Player& p) {
    enterCorps(p, first);
    addPeakMerit(p, 1, 10);
    leaveCorps(p);
    enterCorps(p, second);
    addPeakMerit(p, 2, 10);
    leaveCorps(p);
    enterCorps(p, first);
  });
  stage("6");
  EXPECT_EQ(clara.ask(PeakWarRewardsGetReq{CorpsReward}).refusal(), 0);
  EXPECT_EQ(clara.ask(PeakWarRewardsGetReq{CorpsReward}).refusal(), Code::WarRewardClaimed);
}

TEST_F(PeakWar, AmongThreeCorpsTheFirstRoundIsNoFinal) {
  Phone clara(server, "clara");
  server.change(clara.id, [](Player& p) {
    p.role.jueSeMing = "Clara";
    foundCorps(p, "Clara");
  });
  // Clara's corps is founded after the fixture's stage command and needs deeds of its own, as
  // Boris's did.
  server.change(clara.id, [](Player& p) { runCommand(p, "deed DuelWon 5"); });
  stage("4 1");
  server.change(boris.id, [](Player& p) { addPeakMerit(p, 1, 10); });
  // The war of two corps gives 1 here, because its first round is the final. With three corps
  // another round follows, and the value is 3.
  EXPECT_EQ(boris.ask(PeakWarFinalsRewardsInfoReq{}).get<PeakWarFinalsRewardsInfoRsp>().corpsType,
            3);
}

TEST_F(PeakWar, TheQualifierRewardGoesByTheCorpsAtTheDraw) {
  stage("2");
  const auto prize = peakWarReward(QualifierReward, {.preselectType = 1}, 1).at(0).count;
  // The gold is noted after the draw and before Boris leaves, so the difference is the prize
  // alone.
  const auto gold = roleAt(server.world(), boris.id).jinBi;
  server.change(boris.id, leaveCorps);
  boris.ask(PeakWarRewardsGetReq{QualifierReward});
  EXPECT_EQ(roleAt(server.world(), boris.id).jinBi, gold + prize);
}

TEST_F(PeakWar, EachRewardIsPaidOnceAndTheRestArrivesByMail) {
  stage("2");
  EXPECT_EQ(anna.ask(PeakWarRewardsGetReq{QualifierReward}).refusal(), 0);
  EXPECT_EQ(anna.ask(PeakWarRewardsGetReq{QualifierReward}).refusal(), Code::WarRewardClaimed);
  // No battle has been fought at this stage, so there is no corps result to pay for.
  EXPECT_EQ(anna.ask(PeakWarRewardsGetReq{CorpsReward}).refusal(), Code::Impossible);
  stage("0");
  EXPECT_EQ(boris.ask(PeakWarRewardsGetReq{QualifierReward}).refusal(), Code::WarRewardClaimed)
      << "it is in the mail";
  // A restart shows that the claim is stored and not just remembered by the running server.
  server.restart();
  Phone again(server, "anna");
  const auto rewards = again.ask(PeakWarRewardsInfoReq{}).get<PeakWarRewardsInfoRsp>().list;
  EXPECT_EQ(rewards.at(0).value, 2);
}

TEST_F(PeakWar, IsFoughtInAllBattlesOfARoundWithoutAnybodyThere) {
  server.change(anna.id, [](Player& p) { runCommand(p, "populate"); });
  stage("4 1");
  // The war goes on over these 1200 seconds with no phone connected, and the points must be there
  // afterwards.
  server.restart(1200);
  Phone again(server, "anna");
  const auto table = again.ask(PeakWarMatchTableReq{}).get<PeakWarMatchTableRsp>();
  ASSERT_EQ(table.matchTable.at(0).matchingPairs.size(), 4U);
  // Each of the four pairs is checked by itself, since a sum over the round would hide a battle
  // that was left out.
  for (const auto& pair : table.matchTable[0].matchingPairs)
    EXPECT_GT(pair.first.score + pair.second.score, 0) << pair.btlId;
}

// The server's first day is the first of the peak war, and the battles begin at 18:15.
TEST(FirstEvening, FindsTheCorpsOfStandInsInThePeakWar) {
  // The clock stands at 19:00, 45 minutes after the battles began, so the server has to catch up
  // on the draw it has missed.
  LocalServer server(timeOn(20000, 19 * 3600));
  server.settings = {.file = server.folder / "evening", .hasStandIns = true};
  // The settings are changed after construction, so the restart is what lets the server begin with
  // them.
  server.restart();
  const Phone anna(server, "anna");
  EXPECT_EQ(peakBracket(server.world()).sides.size(), peakWarSides);
}

}  // namespace
}  // namespace server
