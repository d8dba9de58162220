/*
 * Plays the server's part in a peak war and checks which battle the client shows, what it asks for
 * in return and what it drops. The fixture is test and client in one: messages go in through
 * receive, and sent hands out the client's requests once. A test reaches its situation by the
 * order of its messages.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/event/chat/chat.h"
#include "kite/event/main/main.h"
#include "kite/event/world/scene.h"
#include "kite/manager/war/top_war_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/message/world/map.h"
#include "kite/module/world_module/map_rows.h"

namespace kite {
namespace {

struct PeakWarClient : testing::Test, Client {
  // An id of 0 tells the player that there is no own battle.
  void battle(std::int32_t id) {
    receive(KfzStateNotify{.id = KfzEvent::PeakWar, .state = PeakFighting, .subState = id});
  }
};

TEST_F(PeakWarClient, ShowsTheOwnBattleUntilThePlayerWatchesAnotherOne) {
  battle(12);
  EXPECT_EQ(std::pair(topWar().getMyBtlId(), topWar().getBattleId()), std::pair(12, 12));
  EXPECT_EQ(sent<PeakWarBattleFieldPosReq>().size(), 1) << "reports lead there without entering";
  receive(PeakWarSceneEnterRsp{11012, 11});
  battle(12);  // told twice
  // The repeated notice must leave the watched battle alone: own 12, shown 11.
  EXPECT_EQ(std::pair(topWar().getMyBtlId(), topWar().getBattleId()), std::pair(12, 11));
  battle(0);
  EXPECT_EQ(std::pair(topWar().getMyBtlId(), topWar().getBattleId()), std::pair(0, 0));
}

TEST_F(PeakWarClient, EachBattleThatIsWatchedShowsItsOwnMap) {
  open(World{});
  battle(0);
  for (const std::int32_t id : {11, 12}) {
    receive(PeakWarSceneEnterRsp{11012, id});
    const auto views = sent<MapViewPlayerReq>();
    ASSERT_FALSE(views.empty()) << id;
    EXPECT_EQ(views.back().mapId, id);
    EXPECT_EQ(sent<PeakWarScoreReq>().size(), 1) << id;
  }
}

TEST_F(PeakWarClient, TheWayToAnOwnTroopLeavesTheBattleThatIsWatched) {
  battle(12);
  receive(PeakWarSceneEnterRsp{11012, 11});
  visitOwnTile(5005, DFDJ_SCENE);
  const auto entries = sent<PeakWarSceneEnterReq>();
  ASSERT_EQ(entries.size(), 1);
  EXPECT_EQ(entries[0].mapId, 12);
}

TEST_F(PeakWarClient, ANewWarForgetsTheLastOne) {
  // The count is read before the table arrives: 0 at first, 1 when war 1 is announced again, and 0
  // once the number changes to 2.
  for (const auto& [war, known] : {std::pair(1, 0U), {1, 1U}, {2, 0U}}) {
    receive(KfzStateNotify{.id = KfzEvent::PeakWar, .state = PeakDraw, .num = war});
    EXPECT_EQ(topWar().getMatchListInfo(1).size(), known);
    receive(PeakWarMatchTableRsp{{{1, {{.btlId = 11}}}}});
  }
}

TEST_F(PeakWarClient, ALinkLeadsToItsTileOnce) {
  std::optional<engine::Point> shown;
  engine::Owner owner;
  the<EventManager>().addEventListener<EventName::CHANGE_SCENE>(
      owner, [&](auto& change) { shown = change.pos; });
  battle(12);
  topWar().visit(11, {10, 20});  // the player fights elsewhere
  EXPECT_TRUE(sent<PeakWarSceneEnterReq>().empty());
  open(ChatMod{});
  topWar().visit(12, {10, 20});
  EXPECT_EQ(sent<PeakWarSceneEnterReq>().size(), 1);
  // The first entry uses up the link's tile (10, 20). The second has no link behind it and must
  // fall back to (11, 12).
  for (const auto& expected : {engine::Point{10, 20}, engine::Point{11, 12}}) {
    receive(PeakWarSceneEnterRsp{11012, 12});
    ASSERT_TRUE(shown);
    EXPECT_EQ(std::pair(shown->x, shown->y), std::pair(expected.x, expected.y));
    EXPECT_FALSE(isOpen<ChatMod>());
  }
}

TEST(PeakWarRewards, GoByTheLatestOpenDayThatIsReached) {
  // Before the first open day there are no rows at all, so callers of the row list must cope with
  // an empty one.
  EXPECT_TRUE(peakRewardRows<DFDJteamrankCfg>(0).empty());
  const auto rows = peakRewardRows<DFDJteamrankCfg>(5);
  EXPECT_EQ(std::pair(rows.front().type, rows.back().type), std::pair(1, 4));
  EXPECT_EQ(getMaxBuyEnergy(), 5);
}

}  // namespace
}  // namespace kite
