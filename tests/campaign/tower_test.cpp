/*
 * Tests the tower and the trial from both ends. TowerServer sends real requests to a local server
 * with a player strong enough to win, and moves the clock for what changes by the day. TowerClient
 * feeds answers made by hand into the TowerManager and reads the figures it works out. The last
 * test looks at the stack of fight messages alone.
 */
#include "campaigner.h"
#include "kite/manager/campaign/tower_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/module/campaign_module/fight_sprites.h"
#include "server/bag/bag.h"
#include "server/phone.h"

namespace server {
namespace {

constexpr std::int32_t colossus = 11010004;

struct TowerServer : testing::Test {
  TowerServer() {
    // Changes the player directly on the server, with a level high enough for tower and trial and
    // a stock that the tests do not use up.
    server.change(anna.id, [](Player& p) {
      p.role.dengJi = 60;
      p.role.daiBing = 2000;
      give(p, colossus, 1000000);
    });
    anna.heard();
  }
  // With `slots` full slots of the strongest tanks.
  Heard attack(FightType type, std::int32_t id, int slots = 6) {
    FightReq request{.type = type, .id = id};
    // Read from the role at every call, so the slots stay exactly full.
    const auto capacity = roleAt(server.world(), anna.id).daiBing;
    for (int slot = 1; slot <= slots; ++slot)
      request.fightUnit.push_back({slot, colossus, capacity});
    return anna.ask(request);
  }

  LocalServer server;
  Phone anna{server, "anna"};
};

TEST_F(TowerServer, IsClimbedInOrderAndSweptOnTheNextDay) {
  EXPECT_EQ(attack(TowerFight, 2).refusal(), Code::BattleClosed);
  const auto first = attack(TowerFight, 1).get<FightResV2>().fightReward.itemList;
  EXPECT_EQ(attack(TowerFight, 1).refusal(), Code::BattleWon);
  attack(TowerFight, 2);
  const auto highest = attack(TowerFight, 3);
  EXPECT_EQ(highest.get<ExpeditionInfoRsp>().maxIndex, 3);
  EXPECT_EQ(anna.ask(ExpeditionSweepReq{}).refusal(), Code::NothingToSweep);

  // A new day starts the climb again from floor 1. That floor now pays fewer items, since its
  // first victory has been rewarded, and the sweep takes the rest up to floor 3.
  server.pass(86400);
  EXPECT_LT(attack(TowerFight, 1).get<FightResV2>().fightReward.itemList.size(), first.size());
  EXPECT_EQ(anna.ask(ExpeditionSweepReq{}).get<ExpeditionSweepRsp>().index, 3);
  EXPECT_EQ(anna.ask(ExpeditionInfoReq{}).get<ExpeditionInfoRsp>().currIndex, 4);

  // The sweep has already passed floor 3, so it takes another day to fight there a second time,
  // again in order.
  server.pass(86400);
  for (const auto floor : {1, 2}) attack(TowerFight, floor);
  EXPECT_LT(attack(TowerFight, 3).get<FightResV2>().fightReward.itemList.size(),
            highest.get<FightResV2>().fightReward.itemList.size());
}

TEST_F(TowerServer, SellsUnlockedGoodsUpToTheirDailyLimit) {
  EXPECT_EQ(anna.ask(ExpeditionStoreBuyReq{1}).refusal(), Code::TooFew);
  server.change(anna.id, [](Player& p) { give(p, GameDef::ITEM_ID_30000001, 9999); });
  EXPECT_EQ(anna.ask(ExpeditionStoreBuyReq{2}).refusal(), Code::TowerGoodsLocked);
  // The first goods are sold five times a day; the sixth purchase is refused until the day
  // changes.
  for (int bought = 0; bought < 5; ++bought)
    EXPECT_EQ(anna.ask(ExpeditionStoreBuyReq{1}).refusal(), 0);
  EXPECT_EQ(anna.ask(ExpeditionStoreBuyReq{1}).refusal(), Code::TowerGoodsSoldOut);
  server.pass(86400);
  EXPECT_EQ(anna.ask(ExpeditionStoreBuyReq{1}).refusal(), 0);
}

TEST_F(TowerServer, KeepsTheLossesOfATrialBossAndPaysEachStageOnce) {
  server.change(anna.id, [](Player& p) { give(p, 11010001, 2000); });
  const FightReq light{.type = TrialFight, .id = 1, .fightUnit = {{1, 11010001, 2000}}};
  std::int32_t left = anna.ask(light).get<TrialFieldInfoRsp>().bossList.at(0).value;
  EXPECT_GT(left, 90) << "light tanks hardly harm him, however many fall";
  // Starts at 1 because the light attack above was the first of the day's five attempts. A loss
  // may be too small to change the value, so it only must not rise; the check after the loop
  // proves that the losses add up.
  for (int attempt = 1; attempt < 5; ++attempt) {
    const auto info = attack(TrialFight, 1, 2).get<TrialFieldInfoRsp>();
    EXPECT_LE(info.bossList.at(0).value, left);
    left = info.bossList.at(0).value;
  }
  EXPECT_LT(left, 100);
  EXPECT_EQ(attack(TrialFight, 1).refusal(), Code::NoAttempts);
  EXPECT_EQ(anna.ask(TriRewardDrawReq{}).refusal(), Code::NoTrialReward);

  TrialFieldInfoRsp info;
  // One attack a day wears the bosses down, since their losses outlast the night. The limit of 30
  // days ends the loop if the stage is never won, and the checks below then fail.
  for (int day = 0; day < 30 && info.currIndex != 2; ++day) {
    server.pass(86400);
    info = attack(TrialFight, 1).get<TrialFieldInfoRsp>();
  }
  EXPECT_EQ(info.status, TrialBoxClaimable);
  EXPECT_EQ(info.rewardList.at(0).key, 1);
  // A won stage refuses further fights, and its reward can be drawn once.
  EXPECT_EQ(attack(TrialFight, 1).refusal(), Code::BattleWon);
  EXPECT_EQ(anna.ask(TriRewardDrawReq{}).refusal(), 0);
  EXPECT_EQ(anna.ask(TriRewardDrawReq{}).refusal(), Code::NoTrialReward);
}

TEST_F(TowerServer, TheTrialGoesOnAfterAnUpdate) {
  const auto info = [&] { return anna.ask(TrialFieldInfoReq{}).get<TrialFieldInfoRsp>(); };
  // Boss 11 first gets another monster, so the units stored as left are more than he has once the
  // usual config returns. The answer must then stop at 100.
  replaceConfig("SLCBossCfg", "{[11] = {monster_id = 111183}}");
  attack(TrialFight, 1, 1);
  useResources("res");
  EXPECT_EQ(info().bossList.at(0).value, 100) << "more were left than it has now";

  // This table has a single stage, so there is none to go on to when its three bosses have fallen.
  replaceConfig("SLCGuanqiaCfg", "{[1] = {bosslist = {11, 12, 13}}}");
  for (int boss = 0; boss < 3; ++boss) {
    anna.cheat("weakenBoss");
    attack(TrialFight, 1);
  }
  EXPECT_EQ(attack(TrialFight, 1).refusal(), Code::BattleClosed);
  // The player stays on the beaten stage until a config with a second one is loaded and a day has
  // passed.
  EXPECT_EQ(info().currIndex, 1);
  useResources("res");
  server.pass(86400);
  EXPECT_EQ(info().currIndex, 2);
}

using TowerClient = Campaigner;

TEST_F(TowerClient, FindsTheNextBossAndNoticesSkippedStages) {
  auto& trial = the<TowerManager>();
  const struct {
    std::int32_t stage;
    std::vector<KeyInt32> bosses;
    std::int32_t next;
    bool isJump;
  } cases[] = {{3, {{32, 40}}, 2, false},
               {3, {{31, 60}, {32, 100}, {33, 100}}, 1, false},
               {4, {{41, 0}, {42, 0}, {43, 40}}, 3, false},
               {6, {{61, 0}, {62, 0}, {63, 0}}, 1, true}};
  // The rows run in order on the same manager, and isJump compares a stage with the one before: 3
  // to 4 is no jump, 4 to 6 skips 5. The next boss is the first listed with something left, so 32
  // alone gives 2; when all are at 0 it is 1.
  for (const auto& [stage, bosses, next, isJump] : cases) {
    receive(TrialFieldInfoRsp{.currIndex = stage, .times = 3, .bossList = bosses});
    EXPECT_EQ(trial.getCurFightIndex(), next) << stage;
    EXPECT_EQ(trial.getIsJump(), isJump) << stage;
  }
  EXPECT_EQ(trial.getTestFielTimesNum(), 0) << "the level is too low";
}

TEST_F(TowerClient, CountsTheFloorsLeftToSweep) {
  auto& tower = the<TowerManager>();
  // Comes before any tower info, so there is nothing to update and none may be made up from it.
  receive(ExpeditionSweepRsp{4});
  EXPECT_FALSE(tower.getTowerInfo());
  receive(ExpeditionInfoRsp{5, 9});
  // From floor 5 to floor 9, both included, are 9 - 5 + 1 = 5 floors.
  EXPECT_EQ(tower.checkTowerSweepTims(), 5);
  receive(ExpeditionSweepRsp{9});
  EXPECT_EQ(tower.checkTowerSweepTims(), 0);
}

TEST(FightMessages, KeepTheLastFourWithTheNewestOnTop) {
  const auto stack = engine::make<MessageStack>();
  // Keeps its own references, so the line that the stack drops can still be asked for its parent.
  std::vector<engine::NodeRef> lines;
  for (int count = 0; count < 5; ++count)
    stack->push(lines.emplace_back(engine::make<engine::Node>()));
  EXPECT_EQ(lines[0]->parent(), nullptr);
  // Of five lines the first is dropped. The other four stand 50 apart, from the oldest at 50 to
  // the newest at 200.
  EXPECT_EQ(lines[1]->position().y, 50);
  EXPECT_EQ(lines[4]->position().y, 200);
}

}  // namespace
}  // namespace server
