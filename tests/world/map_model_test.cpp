/*
 * Checks the client's model of the world map by feeding it server messages and reading back what
 * its managers, panels and events make of them. The first two tests read the tile tables alone.
 * The others run on a fixture that logs in a level 30 player at tile 50050, after which each sends
 * records through receive, lets time pass with play where something has to happen on screen or by
 * the clock, and then compares. Message times are taken relative to getServerTime, so the cases
 * depend on differences and not on the date.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/event/main/main.h"
#include "kite/event/service/mail.h"
#include "kite/kit/names.h"
#include "kite/manager/armory/scout_cache.h"
#include "kite/manager/main/main_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/service/mail_manager.h"
#include "kite/manager/service/mail_texts.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/mail_module/report_body.h"
#include "kite/module/world_module/map_checks.h"
#include "kite/module/world_module/map_kinds.h"
#include "kite/rule/bag/item.h"

namespace kite {
namespace {

using namespace GameDef;

constexpr std::int64_t me = 10000000001, other = 10000000002;
constexpr std::int32_t ironMine = 50048;

// Walks the objects of three maps, since a row missing on one would not show on another. Each
// object's position must have info, lie on the map and be unblocked. The single tiles after the
// loop are checked on the default map only.
TEST(TileMap, GivesEveryObjectARowAndATileThatCanBeReached) {
  for (const auto mapId : {WorldMap, CrossServerMap, PeakWarMap}) {
    const auto& tiles = tileMap(mapId);
    for (const auto& [pos, id] : tiles.objects()) {
      EXPECT_TRUE(tiles.getPosInfo(pos)) << pos;
      EXPECT_TRUE(tiles.contains(pos) && !tiles.isBlocked(pos)) << pos;
    }
  }
  EXPECT_TRUE(tileMap().admitsBase(50050));
  constexpr std::int32_t belowTheCity = 46046, hiddenByItsRoofs = 42042, openSea = 42050;
  EXPECT_TRUE(tileMap().admitsBase(belowTheCity));
  for (const auto tile : {hiddenByItsRoofs, openSea}) EXPECT_FALSE(tileMap().admitsBase(tile));
  EXPECT_EQ(tileMap().getKuangDianNearBy(50050, 1, 1), ironMine);
  EXPECT_FALSE(tileMap().getKuangDianNearBy(50050, 1, 1, 2));
  EXPECT_FALSE(tileMap().getKuangDianNearBy(1001, 11, 12));
}

// Uses only objects within 16 tiles of 50050 and gathers their levels by type. The sets are
// sorted, so begin is the lowest level and rbegin the highest: level 1 must be present, and
// something of level 9 or more.
TEST(TileMap, HasTargetsForBeginnersAndForVeteransAroundTheFirstBase) {
  constexpr std::int64_t nearby = 16;
  std::map<std::int32_t, std::set<std::int32_t>> levels;
  for (const auto& [pos, id] : tileMap().objects()) {
    // Dereferenced without a check, which relies on every object having a row, as the test above
    // demands.
    const auto info = *tileMap().getPosInfo(pos);
    // Compares squares, 16 * 16 = 256, so no root is needed. Tile 50048 differs from 50050 by 2
    // and gives 4, well inside.
    if (WorldUtil::squaredDistance(50050, pos) <= nearby * nearby)
      levels[info.type].insert(info.lvl);
  }
  for (const auto type : {TROOP_RES, TROOP_PIRATE}) {
    EXPECT_EQ(*levels[type].begin(), 1) << type;
    EXPECT_GE(*levels[type].rbegin(), 9) << type;
  }
}

// GoogleTest builds a new fixture for each TEST_F, so this login is replayed before every test
// below.
struct MapClient : testing::Test, Client {
  MapClient() {
    // Set before the login record arrives, so that whatever handles the record already finds the
    // role id in place.
    the<RoleManager>().setRoleId(me);
    PlayerLoginRes record;
    record.playerData.numbers = {{"dengJi", 30}, {"zuoBiao", 50050}};
    record.serverTime = 1'800'000'000;
    receive(record);
  }
  static WorldManager& world() { return the<WorldManager>(); }
};

TEST_F(MapClient, WorksOutHowFarEachKindOfTroopHasGot) {
  // Turns an age in seconds into a start time on the server clock, so a case can say how long its
  // troop has been under way.
  const auto before = [](int seconds) { return std::int64_t(getServerTime()) - seconds; };
  // A gatherer's speed counts per minute: 599 s at 60 makes 599 of 600, leaving 1. The next two
  // count per second: 40 - 5 - 10 = 25 and 100 - 3 * 10 = 70. A guarding troop has nothing left
  // whatever its values, and the manor gatherer that is over yields its valueCur, 30, not the 60
  // up to valueMax.
  const struct {
    TaskTroopInfo troop;
    double left;
  } cases[] = {
      {{.type = TROOP_GATHER, .time = before(599), .valueSpeed = 60, .valueMax = 600}, 1},
      {{.type = TROOP_RES, .time = before(10), .valueSpeed = 1, .valueMax = 40, .valueCur = 5}, 25},
      {{.type = TROOP_FIGHT, .time = before(10), .valueSpeed = 3, .valueMax = 100}, 70},
      {{.type = TROOP_GUARDING, .time = before(10), .valueSpeed = 1, .valueMax = 100}, 0},
      {{.type = TROOP_MANOR_KUANG_GATHER, .valueMax = 90, .valueCur = 30, .isGatherOver = 1}, 30}};
  // The tolerance stays just under one second's worth at speed 1, because the clock may move on
  // between building the table and reading it.
  for (const auto& [troop, left] : cases)
    EXPECT_NEAR(getTroopValue(troop).left, left, 0.999) << troop.type;
}

// The troop arrives while the clock is 100 s behind and the clock is put right afterwards. The
// remaining time must follow the correction: an end fixed on arrival by the late clock would be
// off by those 100 s, not near 40.
TEST_F(MapClient, ShowsTheTimeOfAMarchByTheCorrectedClock) {
  const auto now = std::int64_t(getServerTime());
  receive(FetchServerTimeRsp{now - 100});  // it has waited in a phone that slept
  receive(
      TaskTroopRsp{{{.id = 1, .type = TROOP_RES, .time = now, .valueSpeed = 1, .valueMax = 40}}});
  receive(FetchServerTimeRsp{now});
  constexpr int marches = 9;
  EXPECT_NEAR(the<MainManager>().getQueues().at(marches).at(0).leftTime.left(), 40, 1);
}

// Gatherers 1 and 2 carry no values, so they count as finished at once and give one event each; 3
// adds the third. Later updates for 3 may raise the count only if they leave it something to
// gather.
TEST_F(MapClient, AnnouncesEveryFinishedGathererOnceUnlessItFindsRoomForMore) {
  struct Listener : Processable {
    int count = 0;
    void registerAll() override {
      on<EventName::GATHER_COMPLETE>([this] { ++count; });
    }
  } listener;
  listener.load();
  receive(TaskTroopRsp{{{.id = 1, .type = TROOP_GATHER}, {.id = 2, .type = TROOP_GATHER}}});
  play(12);
  EXPECT_EQ(listener.count, 2);
  receive(TaskTroopNotify{{}, {{.id = 3, .type = TROOP_GATHER}}});
  play(12);
  EXPECT_EQ(listener.count, 3);
  for (const std::int64_t load : {100, 200}) {  // a comrade has come; then the base was repaired
    // A start one second ahead makes the elapsed time negative. At 6000 a minute, or 100 a second,
    // that could pull a full load of 100 down to 0 and make the troop look unfinished, and so be
    // announced again.
    const auto soon = std::int64_t(getServerTime()) + 1;  // servers round up
    receive(TaskTroopNotify{{},
                            {{.id = 3,
                              .type = TROOP_GATHER,
                              .time = soon,
                              .valueSpeed = 6000,
                              .valueMax = load,
                              .valueCur = 100}}});
    play(12);
    // With a limit of 100 the load is already full and the count stays at 3. With 200 there is
    // room for 100 more, which takes about a second and is over within the 12 played, so the same
    // troop is announced anew.
    EXPECT_EQ(listener.count, load == 100 ? 3 : 4);
    constexpr int marches = 9;
    EXPECT_EQ(the<MainManager>().getQueues().at(marches).at(2).ready,
              getLang("world_queue_loaded"));
  }
}

// Two entries share an owner but differ in troopId. In a base the owner alone is the key, so they
// merge into 1; in a city both stay, making 2. The entry marked GarrisonGone is counted in
// neither.
TEST_F(MapClient, KnowsAGarrisonInABaseByItsOwnerAndOneInACityByItsTroopToo) {
  for (const auto& [place, kept] : {std::pair{InWorldBase, 1}, {InCity, 2}}) {
    receive(GarrisonStateNotify{place,
                                {{.id = other, .troopId = 1},
                                 {.id = other, .troopId = 2},
                                 {.id = 5, .state = GarrisonGone}}});
    EXPECT_EQ(world().garrisons.getGarrisonList(place).size(), kept);
  }
}

// The attack due in 30 s is received second and for the other map, so it comes first only if
// alarms are ordered by time left across maps, not by arrival.
TEST_F(MapClient, WarnsOfTheNextAttackOnWhicheverMapItComes) {
  receive(AtkAlarmRsp{WorldMap, {{.nameId = me, .troopId = 1, .timeLeft = {90}}}});
  receive(AtkAlarmRsp{CrossServerMap, {{.nameId = me, .troopId = 2, .timeLeft = {30}}}});
  EXPECT_EQ(world().garrisons.getPendingAlarms().front().troopId, 2);
}

// Manor mines come first, then players, then mines on the map. Among manor mines of a known
// mineId, num 1 precedes 3 and 3 precedes an unset num; the entry with mineId 77 follows them. Of
// the players, 51051 is one step away on each axis and 90090 forty. The mine invitation for 50051
// is dropped, as no object stands there.
TEST_F(MapClient, SortsInvitationsByTypeThenRoomOrDistance) {
  constexpr std::int64_t mine = 302001;
  receive(TeamInviteInfoRsp{
      {{.minePos = 50051, .inviteType = InviteToMine},  // an empty tile
       {.minePos = ironMine, .inviteType = InviteToMine},
       {.minePos = 90090, .inviteType = InviteToPlayer},
       {.minePos = 51051, .inviteType = InviteToPlayer},
       {.minePos = 1, .mineId = 77, .inviteType = InviteToManorMine},
       {.minePos = 2, .mineId = mine, .inviteType = InviteToManorMine},
       {.minePos = 3, .mineId = mine, .inviteType = InviteToManorMine, .num = 3},
       {.minePos = 4, .mineId = mine, .inviteType = InviteToManorMine, .num = 1}}});
  std::vector<std::int32_t> order;
  for (const auto& invite : world().joint.getInviteList()) order.push_back(invite.minePos);
  EXPECT_EQ(order, (std::vector{4, 3, 2, 1, 51051, 90090, ironMine}));
}

// The troop number in the invitation may be out of date, so joining asks again and the answer
// decides. With 3 troops the radar panel stays open; with 2 it closes.
TEST_F(MapClient, AnInvitationLeadsToAMineOnlyWhileItHasRoom) {
  receive(TeamInviteInfoRsp{{{.minePos = ironMine, .inviteType = InviteToMine, .num = 1}}});
  for (const int troops : {3, 2}) {
    open(MapRadarMod{3});
    play(0.5);
    tap(getLang("world_join"));
    receive(TeamInviteLookRsp{.minePos = ironMine, .num = troops});
    play(0.5);
    EXPECT_EQ(isOpen<MapRadarMod>(), troops == 3);
  }
}

TEST_F(MapClient, ShowsTheOwnMarchOnTheBossBesideTheThirtyNearest) {
  std::vector<XingJunInfo> marches;
  // Gives 41 marches with distinct player ids, the own one being the 35th. It must be kept on top
  // of the limit of 30, hence 31 lines.
  for (int i = 1; i <= 41; ++i)
    marches.push_back({.playerId = i == 35 ? me : other + i, .startPos = i, .totalTime = 9});
  auto& lines = world().bossLines;
  lines.setWorldBossXingJun(marches, BossLines::Handover::Whole);
  EXPECT_EQ(lines.getUsedWorldBossXingJun().size(), 31);
  EXPECT_TRUE(lines.getUsedWorldBossXingJun().contains(me));
  // No march is received between here and the next count, yet 30 lines are expected, each starting
  // on a tile of the map.
  dispatchEvent(EventName::WORLD_BOSS_OVER{});
  receive(WorldBossMapInfoNotify{2});
  EXPECT_EQ(lines.getUsedWorldBossXingJun().size(), 30);
  for (const auto& [id, line] : lines.getUsedWorldBossXingJun())
    EXPECT_TRUE(tileMap().contains(line.startPos));
}

// A march to the boss is held in bossLines and never in the general march list. A map view is a
// full picture, so an empty one removes the line, while a notify changes single marches and ends
// one whose remaining and total times are zero.
TEST_F(MapClient, FollowsOthersOnTheirWayToTheBossApartFromAllOtherMarches) {
  XingJunInfo march{
      .playerId = other, .type = TROOP_WORLD_BOSS, .remainTime = {9}, .totalTime = 45};
  const auto isShown = [] { return world().bossLines.getUsedWorldBossXingJun().contains(other); };
  receive(MapViewPlayerRsp{.xingJunList = {march}});
  EXPECT_TRUE(isShown());
  EXPECT_TRUE(world().marches.getWorldXingJun().empty());
  receive(MapViewPlayerRsp{});
  EXPECT_FALSE(isShown());
  receive(XingJunNotify{{march}});
  EXPECT_TRUE(isShown());
  march.remainTime = {0}, march.totalTime = 0;
  receive(XingJunNotify{{march}});
  EXPECT_FALSE(isShown());
}

// Unknown types and ids, a negative position and a march between impossible tiles must not keep
// the readable parts, such as the names, from being shown.
TEST_F(MapClient, ShowsWhatItKnowsOfOddEntriesAndReports) {
  open(World{});
  world().changeScene(WORLD_SCENE);
  receive(MapViewPlayerRsp{
      .mapViewDataList = {{.pos = 50051, .playerName = "Stranger", .type = 99},
                          {.pos = 51050, .playerId = 77, .playerName = "No row", .type = TROOP_RES},
                          {.pos = -4, .type = TROOP_PLAYER}},
      .xingJunList = {
          {.playerId = me, .startPos = INT32_MAX, .targetPos = -1, .remainTime = {5}}}});
  play(0.5);
  EXPECT_TRUE(showing("Stranger") && showing("No row"));
  // Read as 987 and 654, both coordinates are beyond the map and are each held to 99, so the view
  // is requested for 99099.
  world().showTile(WORLD_SCENE, 987654);
  play(0.5);
  EXPECT_EQ(sent<MapViewPlayerReq>().back().pos, 99099);

  receive(ReportFightInfoRsp{{.pos = -1,
                              .fight = {.defName = "Ghost",
                                        .atkerLoseList = {{77, 3}},
                                        .atkGeneral = {{77}},
                                        .atkShipId = 77,
                                        .atkAmmo = {77, 1},
                                        .loseReason = 77}}});
  play(0.5);
  EXPECT_TRUE(showing("Ghost"));
}

TEST_F(MapClient, TheWarlordWarAllowsOnlyWhatItsStateDoes) {
  struct War : Processable {
    EventName::WARLORD_FACTS facts{.hasJoined = [] { return true; }, .hasRecord = true};
    void registerAll() override {
      // The question is passed by reference and answered by overwriting it. Facts are copied at
      // the moment of asking, so the state set in the loop below takes effect on the next check.
      on<EventName::WARLORD_FACTS>([this](auto& asked) { asked = facts; });
    }
  } war;
  war.load();
  open(World{});
  world().changeScene(KUAF_SCENE);
  EXPECT_EQ(sent<MapViewPlayerReq>().back().pos, 20030);
  const MapObject knockedOut{.view = {.outState = 1}};
  const struct {
    std::int32_t state;
    WarlordTest test;
    bool allowed;
  } cases[] = {{1, {}, false},
               {3, {}, true},
               {3, {true}, false},
               {4, {true}, true},
               {4, {true, &knockedOut}, false},
               {5, {}, false}};
  for (const auto& [state, test, allowed] : cases) {
    war.facts.state = state;
    EXPECT_EQ(checkWarlordOperate(test), allowed) << state;
  }
  world().changeScene(DFDJ_SCENE);
  EXPECT_FALSE(checkWarlordOperate({}));
}

// The reply for the tile that was asked for goes to the asker and opens no panel; the unrequested
// one for 7007 does. The limit is 600 s: a report 590 s old is kept, with some seconds to spare
// for the test itself, and one of 601 s is not.
TEST_F(MapClient, AScoutReportForTheEditorOpensNothingAndIsKeptForTenMinutes) {
  auto& reports = the<MailManager>().reports;
  const auto now = std::int64_t(getServerTime());
  reports.reqScout({ironMine}, Reports::Shown::ByTheAsker);
  receive(ReportScoutInfoRsp{{.id = 2, .pos = ironMine, .sendTime = now - 590}});
  EXPECT_FALSE(isOpen<SpyMailMod>());
  receive(ReportScoutInfoRsp{{.id = 3, .pos = 7007, .sendTime = now - 601}});
  EXPECT_TRUE(isOpen<SpyMailMod>());
  the<ScoutCache>().loadScoutReportInfo();
  EXPECT_TRUE(the<ScoutCache>().getScoutReportInfo(ironMine));
  EXPECT_FALSE(the<ScoutCache>().getScoutReportInfo(7007));
  the<RoleManager>().setRoleId(other);
  // Loaded again after the change of role, so that the answer comes from what is stored for the
  // new role and not from the previous one's reports.
  the<ScoutCache>().loadScoutReportInfo();
  EXPECT_FALSE(the<ScoutCache>().getScoutReportInfo(ironMine)) << "another role's";
}

// The marker b takes the next piece as an id and puts a name in its place; 77 has none and stays
// as it is, and a b with nothing after it vanishes. The marker i reads pairs of item and count:
// the unknown item 77 is skipped along with its 5, and a last item without a count means one.
TEST_F(MapClient, ResolvesTheMarkersAmongAMailsArguments) {
  using Pieces = std::vector<std::string>;
  const auto iron = itemThing(ITEM_IRON).name, gold = itemThing(ITEM_GOLD).name;
  const std::pair<Pieces, Pieces> cases[] = {
      {{"7", "b", "302001"}, {"7", "Iron Mine"}},
      {{"b", "77", "b"}, {"77"}},
      {{"i", "20000003 2 77 5 20000001"}, {iron + " ×2, " + gold + " ×1"}}};
  for (const auto& [sentPieces, shown] : cases) EXPECT_EQ(findList(sentPieces), shown);
}

// The first two cases mirror each other: troops on one side only, with the reader as attacker and
// then not, swap the two remarks. The third has the first's attacking troops but another view and
// result 0, and gives the swapped pair. When both sides brought troops there is a single remark
// and the second stays empty.
TEST_F(MapClient, RemarksOnAFightByWhoReadsItAndWhoBroughtTroops) {
  const std::vector<WeaponUnit> troop{{1, 11010001, 200}};
  const struct {
    ArenaReportDetail report;
    std::int32_t view;
    std::pair<std::string, std::string> remarks;
  } cases[] = {
      {{.atkerId = me, .atkList = troop}, ARENA_REPORT_TYPE_1, {"mail_1042", "mail_1041"}},
      {{.atkerId = other, .defList = troop}, ARENA_REPORT_TYPE_1, {"mail_1041", "mail_1042"}},
      {{.result = 0, .atkList = troop}, ARENA_REPORT_TYPE_2, {"mail_1041", "mail_1042"}},
      {{.atkList = troop, .defList = troop, .defLoseList = {{11010001, 50}}},
       ARENA_REPORT_TYPE_2,
       {"mail_1044", ""}}};
  for (const auto& [report, view, remarks] : cases) EXPECT_EQ(resultRemarks(report, view), remarks);
}

}  // namespace
}  // namespace kite
