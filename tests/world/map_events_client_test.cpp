/*
 * Server messages are fed into a client without a server, and the tests check what its managers
 * then report, which windows are open and which requests go out. A manager is filled by receive
 * and read through its getters; tap, play and runMapAction stand for the player and for passing
 * time. The fixture sets the player's role id first, because the managers compare the ids in a
 * push with it. Several tests send the same push twice, or one about something unknown, since
 * neither may change more than it should.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/event/main/main.h"
#include "kite/event/world/map.h"
#include "kite/event/world/map_events.h"
#include "kite/event/world/trade.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/manager/campaign/fight_office_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/pirate_manager.h"
#include "kite/manager/world/port_trade_manager.h"
#include "kite/manager/world/prisoner_camp_manager.h"
#include "kite/manager/world/trade_manager.h"
#include "kite/manager/world/world_boss_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/message/activity/activity.h"
#include "kite/message/bag/bag.h"
#include "kite/message/world/treasure_map.h"
#include "kite/module/world_module/map_kinds.h"

namespace kite {
namespace {

constexpr std::int64_t me = 10000000001, other = 10000000002;

struct MapEventsClient : testing::Test, Client {
  MapEventsClient() { the<RoleManager>().setRoleId(me); }
};

TEST_F(MapEventsClient, TheWarOfficeMovesToTheNextTypeOnlyWhenBothChainsAreDone) {
  struct Case {
    OfficeInfoRsp info;
    std::int32_t task, box, type;
  };
  // All rows go to the same manager one after another, so each one also has to replace what the
  // row before left behind. A task counts as done at 3 and a box at 2: {6, 3} with {2, 2} moves on
  // to task 7, box 3 and type 2, while {6, 1} or {1, 2} in its place keeps type 1. After task 12
  // and box 4 nothing follows, so the numbers stay.
  const Case cases[] = {{{}, 1, 1, 1},
                        {{{{2, 1}, {1, 3}}, {}}, 2, 1, 1},
                        {{{{6, 3}}, {{1, 2}}}, 7, 2, 1},
                        {{{{6, 1}}, {{2, 2}}}, 6, 3, 1},
                        {{{{6, 3}}, {{2, 2}}}, 7, 3, 2},
                        {{{{12, 3}}, {{4, 2}}}, 12, 4, 2}};
  const auto& office = the<FightOfficeManager>();
  for (const auto& [info, task, box, type] : cases) {
    receive(info);
    EXPECT_EQ(std::tuple(office.getCurFightId(), office.getCurBoxId(), office.getCurTaskType()),
              std::tuple(task, box, type));
  }
}

TEST_F(MapEventsClient, ANewBossForgetsTheDamageButKeepsTheTactics) {
  const auto& boss = the<WorldBossManager>();
  receive(WorldBossInfoRsp{.bossLv = 4, .kind = SuperBoss});
  receive(WorldBossTechLvRsp{1, 2, 3});
  receive(WorldBossRankNotity{{{.id = me, .rank = 2, .value1 = 50}}});
  // This ranking has no row for the player, and the 50 from the one before must survive it.
  receive(WorldBossRankNotity{{{.id = other, .rank = 1, .value1 = 90}}});
  receive(ActStateNotify{{.id = GameDef::ACT_TRADE_DAY_ID, .status = 1}});
  EXPECT_EQ(boss.getMyRankHurt().second, 50);
  EXPECT_EQ(boss.getRankedKind(), SuperBoss) << "the last ranking is his";
  EXPECT_EQ(boss.getBossLv(SuperBoss), 4) << "and so are the rewards beside it";
  // Only the start of the boss activity itself clears the fight; the notice about another activity
  // above left the 50 standing.
  receive(ActStateNotify{{.id = GameDef::ACTIVITY_WORLDBOSS_ID, .status = 1}});
  EXPECT_EQ(boss.getMyRankHurt().second, 0);
  EXPECT_EQ(boss.getRankedKind(), OrdinaryBoss);
  EXPECT_FALSE(boss.getTopThreeInfo(1));
  EXPECT_EQ(boss.getTechLevel(2), 3);
}

TEST_F(MapEventsClient, BothTradeManagersReadTheSamePushesAboutConvoys) {
  const auto& posts = the<PortTradeManager>();
  receive(TradeInfoRsp{.roleId = me, .goldList = {{.id = 101}}, .inTradeList = {{.id = 7}}});
  receive(TradeListNotify{.revenueList = {{1, 5}}});
  EXPECT_EQ(posts.getMyGoldDatas().size(), 1u);
  EXPECT_EQ(posts.getMyRevenueList().size(), 1u);

  // Convoys 9, 7 and 8 arrive, 8 goes, and 9 and 7 are then repeated, once as All and once as type
  // 2. The list must end as 7, 9: no doubles, sorted by id.
  receive(InTradeListNotify{InTradeListNotify::All, {{.id = 9}, {.id = 7}, {.id = 8}}});
  receive(InTradeListNotify{InTradeListNotify::Gone, {{.id = 8}}});
  receive(InTradeListNotify{InTradeListNotify::All, {{.id = 9}, {.id = 7}}});
  receive(InTradeListNotify{2, {{.id = 9}, {.id = 7}}});
  std::vector<std::int64_t> ids;
  for (const auto& convoy : posts.getMyInTradeList()) ids.push_back(convoy.id);
  EXPECT_EQ(ids, (std::vector<std::int64_t>{7, 9}));
  EXPECT_EQ(the<TradeManager>().getMyInTradeList().size(), ids.size());
}

TEST_F(MapEventsClient, ATradingPostOpensOnceHoweverOftenItIsAskedForAgain) {
  const TradeInfoRsp answer{.roleId = other, .buildLv = 3};
  the<PortTradeManager>().reqTradeInfo(other);
  receive(answer);
  EXPECT_TRUE(isOpen<PortTradeMod>());
  // These renewals are sent while the window is open and answered after it was closed, so their
  // answers must not bring it back.
  for (int asked = 0; asked < 2; ++asked) PortTradeManager::renewTradeInfo(other);
  closeModule<PortTradeMod>();
  for (int answered = 0; answered < 2; ++answered) receive(answer);
  EXPECT_FALSE(isOpen<PortTradeMod>());
}

TEST_F(MapEventsClient, AnEliteMapIsUsedInVainOnlyAfterAQuestion) {
  constexpr std::int32_t eliteMap = 71200014;
  receive(BagInfoRsp{.baseBagList = {{.pos = 1, .itemId = eliteMap, .count = 2}}});
  open(TreasureMod{});
  for (const int left : {1, 0}) {
    receive(TreasureMapHunterNotify{.countGuardTop = left});
    tap("Use");
    // Looking at the sent requests also takes them away: after 1 in the first round, the second
    // round expects 0 and not 1 again.
    EXPECT_EQ(sent<TreasureMapUseReq>().size(), left);
    receive(TreasureMapInfoNotify{});
    play(1);
  }
  // With no guarded treasure left, the second tap on Use only brought up a question; the request
  // goes out with this answer.
  tap("Confirm");
  EXPECT_EQ(sent<TreasureMapUseReq>().size(), 1);
}

TEST_F(MapEventsClient, AHuntThatPaysNothingMoreTodayGoesOnOnlyAfterAQuestion) {
  constexpr struct {
    std::int32_t hunt;
    std::int64_t monster;  // one of that hunt
    int coming;            // troops that are on their way to others
  } hunts[] = {{12087, 500102, 0}, {12090, 500401, 1}, {12093, 603101, 2}, {12150, 500501, 0}};
  for (const auto& [hunt, monster, coming] : hunts) {
    receive(ActStateListRsp{{{.id = hunt, .status = 1}}});
    TaskTroopRsp troops;
    for (int id = 1; id <= coming; ++id)
      troops.troopList.push_back({.id = id, .type = GameDef::TROOP_MONSTER, .targetId = monster});
    receive(troops);
    // Opening the ring around a monster makes the client ask how its hunt stands, once per hunt.
    dispatchEvent(EventName::MAP_RING_OPENED{GameDef::TROOP_MONSTER, monster});
    EXPECT_EQ(sent<ActInfoReq>().size(), 1) << hunt;
    // The troops already under way use up what the hunt still pays: with param1 at 2 and two
    // troops coming, a third attack must bring up the question, just as with 0 and none.
    receive(ActInfoRsp{.id = hunt, .param1 = coming});
    runMapAction(OperateAttack, {.info = MapObject{.type = GameDef::TROOP_MONSTER, .id = monster}});
    play(0.5);
    EXPECT_TRUE(showing(getLang("activity_1377"))) << hunt;
    tap("Don't ask again today");  // which silences only this hunt
    tap("Confirm");
    play(0.5);
  }
}

TEST_F(MapEventsClient, NobodyIsAskedToMoveABaseThatTheyDontHaveOnThatMap) {
  open(World{});
  for (const int scene : {KUAF_SCENE, DFDJ_SCENE}) {
    the<WorldManager>().changeScene(scene);
    runMapAction(OperateCrossRelocate, {.pos = 12012});
    play(0.5);
    // A plain notice takes the place of the question, so there must be no Confirm to tap.
    EXPECT_TRUE(showing(getLang("kf_warlord_83"))) << scene;
    EXPECT_FALSE(showing("Confirm")) << scene;
  }
}

TEST_F(MapEventsClient, PushesAboutUnknownPiratesAndPrisonersChangeNothing) {
  receive(PirateListRsp{1, {{400001, 45047}}, {{400101, 56042, 0, 1}}});
  // The list knows neither 999 nor 400009, so of these three updates only the one for 400101 may
  // take effect.
  receive(PirateListNotify{{{999, 45047, 1}, {400009, 45047, 1}, {400101, 56042, 1}}});
  receive(PirateTaskNotify{{{1, 1}}});
  const auto& pirates = the<PirateManager>();
  EXPECT_EQ(pirates.getRareInfosByIndex(1, 2).at(0).status, 0);
  EXPECT_EQ(pirates.getRareInfosByIndex(1, 1).at(0).status, 1);
  EXPECT_TRUE(pirates.getKillTaskList().empty());

  auto& camp = the<PrisonerCampManager>();
  receive(PrisonerLoserNotify{{{other, {60}}}});
  EXPECT_TRUE(camp.isShowRedIcon());
  // Nobody with the id other + 1 is on the list, and this answer must not add him: one entry is
  // left at the end.
  receive(PrisonerEditLoserSigRsp{other + 1, "Nobody"});
  // The same loser comes again with 30 in place of 60; his entry is replaced, not doubled, and the
  // red icon goes out.
  receive(PrisonerLoserNotify{{{other, {30}}}});
  EXPECT_FALSE(camp.isShowRedIcon());
  EXPECT_EQ(camp.getLoserList().size(), 1u);
}

}  // namespace
}  // namespace kite
