/*
 * Checks the rules of several draw activities, first as plain functions against tables of numbers
 * and then through a phone that asks a local server. DrawServer::start() puts an activity on
 * stage, hands out means to pay with and asks for the list and the detail, as a client does before
 * it draws. The tests then read gold and bag directly from the world before and after a request,
 * and compare the difference with the answer. Refused requests stand between accepted ones, so
 * that a refusal which changed something would upset the numbers that follow.
 */
#include "kite/core/random.h"
#include "kite/data/resources.h"
#include "kite/rule/activity/draw/bombing_run.h"
#include "kite/rule/activity/draw/cards_and_gifts.h"
#include "kite/rule/activity/draw/ids.h"
#include "kite/rule/activity/draw/prize_pick.h"
#include "kite/rule/activity/draw/turntable.h"
#include "kite/rule/activity/pointer_run.h"
#include "server/activity/run.h"
#include "server/bag/bag.h"
#include "server/phone.h"

namespace server {
namespace {

// The number of steps is fixed along with the resting place, as it decides how long the pointer
// runs. From 315 to 45 the way leads on through zero and takes 183 steps, fewer than the 221 from
// -90.
TEST(PointerRun, RestsOnItsSectorAfterSixTurnsAndMore) {
  const struct {
    double from, to;
    int steps;
  } cases[] = {{-90, 360, 270}, {-90, 45, 221}, {315, 45, 183}};
  for (const auto& [from, to, steps] : cases) {
    PointerRun run(from, to);
    int made = 0;
    // The limit of 1000 turns a run that never ends into a failed comparison instead of a test
    // that hangs.
    for (; !run.isOver() && made < 1000; ++made) run.step();
    EXPECT_EQ(made, steps) << from << " to " << to;
    // The comparison is exact: the run must end on its target and not merely near it, with 360
    // read as 0.
    EXPECT_EQ(run.angle(), std::fmod(to, 360));
  }
}

// A position of 0, before any detail has come, costs the same as position 1. Prices rise up to
// position 5; position 6 lies past the list, where the last prices remain and isPickedOut()
// becomes true.
TEST(PrizePick, EachDrawCostsMoreUntilTheListEnds) {
  const struct {
    std::int64_t next, gems, once, five;
    bool isOut;
  } cases[] = {{0, 100000, 5, 66, false},
               {1, 100000, 5, 66, false},
               {3, 5000000, 13, 97, false},
               {5, 50000000, 22, 110, false},
               {6, 50000000, 22, 110, true}};
  for (const auto& [next, gems, once, five, isOut] : cases) {
    ActivityState state{.icon = {.id = YYHD_PRIZE_PICK}};
    // Both counters get the same position, since the prices for gems and for gold are asked of one
    // state.
    state.detail.param3 = state.detail.param4 = next;
    EXPECT_EQ(pickPrice(state, PickForGems), gems) << next;
    EXPECT_EQ(pickPrice(state, PickOnce), once) << next;
    EXPECT_EQ(pickPrice(state, PickFive), five) << next;
    EXPECT_EQ(isPickedOut(state), isOut) << next;
  }
}

struct DrawServer : testing::Test {
  // A destructor runs after a failed assertion too, so the resources of "res" are in place again
  // for whichever test comes next.
  ~DrawServer() override { useResources("res"); }
  LocalServer server{timeOn(20822, 10 * secondsOfHour)};
  Phone anna{server, "anna"};

  // The activity must be on stage before it can be listed or asked for. The answers are dropped,
  // so a test sees just those to its own requests.
  void start(std::int32_t id) {
    anna.cheat("stage " + std::to_string(id));
    anna.cheat("addItem 20000001 100000");
    anna.ask(ActStateListReq{});
    anna.ask(ActInfoReq{id});
  }
  std::int64_t gold() { return roleAt(server.world(), anna.id).jinBi; }
  // Adds up the places of the bag that hold this item, as one kind may fill several.
  std::int64_t owned(std::int32_t itemId) {
    std::int64_t count = 0;
    for (const auto& [place, item] : look(server.world(), anna.id).get<Bag>().base)
      if (item.itemId == itemId) count += item.count;
    return count;
  }
};

TEST_F(DrawServer, TheTurntablePaysBackMoreThanEachTurnCostsAndKeepsItsSecret) {
  start(YYHD_TURNTABLE);
  const ActivityState state{.icon = {.id = YYHD_TURNTABLE}};
  for (int number = 1; number <= 5; ++number) {
    // Done before each turn and before the gold is noted, so that what it brings does not count as
    // a gain of the turn.
    anna.cheat("chongZhi 648 0 1");
    const auto before = gold();
    const Heard heard = anna.ask(ActRewardDrawReq{YYHD_TURNTABLE});
    ASSERT_EQ(heard.refusal(), 0) << number;
    const auto turn = heard.get<ActRewardDrawRsp>();
    const auto price = turnOf(state, number).price;
    // The answer carries the factor in ten thousandths: with a price of 100 and a factor of 15000,
    // 100 * 15000 / 10000 gives 150 back, a gain of 50.
    EXPECT_EQ(turn.info.status, price * turn.info.index / 10000);
    EXPECT_GT(turn.info.status, price);
    EXPECT_EQ(gold(), before - price + turn.info.status);
    EXPECT_EQ(turn.subIndex, number + 1);
    EXPECT_TRUE(heard.all<ActInfoRsp>().empty()) << "it would tell the result before the pointer";
  }
  // There are five turns, and the sixth is refused as over.
  EXPECT_EQ(anna.ask(ActRewardDrawReq{YYHD_TURNTABLE}).refusal(), Code::ActivityOver);
  EXPECT_EQ(counted(look(server.world(), anna.id), measure(Deed::Spent, GameDef::ITEM_GOLD)), 0)
      << "what comes back was not spent";
}

// The first draw is an ordinary one. With the luck set to 195 the next must land on one of the two
// special places, 5 or 10, and the luck then reads 15: it is reduced, not wiped out.
TEST_F(DrawServer, EnoughLuckBuysASpecialPrize) {
  start(YYHD_DOUBLE_FORTUNE);
  anna.ask(ActLotteryReq{YYHD_DOUBLE_FORTUNE});
  anna.cheat("activityCount 12207 luck 195");
  const auto drawn = anna.ask(ActLotteryReq{YYHD_DOUBLE_FORTUNE}).get<ActLotteryRsp>();
  EXPECT_TRUE(drawn.index == 5 || drawn.index == 10) << drawn.index;
  EXPECT_EQ(anna.ask(ActInfoReq{YYHD_DOUBLE_FORTUNE}).get<ActInfoRsp>().param2, 15);
}

TEST_F(DrawServer, TheLastIslandBringsTheExtraPrizeOnceAndNewIslands) {
  start(YYHD_BOMBING_RUN);
  // The prize is read from the table, so the test holds when another item is put there.
  const std::int32_t extra =
      ActivityState{.icon = {.id = YYHD_BOMBING_RUN}}.cell("rewardshow_2").items()[0].id;
  ActivityState state{.icon = {.id = YYHD_BOMBING_RUN}};
  // Damage varies, so raids of ten are made until param3 reports the extra prize, which must not
  // be in the bag before that. Ten raids are the limit; if they do not suffice, the count below
  // fails.
  for (int raid = 0; raid < 10 && state.detail.param3 == 0; ++raid) {
    EXPECT_EQ(owned(extra), 0);
    state.detail = anna.ask(ActLotteryReq{YYHD_BOMBING_RUN, 10}).get<ActInfoRsp>();
  }
  EXPECT_EQ(owned(extra), 1);
  for (const auto& island : raidIslandsOf(state)) EXPECT_GT(island.left, 0);
  anna.ask(ActLotteryReq{YYHD_BOMBING_RUN, 10});
  EXPECT_EQ(owned(extra), 1);
}

TEST_F(DrawServer, AttacksThatAreLeftAfterTheLastBaseBeginTheNextVoyage) {
  // Seeded before the activity starts, so the outcome of the attacks is the same in every run.
  seedRandom(1);
  start(YYHD_VOYAGE);
  const std::int32_t last = 8;
  // Two bases short of the last, ten attacks are more than enough. The answer still names base 8
  // as the one reached, although the rest of the attacks are already spent on the next voyage,
  // whose number is in the detail.
  anna.cheat("activityCount 12151 site " + std::to_string(last - 2));
  const auto heard = anna.ask(ActLotteryReq{YYHD_VOYAGE, 10});
  EXPECT_EQ(heard.get<ActLotteryRsp>().index, last);
  EXPECT_GT(heard.get<ActInfoRsp>().param3, 1);
}

// The first five rows are islands and the goals begin at row 5. Ten draws meet the first two
// goals, of which the second is claimed; it has to keep its place between a claimable and an unmet
// one, because rows are read by position.
TEST_F(DrawServer, IslandsComeFirstInTheDetailWhateverGoalsAreClaimed) {
  start(YYHD_BOMBING_RUN);
  anna.cheat("activityCount 12148 draws 10");
  EXPECT_EQ(anna.ask(ActRewardDrawReq{YYHD_BOMBING_RUN, 2}).refusal(), 0);
  const auto rows = anna.ask(ActInfoReq{YYHD_BOMBING_RUN}).get<ActInfoRsp>().detailList;
  ASSERT_EQ(rows.size(), 10u);
  EXPECT_EQ(rows[4].value, 104);
  EXPECT_EQ(rows[5].status, ActClaimable);
  EXPECT_EQ(rows[6].status, ActClaimed);
  EXPECT_EQ(rows[7].status, ActUnmet);
}

TEST_F(DrawServer, APickedPrizeJoinsItsOwnPoolOnly) {
  start(YYHD_PRIZE_PICK);
  constexpr std::int32_t choice = 100;
  // A choice travels as a reward request with 100 in its last field; the prize comes before the
  // pool.
  const auto choose = [&](std::int32_t prize, std::int32_t pool) {
    return anna.ask(ActRewardDrawReq{YYHD_PRIZE_PICK, prize, pool, choice}).refusal();
  };
  const auto draw = [&](PickType type) {
    return anna.ask(ActLotteryReq{YYHD_PRIZE_PICK, 0, type}).refusal();
  };
  EXPECT_EQ(draw(PickOnce), Code::Impossible) << "nothing is chosen";
  EXPECT_EQ(choose(9, 2), Code::Impossible);
  EXPECT_EQ(choose(1, 3), Code::Impossible);
  EXPECT_EQ(choose(8, 2), 0);
  // The choice was made for pool 2, so a draw for gems still finds nothing chosen. The count of 5
  // is refused as well, since the type decides how many are drawn.
  EXPECT_EQ(draw(PickForGems), Code::Impossible);
  EXPECT_EQ(anna.ask(ActLotteryReq{YYHD_PRIZE_PICK, 5, PickOnce}).refusal(), Code::Impossible);
  // The first draw is free, and the refused ones before it have not used that up.
  for (std::int64_t price : {0, 8, 13}) {
    const auto before = gold();
    EXPECT_EQ(draw(PickOnce), 0);
    EXPECT_EQ(before - gold(), price);
  }
}

TEST_F(DrawServer, CardsPayWhatIsLeftOnTheBoard) {
  start(YYHD_NINE_CARDS);
  const auto turn = [&](std::int32_t count, std::int32_t card) {
    return anna.ask(ActLotteryReq{YYHD_NINE_CARDS, count, card});
  };
  EXPECT_EQ(turn(1, 4).refusal(), 0);
  EXPECT_EQ(turn(1, 4).refusal(), Code::Impossible) << "it is open";
  EXPECT_EQ(turn(1, 10).refusal(), Code::Impossible);
  const auto before = gold();
  // Ten are asked for with one of nine cards open, so eight are turned and eight paid for: 8 * 38
  // = 304.
  EXPECT_EQ(turn(10, 0).get<ActLotteryRsp>().itemList.size(), 8u);
  EXPECT_EQ(before - gold(), 8 * 38);
  // A count of 0 with this code covers the board again. Card 4 then has no row, while the goal
  // keeps its 1 + 8 = 9 turns.
  const ActivityState covered{.detail = turn(0, coverCards).get<ActInfoRsp>()};
  EXPECT_EQ(covered.find(4), nullptr);
  EXPECT_EQ(covered.value(101), 9) << "each card counts once toward the goals";
}

TEST_F(DrawServer, OnlyOneOfThreeGiftsIsGiven) {
  start(YYHD_GIFT_TRIO);
  const auto items = [&] {
    std::int64_t all = 0;
    for (const auto& [place, item] : look(server.world(), anna.id).get<Bag>().base)
      all += item.count;
    return all;
  };
  const auto before = items();
  // Three gifts are shown but the bag grows by the first one's amount alone, so the order in the
  // answer tells which was given.
  const auto shown = anna.ask(ActLotteryReq{YYHD_GIFT_TRIO}).get<ActLotteryRsp>().itemList;
  ASSERT_EQ(shown.size(), 3u);
  EXPECT_EQ(items() - before, shown[0].count);
}

}  // namespace
}  // namespace server
