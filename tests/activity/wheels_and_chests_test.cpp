/*
 * Exercises activity draws at three levels: the config tables and the raffle arithmetic on their
 * own, the client's draw pages fed with made-up answers, and a local server asked by two phones.
 * The client tests go through show(), which lists, opens and details an activity; then receive()
 * delivers an answer and play() lets time run until a result may or may not be on the screen. The
 * server tests put an activity on stage with a cheat, set its counters, and compare refusal codes,
 * details and the bag. Both halves rest on the same message fields, so a change to what a
 * parameter means has to be made on both sides.
 */
#include "client.h"
#include "kite/config/armory/armory.h"
#include "kite/kit/screen/popup.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/campaign/fight_manager.h"
#include "kite/message/role/naming.h"
#include "kite/module/activity_module/host.h"
#include "kite/rule/activity/draw/assembly.h"
#include "kite/rule/activity/draw/chest_draws.h"
#include "kite/rule/activity/draw/conscription.h"
#include "kite/rule/activity/draw/flop_cards.h"
#include "kite/rule/activity/draw/ids.h"
#include "kite/rule/activity/draw/prize_boards.h"
#include "kite/rule/activity/draw/raffles.h"
#include "server/activity/run.h"
#include "server/bag/bag.h"
#include "server/phone.h"

namespace kite {
namespace {

using namespace activity;

constexpr std::int32_t serverRaffle = 12096, ruinsQuest = 12066;

// Tables whose pages are no part of the game are served all the same. Each column holds pools.
TEST(WheelsAndChests, TablesThatNoPageReadsHoldThingsThatExist) {
  // A leading asterisk marks a column that is one cell; the other names are passed to series(),
  // which yields several pools. An empty list stands for a table without pools, whose "purchase"
  // cell is checked instead.
  const std::pair<const char*, std::vector<const char*>> tables[] = {
      {"Act_12062_ExchangeCfg", {}},
      {"Act_12064Cfg", {"reward_", "neirong_"}},
      {"Act_12072Cfg", {"*reward", "reward_"}},
      {"Act_12091Cfg", {"reward_", "showreward_"}},
      {"Act_12106Cfg", {"chests_", "preview_", "gift_"}}};
  const auto exists = [](std::int64_t id) {
    return config<DaoJbiaoCfg>().find(std::int32_t(id)) != nullptr;
  };
  for (const auto& [table, columns] : tables) {
    // Step 1 alone is read from a table. The assertion that follows ends the test if it is absent,
    // since the checks below would have no row to read.
    const Cell first = activityTable(table).step(1);
    ASSERT_TRUE(first) << table;
    if (columns.empty()) EXPECT_TRUE(exists(first["purchase"].number())) << table;
    for (std::string column : columns) {
      // "*reward" becomes a vector holding the one cell "reward", so both kinds of column run
      // through the same loop.
      const bool isOne = column.starts_with('*');
      const auto pools = isOne ? std::vector{first[column.substr(1)]} : first.series(column);
      // Without this check a misspelt or missing column would pass, because the loop over no pools
      // checks nothing.
      EXPECT_FALSE(pools.empty()) << table << " " << column;
      for (Cell pool : pools) {
        EXPECT_FALSE(pool.prizes().empty()) << table << " " << column;
        for (const Prize& prize : pool.prizes())
          EXPECT_TRUE(exists(prize.item.id) && prize.item.count > 0) << table << " " << column;
      }
    }
  }
}

// The bar does not grow in proportion to the entries: a single entry fills a fifth of it and ten
// fill two fifths. At 49 the third prize is held and the bar stands at 0.792; one more entry
// brings the fourth prize and a full bar. With 9000 entries both stay at their upper end.
TEST(WheelsAndChests, APrizeOfTheRaffleIsReachedWithItsEntries) {
  const ActivityState state{.icon = {.id = serverRaffle}};
  const struct {
    std::int64_t entries;
    int prize;
    double filled;
  } cases[] = {{0, 0, 0}, {1, 1, 0.2}, {10, 2, 0.4}, {49, 3, 0.792}, {50, 4, 1}, {9000, 4, 1}};
  for (const auto& [entries, prize, filled] : cases) {
    EXPECT_EQ(prizeReached(state, entries), prize) << entries;
    EXPECT_NEAR(raffleProgress(state, entries), filled, 1e-9) << entries;
  }
}

// Joins the test framework with the simulated client, so that a test can send server messages, let
// time run and look at the screen.
struct DrawStages : testing::Test, Client {
  // The list has to come first, for it makes the activity known with status 1 before it is opened;
  // the detail follows, as an answer to the opened page would. The id is written into the detail
  // here, so callers give just the fields they care about.
  void show(std::int32_t id, ActInfoRsp detail = {}) {
    ActStateListRsp list;
    list.infoList.push_back({.id = id, .status = 1});
    receive(list);
    openActivity(id);
    detail.id = id;
    receive(detail);
    play(0.2);
  }
  // Half a second passes before the node is looked up, and callers that count time must add it. A
  // failed assertion returns from this method alone, and the test that called it goes on.
  void press(std::string_view name) {
    play(0.5);
    auto* node = stage.root().find(name);
    ASSERT_TRUE(node) << name;
    tap(node->toScreen({node->size().width / 2, node->size().height / 2}));
  }
  // Draw pages use one of two windows for a result, and either of them counts.
  static bool hasResult() {
    return the<Popups>().isOpen("MilitaryGiftAlert") ||
           the<Popups>().isOpen("ActivityDrawGiftAlert");
  }
};

// The page is closed 0.1 seconds after the answer, while the prize is still being presented. Any
// timer left behind would then show a result, or leave isFighting() true, within the next twelve
// seconds.
TEST_F(DrawStages, AWindowThatClosesWhileAPrizeIsOnItsWayShowsNoneLater) {
  for (std::int32_t id : {shipResearch, tankWheel, adjutantChests, 12118, grandChests}) {
    show(id);
    const ActLotteryRsp answer{
        .id = id, .num = 1, .index = 9, .itemList = {{24000001, 1}}, .type = 2};
    receive(answer);
    play(0.1);
    closeModule<CoreOperationsMod>();
    // Opened again before time runs on, so that a leftover presentation would meet a live page of
    // the same activity.
    show(id);
    play(12);
    EXPECT_FALSE(hasResult()) << id;
    EXPECT_FALSE(the<FightManager>().isFighting()) << id;
    // Now the same answer is left to run its full course on the reopened page. The fighting state
    // must end this way too, which shows that the interrupted draw did not upset the count or flag
    // for the next one.
    receive(answer);
    play(12);
    EXPECT_FALSE(the<FightManager>().isFighting()) << id;
    closeModule<CoreOperationsMod>();
  }
}

// The first pass lets the wheel run and checks that no result comes early; the second taps the
// skip switch and wants the result soon after. One tank is still on its way after 2 seconds and
// three after 5, while a prize that is on no cell has nothing to run for and gets 0 seconds.
TEST_F(DrawStages, TheTankWheelFetchesEachPrizeOrSkipsToTheResult) {
  const ActItem tank{11010004, 1}, tanks{11010004, 2}, onNoCell{24000001, 77};
  const struct {
    std::vector<ActItem> items;
    double seconds;  // it still runs just before, and shows its result soon after
  } cases[] = {{{tank}, 2}, {{onNoCell}, 0}, {{tank, tanks, tank}, 5}};
  show(tankWheel);
  for (bool skips : {false, true}) {
    for (const auto& [items, seconds] : cases) {
      receive(ActLotteryRsp{.id = tankWheel, .num = 1, .index = 1, .itemList = items});
      if (seconds > 0) {
        // When skipping, 0.3 seconds pass here and another 0.5 inside press(), so the tap falls
        // 0.8 seconds into the run, well before even the shortest one ends.
        play(skips ? 0.3 : seconds);
        EXPECT_FALSE(hasResult()) << items.size();
        if (skips) press("skipLight");
      }
      play(skips ? 0.8 : 6);
      if (skips) EXPECT_TRUE(hasResult()) << items.size();
      // Time for the result and whatever follows it to finish before the fighting state is checked
      // and the next answer arrives.
      play(8);
      EXPECT_FALSE(the<FightManager>().isFighting()) << items.size();
    }
  }
}

// In the table, "draws" says whether a tap during the presentation sends a new request, and "ends"
// whether it brings the result at once. The missile page draws again while the first is in flight;
// the others send nothing, so a tap meant to hurry the light never pays for a second draw.
// Conscription appears with 5 free draws and with 0, because the tap has to mean the same in both
// cases.
TEST_F(DrawStages, ADrawButtonEndsALightDrawsDuringAFlightAndStopsReels) {
  const struct {
    std::int32_t id, index, item, free;
    bool draws, ends;
  } cases[] = {{shipResearch, 9, 24000001, 5, false, true},
               {ruinsQuest, 9, 24000001, 5, false, false},  // its light always runs to the end
               {missileProgram, 0, 24710011, 5, true, false},
               {conscription, 333, 24000001, 5, false, true},
               {conscription, 333, 24000001, 0, false, true}};
  for (const auto& [id, index, item, free, draws, ends] : cases) {
    // The number of free draws is put in the detail and again in the answer, so the page holds the
    // same number before and after the draw.
    show(id, {.param1 = 1, .param2 = free});
    receive(ActLotteryRsp{
        .id = id, .num = 1, .index = index, .itemList = {{item, 1}}, .param1 = 70, .param2 = free});
    if (id == shipResearch) EXPECT_TRUE(showing("Research points: 70")) << "before the prize";
    // The tap comes half a second after the answer because of the wait in press(); the light is
    // then still running.
    press("draw1");
    EXPECT_EQ(sent<ActLotteryReq>().size(), draws ? 1u : 0u) << id;
    if (ends) play(0.7);  // a light rests for a moment
    EXPECT_EQ(hasResult(), ends) << id;
    closeModule<CoreOperationsMod>();
  }
}

// The detail shown at the start already has param3 at 1, left from an earlier raid. The first case
// closes without a further detail and must tell nothing; in the others a detail arrives after the
// draw and announces a new extra prize. Closing after 0.5 or 3.3 seconds must still tell of it,
// but after 10 seconds its window has come up by itself and must not come twice.
TEST_F(DrawStages, WhoeverLeavesARaidIsToldOfItsExtraPrizeOnceAndNotOfTheOneBefore) {
  const struct {
    bool isWon;
    double seconds;  // until the page is closed
    bool isTold;
  } cases[] = {{false, 0.5, false},
               {true, 0.5, true},
               {true, 3.3, true},   // the result has just been shown
               {true, 10, false}};  // the window of the extra prize too
  for (const auto& [isWon, seconds, isTold] : cases) {
    show(YYHD_BOMBING_RUN, {.param3 = 1, .detailList = {{.index = 1, .value = 5}}});
    receive(
        ActLotteryRsp{.id = YYHD_BOMBING_RUN, .num = 10, .index = 1, .itemList = {{24000001, 1}}});
    if (isWon) receive(ActInfoRsp{.id = YYHD_BOMBING_RUN, .param3 = 1});
    play(seconds);
    // The sheet with the ordinary prizes is dismissed before the page closes, so that it does not
    // stand in front of what is looked for below.
    closePopup("rewardSheet");
    closeModule<CoreOperationsMod>();
    play(0.5);
    EXPECT_EQ(showing("Case of Gems") != nullptr, isTold) << seconds;
    // What this case brought up can go away before the next one searches the screen for the same
    // words.
    play(5);
  }
}

TEST_F(DrawStages, WhoeverLeavesWhileACardTurnsIsToldItsPrize) {
  show(supplyCards);
  receive(ActLotteryRsp{.id = supplyCards, .num = 1, .itemList = {{24000001, 1}}, .type = 7});
  receive(
      ActInfoRsp{.id = supplyCards,
                 .detailList = {{.index = 7, .status = 24000001, .value = 1, .value1 = "new"}}});
  play(0.1);
  closeModule<CoreOperationsMod>();
  play(0.5);
  EXPECT_TRUE(showing(itemThing(24000001).name));
}

// The detail grants one key. The first tap uses it and sends a request; the second comes before
// any answer, and the page already counts the key as gone and asks for gold instead of sending
// again.
TEST_F(DrawStages, AKeyOpensOneChestHoweverOftenItIsTapped) {
  show(grandChests, {.rankDetailList = {{.index = 73100212, .value = 1}}});
  press("draw1");
  press("draw1");
  const auto requests = sent<ActLotteryReq>();
  ASSERT_EQ(requests.size(), 1u);
  EXPECT_EQ(requests[0].type, 2);
  EXPECT_TRUE(showing("Spend 38 gold on \"Open one\"?"));
}

}  // namespace
}  // namespace kite

namespace server {
namespace {

using namespace kite::activity;

// The clock starts at a given day, ten hours in, so a change of day happens only where a test
// passes the time. The server is declared before the phones because members are built in that
// order and the phones need it.
struct ChestServer : testing::Test {
  LocalServer server{timeOn(20822, 10 * secondsOfHour)};
  Phone anna{server, "anna"}, boris{server, "boris"};

  // The last detail is taken, since a request can be answered by more than one and the latest
  // holds the current state.
  static ActivityState detail(Phone& who, std::int32_t id) {
    return {{.id = id}, who.ask(ActInfoReq{id}).last<ActInfoRsp>(), true};
  }
  // Gives the refusal code, which is 0 when the claim was accepted.
  static std::int32_t claim(Phone& who, std::int32_t id, std::int32_t index) {
    return who.ask(ActRewardDrawReq{id, index}).refusal();
  }
};

TEST_F(ChestServer, ResearchPointsBringFreeDrawsThatAreUsedOnce) {
  anna.cheat("stage 12104");
  EXPECT_EQ(detail(anna, researchTargets).param(2), 1);
  anna.cheat("activityCount 12104 points 400");
  // The number left is checked before each draw, so the 3 that the points bring are used up in
  // three draws and the round at 0 draws nothing.
  for (int left : {3, 2, 1, 0}) {
    EXPECT_EQ(detail(anna, researchTargets).param(2), left);
    if (left > 0) EXPECT_EQ(anna.ask(ActLotteryReq{researchTargets, 1}).refusal(), 0);
  }
  server.pass(secondsOfDay);
  EXPECT_EQ(detail(anna, researchTargets).param(2), 1);
  // The second stage ends the drawing. She has made three draws and was given a new free one
  // overnight; that one is drawn for her, so nothing is left and row 11 counts 3 + 1 = 4.
  anna.cheat("stage 12104 2");
  const auto after = detail(anna, researchTargets);
  EXPECT_EQ(after.param(2), 0);
  EXPECT_EQ(after.find(11)->value, 4) << "the last one was drawn for her";
}

// One request brings both the draw and a detail with the card in it. The mark in value1 is there
// in that detail alone: a second later the card is still known, but its mark is empty, so a page
// opened later does not turn it again.
TEST_F(ChestServer, ACardIsTurnedOnceAndTellsOfItOnlyAfterTheDraw) {
  anna.cheat("stage 12105");
  anna.cheat("addItem 20000001 100000");
  anna.ask(ActInfoReq{supplyCards});
  const auto turned = anna.ask(ActLotteryReq{supplyCards, 1, 7});
  const auto won = turned.get<ActLotteryRsp>().itemList.at(0);
  const ActivityState after{{.id = supplyCards}, turned.get<ActInfoRsp>()};
  ASSERT_TRUE(after.find(7));
  EXPECT_EQ(after.find(7)->status, won.itemId);
  EXPECT_FALSE(after.find(7)->value1.empty());
  server.pass(1);
  EXPECT_TRUE(detail(anna, supplyCards).find(7)->value1.empty());
  // Card 7 is open already, and 21 is one past the twenty cards of the board.
  EXPECT_NE(anna.ask(ActLotteryReq{supplyCards, 1, 7}).refusal(), 0);
  EXPECT_NE(anna.ask(ActLotteryReq{supplyCards, 1, 21}).refusal(), 0);

  // A covered card has no row in the detail, so counting the rows that are found counts the open
  // cards.
  const auto turnedCards = [&] {
    int count = 0;
    for (int card = 1; card <= flopCards; ++card)
      count += detail(anna, supplyCards).find(card) != 0;
    return count;
  };
  // One card is open, so the first draw of ten makes 11 and leaves nine. The second cannot be met
  // from those nine; the board is dealt anew and shows just the 10 cards of that draw.
  for (int cards : {11, 10}) {  // the nine that are left are too few, so new ones are dealt
    anna.ask(ActLotteryReq{supplyCards, 10});
    EXPECT_EQ(turnedCards(), cards);
  }
}

TEST_F(ChestServer, ATicketIsGoodForOneEntryAndOneOfThemWins) {
  anna.cheat("stage 12096");
  EXPECT_NE(claim(anna, 12096, raffleRow), 0) << "without a ticket";
  for (Phone* who : {&anna, &boris}) {
    who->ask(kite::NamingReq{who == &anna ? "Anna" : "Boris"});
    // Each gets two tickets, so the second claim is refused because of the entry already made and
    // not for want of a ticket.
    who->cheat("addItem 29001096 2");
    EXPECT_EQ(claim(*who, 12096, raffleRow), 0);
    EXPECT_EQ(claim(*who, 12096, raffleRow), kite::Code::ActivityClaimed);
  }
  // Nothing is asked here: the count of 2 reaches Anna by itself after Boris has entered, and the
  // passing second gives the server time to send it.
  server.pass(1);
  EXPECT_EQ(anna.heard().get<kite::ActInfoRsp>().param3, 2) << "the prize grows before her eyes";
  // The second stage settles the raffle. Both phones must then read the same winner from the row,
  // which shows that the choice is made once and not for each reader.
  anna.cheat("stage 12096 2");
  const auto winner = detail(anna, 12096).find(raffleRow)->value1;
  EXPECT_FALSE(winner.empty());
  EXPECT_EQ(detail(boris, 12096).find(raffleRow)->value1, winner);
}

// With 150 points the first chest holds several gifts and the second none. One claim empties the
// first, and a repeated claim gets the same refusal as a chest with too few points or one that
// does not exist.
TEST_F(ChestServer, AClaimTakesAllGiftsThatWaitInOneChest) {
  anna.cheat("stage 12114");
  anna.cheat("activityCount 12114 points1 150");
  EXPECT_EQ(claim(anna, medalChests, 2), kite::Code::ActivityGoalUnmet);
  EXPECT_EQ(claim(anna, medalChests, 1), 0);
  EXPECT_EQ(claim(anna, medalChests, 1), kite::Code::ActivityGoalUnmet);
  EXPECT_EQ(claim(anna, medalChests, 77), kite::Code::ActivityGoalUnmet);
  std::int64_t medals = 0;
  // The medals may lie in more than one place of the bag, so the stacks are added up.
  for (const auto& [place, item] : look(server.world(), anna.id).get<Bag>().base)
    if (item.itemId == 24000054) medals += item.count;
  EXPECT_EQ(medals, 3);
}

}  // namespace
}  // namespace server
