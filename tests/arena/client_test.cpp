/*
 * Drives the arena, board and fair play screens of the client with messages a server would send,
 * and checks what is shown, what is requested and what the managers keep. Contender logs a player
 * in; openLadder() and openBoard() then open a page and deliver the answers it waits for, in that
 * order. Managers are reached through the<>() and are shared by the whole client, so tests with
 * several cases close a module or clear alerts between them. sent<>() hands out the requests made
 * since it was last asked.
 */
#include "client.h"

#include <gtest/gtest.h>

#include "kite/event/arena/arena.h"
#include "kite/event/arena/board.h"
#include "kite/event/campaign/fight.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/arena/arena_manager.h"
#include "kite/manager/arena/chess_manager.h"
#include "kite/manager/arena/fair_play_manager.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/manager/chat/chat_links.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/troop/roster.h"
#include "kite/message/campaign/fight.h"
#include "kite/message/corps/corps.h"
#include "kite/message/error.h"
#include "kite/message/login/login.h"
#include "kite/message/role/role.h"
#include "kite/message/war/event_state.h"
#include "kite/module/arena_module/arena_share.h"
#include "kite/rule/arena/fair_play.h"

namespace kite {
namespace {

// Both ids are beyond the range of 32 bits, so an id that is narrowed on the way no longer
// matches.
constexpr std::int64_t me = 10000000001, rival = 10000000002;

struct Contender : testing::Test, Client {
  // The own role id is set before the login answer, which adds the corps and level 20 that the
  // ladder and the board rely on.
  Contender() {
    the<RoleManager>().setRoleId(me);
    receive(PlayerLoginRes{.playerData = {{{"junTuanId", 7}, {"dengJi", 20}}, {}}});
  }
  // Waits a second for the page to settle, taps the middle of the node and gives the tap 0.3
  // seconds to take effect. Tests that measure time have to add both.
  void press(std::string_view name) {
    play(1);
    const auto* node = stage.root().find(name);
    ASSERT_TRUE(node) << name;
    tap(node->toScreen({node->size().width / 2, node->size().height / 2}));
    play(0.3);
  }
  void openLadder(std::int32_t initial, bool hasUnits, std::int32_t times, std::int32_t granted,
                  std::int64_t cooldown) {
    // Closing first lets a table of cases start each time with a fresh page, on which the rival
    // holds rank 4 and the player rank 5.
    closeModule<ArenaMod>();
    open(ArenaMod{});
    receive(ArenaInfoRsp{.arenaRank = {{rival, 4, "Rival"}, {me, 5, "Me"}},
                         .times = times,
                         .ttlTimes = granted,
                         .cdTime = {cooldown}});
    // The flag serves as the length of the vector: false gives no units and true gives one entry.
    receive(ArenaFormationRsp{{.unitList = std::vector<WeaponUnit>(hasUnits, {1, 11010001, 5})},
                              initial});
  }
  // Places the rival on grid 2 and the player on grid 4. The action power comes with the ranking
  // of the race, not with the road.
  void openBoard(std::int64_t power) {
    open(ChessMod{});
    receive(BfnStepRsp{{{.gid = 2, .pList = {rival}}, {.gid = 4, .pList = {me}}}});
    receive(
        RankInfoRsp{.type = RankType::Race, .rankList = {{.id = me, .value = 4, .value1 = power}}});
  }
};

TEST_F(Contender, OpenRankingsOfTheBoardAreThoseOfTheNewDay) {
  open(ChessRankMod{});
  play(0.5);
  // Asking drops the request made on opening, so the one counted below comes from the change of
  // day.
  sent<CorpsBigRicherStepRankReq>();
  receive(TimeTriggerNotify{});
  EXPECT_EQ(sent<CorpsBigRicherStepRankReq>().size(), 1);
}

// Each row removes the obstacle of a row before it and leaves later ones standing, so the message
// shown proves the order: troop, first formation, challenges left, then cooldown. Clearing the
// cooldown costs 2 for each minute begun: 60 seconds cost 2 and 70 cost 4.
TEST_F(Contender, AChallengeIsCheckedInOrder) {
  const struct {
    std::int32_t initial;
    bool hasUnits;
    std::int32_t times, granted;
    std::int64_t cooldown;
    std::string shown;
  } cases[] = {
      {0, false, 0, 5, 90, getLang("army_nothing_to_place")},
      {0, true, 0, 5, 90, getLang("arena_1031")},
      {1, false, 0, 5, 90, getLang("arena_1022")},
      {1, true, 0, 7, 90, getLang("arena_1023")},
      {1, true, 0, 6, 90, getLang("arena_1024", 20)},
      {1, true, 1, 5, 60, getLang("arena_1025", 2)},
      {1, true, 1, 5, 70, getLang("arena_1025", 4)},
  };
  for (const auto& [initial, hasUnits, times, granted, cooldown, shown] : cases) {
    openLadder(initial, hasUnits, times, granted, cooldown);
    press("challenge4");
    EXPECT_TRUE(showing(shown)) << shown;
    EXPECT_TRUE(sent<ArenaChallengeReq>().empty()) << shown;
    // An alert left open would cover the button, or be found, in the next case.
    the<AlertManager>().clearAlertAll();
  }
}

// 130 seconds are three minutes begun and cost 6. After 100 seconds 30 are left, which cost 2,
// though an answer about bought challenges came in between and could have restarted the count.
TEST_F(Contender, TheCooldownRunsOnThroughRefreshesAndIsNotPaidForAnOpponentWhoHasMoved) {
  openLadder(1, true, 1, 5, 130);
  press("challenge4");
  ASSERT_TRUE(showing(getLang("arena_1025", 6)));
  pass(100);
  receive(ArenaBuyTimesRsp{6});
  play(0.6);
  ASSERT_TRUE(showing(getLang("arena_1025", 2)));
  // While the question is open, rank 4 passes to somebody else. Confirming must then not pay for
  // the cooldown, as the opponent meant is no longer there.
  receive(ArenaInfoRsp{.arenaRank = {{rival + 1, 4}, {me, 5}}, .times = 1, .cdTime = {30}});
  tap("Confirm");
  EXPECT_TRUE(sent<ArenaCleanCdTimeReq>().empty());
}

TEST_F(Contender, ABetterRankIsAnnouncedOnlyAfterTheBattleForIt) {
  openLadder(1, true, 1, 5, 0);
  const auto end = [&] {
    receive(FightResV2{.result = 1});
    closeModule<FightMod>();
    play(0.1);
  };
  press("challenge4");
  // The new rank arrives while the battle is still being shown. It is held back until the fight
  // closes, or it would give the outcome away.
  receive(ArenaInfoRsp{.arenaRank = {{me, 4}, {rival, 5}}});
  end();
  EXPECT_TRUE(showing(getLang("arena_1033", 4)));
  play(10);
  // A fight that has nothing to do with the ladder ends in the same way and must not repeat the
  // announcement; the ten seconds before it let the first one vanish.
  the<FightManager>().reqFight({.id = 1}, {});
  end();
  EXPECT_FALSE(showing(getLang("arena_1033", 4)));
}

TEST_F(Contender, ReportsAreSortedOnArrivalAndKeptApartByReadType) {
  // Id, read mark and time. Unread reports come first and later ones before earlier ones, which
  // gives 3, 2, 1 although report 1 is the newest.
  const std::vector<ArenaReportBrief> briefs{{1, 1, 300}, {2, 0, 100}, {3, 0, 200}};
  receive(ArenaReportRsp{briefs, briefs});
  receive(FairPlayReportRsp{briefs});
  auto &arena = arenaReportsOf(ArenaReport), &fair = arenaReportsOf(FairPlayReport);
  // Reading report 3 lowers the unread count of this list alone and leaves its place unchanged: a
  // new sort would have moved it behind 2.
  receive(ArenaReadReportRsp{ArenaReport, 3, {{.id = 3, .type = 1}}});
  std::vector<std::int64_t> order;
  for (const auto& brief : arena.list()) order.push_back(brief.id);
  EXPECT_EQ(order, (std::vector<std::int64_t>{3, 2, 1}));
  EXPECT_EQ(arena.unread(), 1);
  EXPECT_EQ(fair.unread(), 2);

  // Id 0 deletes the whole list. The detail already fetched stays available, and the other two
  // lists keep their three entries each.
  receive(ArenaDelReportRsp{ArenaReport, 0});
  EXPECT_TRUE(arena.list().empty() && arena.getReportDetail(3));
  EXPECT_EQ(fair.list().size() + the<ArenaManager>().getTopTenReportList().size(), 6);
}

// A shared report travels as text with separators, and the second name contains such signs. The
// link must still lead to owner, report and read type, whichever side the player fought on.
TEST_F(Contender, ALinkLeadsBackToItsReportWhateverTheNames) {
  const ArenaReportDetail attack{
      .id = 1234, .result = 1, .atkerId = me, .defId = 901, .defName = "Dobbs"};
  const ArenaReportDetail defense{.id = 1234, .atkerId = rival, .defId = me, .atkerName = "a#b|c"};
  const std::tuple<ArenaReportDetail, std::int32_t, const char*> cases[] = {
      {attack, ArenaReport, "Recruit Dobbs and won"}, {defense, FairPlayReport, "and won"}};
  for (const auto& [report, readType, words] : cases) {
    const auto link = expandShare(arenaSharePayload(report, readType).text());
    EXPECT_NE(link.find(words), link.npos) << link;
    // The closing tag is cut off before the link is followed.
    chatInfoLinkto(link.substr(0, link.rfind("</z>")));
    const auto asked = sent<ArenaShareReportReq>();
    ASSERT_EQ(asked.size(), 1) << link;
    EXPECT_TRUE(sameFields(asked[0], ArenaShareReportReq{me, 1234, readType})) << link;
  }
}

// The rival's move meets the player in a duel, which must not leave the die locked once it has
// been shown. Two rounds are needed: the second proves that a refusal gives the die back as well.
TEST_F(Contender, BeingMetInADuelOrRefusedLeavesTheDieUsable) {
  openBoard(3);
  receive(BfDiceNotify{.roleId = rival,
                       .roundList = {{.diceNum = 4, .bActId = me, .aResult = 1, .bResult = 2}}});
  play(10);
  for (int attempt = 0; attempt < 2; ++attempt) {
    press("roll");
    const auto rolls = sent<BfDiceReq>();
    ASSERT_EQ(rolls.size(), 1);
    EXPECT_EQ(rolls[0].type, RollDie);
    receive(ErrCodeNotify{Code::Impossible});
  }
}

TEST_F(Contender, PowerThatComesBackCanBeUsedAtOnce) {
  openBoard(0);
  receive(BfBUffPowerRsp{1});
  press("roll");
  EXPECT_EQ(sent<BfDiceReq>().size(), 1);
}

// A move can end by running out, by closing the page, by a new race or by being removed from the
// corps. Each way has to end the fighting state that holds other windows back, and forget the
// pieces.
TEST_F(Contender, PopUpsAreReleasedHoweverAMoveEnds) {
  const std::function<void()> endings[] = {
      [this] { play(12); }, closeModule<ChessMod>,
      [this] { receive(BfnStepRsp{.refreshType = BoardHasNewRace}); },
      [this] { receive(CorpsKickoutNotify{}); }};
  for (const auto& end : endings) {
    openBoard(3);
    receive(BfDiceNotify{.roleId = rival, .roundList = {{.diceNum = 8}}});
    // Far enough into a walk from grid 2 to 8 that the move is still running when the ending
    // strikes.
    play(2.5);
    EXPECT_TRUE(the<FightManager>().isFighting());
    end();
    play(0.2);
    EXPECT_FALSE(the<FightManager>().isFighting());
    EXPECT_TRUE(the<ChessManager>().getRoleData().empty());
  }
}

// One piece is ahead on grid 8 and another stands before the player on grid 4, so the rank is 1 +
// 1 + 1 = 3. An item counts only while its second number is 1.
TEST_F(Contender, TheRoadTellsRankAndItems) {
  auto& chess = the<ChessManager>();
  receive(BfnStepRsp{{{.gid = 2, .pList = {5}, .trapDt = {2, 0}},
                      {.gid = 3, .trapDt = {2, 1}},
                      {.gid = 4, .pList = {6, me, 7}, .trapDt = {5, 1}},
                      {.gid = 8, .pList = {8}}}});
  EXPECT_EQ(chess.getCurrentRank(), 3);
  EXPECT_EQ(chess.getTrapId(2), 0);
  EXPECT_EQ(chess.getTrapId(3), 6);  // the fixed gift
  EXPECT_EQ(chess.getTrapId(4), 5);
  // The update empties the player's own grid. The rank last known is kept, and the position falls
  // back to 0.
  receive(BFUpdateGridNotify{{.gid = 4}});
  EXPECT_EQ(chess.getCurrentRank(), 3);
  EXPECT_EQ(chess.getPositionIndex(me), 0);
}

// Season 99 lies beyond the table, so the last row supplies the carriers. Equipment arrives for
// slot 3 before slot 1 and both must be kept, for the attacking troop alone.
TEST_F(Contender, LateSeasonsUseTheLastRosterAndEachTroopHasItsOwnEquipment) {
  receive(FairPlayInfoRsp{.season = 99});
  receive(FairPlayArmyInfoRsp{.armyType = FairAttack});
  receive(FairPlayArmyInfoRsp{.armyType = FairDefense});
  for (const std::int32_t slot : {3, 1})
    receive(FairPlayShipEquipRsp{1, slot, seasonEquipment().front(), FairAttack});
  const auto carrier = FairPlayManager::roster(FairAttack).carrier(1);
  ASSERT_TRUE(carrier);
  EXPECT_EQ(carrier->data.id, config<GPsaijiCfg>().last()->hangmu.front());
  EXPECT_EQ(carrier->data.weaponList.size(), 2);
  EXPECT_TRUE(FairPlayManager::roster(FairDefense).carrier(1)->data.weaponList.empty());

  // A settled season can still be visited but offers no challenges; a closed one offers neither.
  const std::tuple<std::int32_t, bool, std::int32_t> states[] = {
      {SeasonFighting, true, 5}, {SeasonSettled, true, 0}, {SeasonClosed, false, 0}};
  for (const auto& [state, isOpen, left] : states) {
    receive(KfzStateNotify{KfzEvent::FairPlay, state});
    EXPECT_EQ(the<FairPlayManager>().isOpen(), isOpen);
    EXPECT_EQ(the<FairPlayManager>().getSurplusChallengeNum(), left);
  }
}

}  // namespace
}  // namespace kite
