/*
 * Checks the rules of the activities directly, with no server and no client. A test builds a
 * state, often over a table it has replaced, and compares the goals, packs, prices or bonuses
 * derived from it. The lights and reels are stepped by hand until they stop, and their steps are
 * counted, so the length of an animation is fixed as well as its end.
 */
#include <gtest/gtest.h>

#include "kite/data/resources.h"
#include "kite/rule/activity/bonuses.h"
#include "kite/rule/activity/draw/reel_run.h"
#include "kite/rule/activity/light_run.h"
#include "kite/rule/activity/shop/discount_shop.h"
#include "kite/rule/activity/tables.h"

namespace kite::activity {
namespace {

struct ActivityTables : testing::Test {
  // Replaced tables outlive the test that replaced them. Loading the resources again here also
  // happens after a failed assertion, so that the next test starts from the usual tables.
  ~ActivityTables() override { useResources("res"); }
  static ActivityState stateOf(std::int32_t id, std::int32_t grade = 1) {
    return {.icon = {.id = id, .status = 1, .dangCi = grade}, .hasDetail = true};
  }
};

// The goal of 4500000000 doesn't fit into 32 bits, so a narrower comparison would fail here. The
// row has key 11, the key base of 10 plus goal 1. Reading "01 00 11 22 " for Counter: without a
// row the counter in param1 decides, 0 below the goal and 1 at it; with a row its status is taken
// whatever the value.
TEST_F(ActivityTables, AGoalIsClaimableByItsRule) {
  ASSERT_TRUE(
      replaceConfig("Act_7Cfg", "{{condition_1 = 4500000000, reward_1 = {{20000001, 1}}}}"));
  // For no row and the statuses 0, 1 and 2: the state one below the goal, and at it.
  const std::pair<GoalRule, std::string> cases[] = {{GoalRule::RowStatus, "00 00 11 22 "},
                                                    {GoalRule::RowValue, "00 01 01 22 "},
                                                    {GoalRule::Counter, "01 00 11 22 "},
                                                    {GoalRule::AnyRow, "01 22 22 22 "}};
  for (const auto& [rule, expected] : cases) {
    std::string states;
    for (int status = -1; status <= 2; ++status, states += ' ') {
      for (std::int64_t value : {4499999999, 4500000000}) {
        auto state = stateOf(7);
        state.detail.param1 = value;
        if (status >= 0) state.put(11) = {.index = 11, .status = status, .value = value};
        states +=
            std::to_string(goalsOf(state, {.keyBase = 10, .rule = rule, .counterIn = 1})[0].status);
      }
    }
    EXPECT_EQ(states, expected) << int(rule);
  }
}

// The empty reward_2 is skipped but uses up its key, so the next goal is 3. The missing reward_4
// ends the list, and reward_5 is not reached. Grades 0 and 9 have no row of their own and give the
// same goals as grade 1.
TEST_F(ActivityTables, GoalsEndAtAGapAndKeepTheirKeysPastOneWithoutRewards) {
  ASSERT_TRUE(
      replaceConfig("Act_7Cfg", R"({{reward_1 = {{1, 1}}, reward_2 = {}, reward_3 = {{3, 1}},
                                            reward_5 = {{5, 1}}}})"));
  for (int grade : {0, 1, 9}) {
    std::vector<std::int32_t> keys;
    for (const Goal& goal : goalsOf(stateOf(7, grade), {})) keys.push_back(goal.key);
    EXPECT_EQ(keys, (std::vector{1, 3})) << "at grade " << grade;
  }
}

TEST(RunningLights, SlowDownAndRestOnTheirStop) {
  const Light lucky{.slowFromLap = 6, .testAfter = 10}, daily{.testAfter = 13};
  const Light zoned{.testAfter = 1, .zone = 8};
  const struct {
    Light light;
    int cells, stop, ticks;
  } cases[] = {{lucky, 10, 9, 77},  {lucky, 10, 8, 128}, {daily, 13, 1, 78}, {daily, 13, 11, 151},
               {zoned, 15, 15, 30}, {lucky, 10, 0, 0},   {lucky, 10, 11, 0}};
  for (const auto& [light, cells, stop, expected] : cases) {
    LightRun run(light, cells, stop);
    int ticks = 0;
    // The bound makes a run that never ends fail the test instead of hanging it.
    for (; !run.isOver() && ticks < 1000; ++ticks) run.tick();
    EXPECT_EQ(ticks, expected) << stop << " of " << cells;
    EXPECT_EQ(run.cell(), expected == 0 ? 0 : stop);
  }
}

TEST(Reels, CreepToTheirStopAtLeastOneSymbolFurther) {
  const struct {
    int fastSteps, stop, steps;
  } cases[] = {{50, 2, 112}, {50, 1, 254}, {90, 3, 157}};
  for (const auto& [fastSteps, stop, expected] : cases) {
    constexpr int symbols = 4, from = 2;
    ReelRun run(symbols, fastSteps, from, stop);
    int steps = 0;
    for (; !run.isOver() && steps < 1000; ++steps) run.step();
    EXPECT_EQ(steps, expected) << stop << " after " << fastSteps;
    // Stops count from 1 and positions from 0. The comparison is exact, so the reel has to end on
    // a whole symbol and not just near one.
    EXPECT_EQ(std::fmod(run.position(), symbols), stop - 1);
  }
}

TEST_F(ActivityTables, ADiscountGoesByThePurchaseAndRoundsUp) {
  // The price of key 2 rises with the purchases made, 100, 140 and then 200, and stays at the last
  // step from there on.
  const struct {
    std::int32_t key;
    std::int64_t bought, price;
  } cases[] = {{1, 0, 500}, {2, 0, 100}, {2, 1, 140}, {2, 2, 200}, {2, 4, 200}};
  for (const auto& [key, bought, price] : cases) {
    auto state = stateOf(12153);
    state.put(key).value = bought;
    EXPECT_EQ(packsOf(state, discountShop()).at(std::size_t(key) - 1).price[0].count, price);
  }
  auto state = stateOf(12153);
  state.put(1).value = 1;
  EXPECT_EQ(packsOf(state, discountShop())[0].key, 12) << "the follow-up takes the place";
}

TEST_F(ActivityTables, TheSaleBeginsTierByTierAndNeverMakesThingsFree) {
  constexpr double day = 86400;
  ASSERT_TRUE(
      replaceConfig("Act_12052Cfg", "{{saleoff_1 = {1000, 9000}, saleoff_2 = {10000, 10000}}}"));
  // The event starts at 23:00. Tier 2 is closed a second before midnight and open a second after
  // it, little more than an hour into the event, so the tiers go by calendar days and not by spans
  // of 24 hours.
  const Running running = [](auto id) { return ActIconInfo{.id = id, .time1 = 23 * 3600}; };
  const auto prices = [&](int tier, double now) {
    const auto sale = checkBuildSpeedSaleOFF(running, tier, 100, now, [](double) { return 0.0; });
    return sale ? std::to_string(sale->lowest) + "~" + std::to_string(sale->highest) : "";
  };
  // Of a price of 100, discounts of 1000 and 9000 in ten thousand leave 90 and 10. An empty text
  // means that there is no sale, as for tier 3, which has no column.
  EXPECT_EQ(prices(1, day - 1), "10~90");
  EXPECT_EQ(prices(2, day - 1), "");
  EXPECT_EQ(prices(2, day + 1), "0~1");
  EXPECT_EQ(prices(3, 9 * day), "");
}

TEST_F(ActivityTables, AShipyardPermitHelpsCarriersAsTheEventDoes) {
  ASSERT_TRUE(
      replaceConfig("Act_12181Cfg", "{{huandai_1 = 300, huandai_2 = 200}, {huandai_1 = 7}}"));
  // Lists the bonus for marks 0 to 3. One mark beyond the last column still gets that column's
  // value, two beyond get 0: 300 and 200 give "300 200 200 0 ".
  const auto bonuses = [](std::int32_t gradeOfEvent, bool hasPermit) {
    const Running running = [gradeOfEvent](std::int32_t id) -> std::optional<ActIconInfo> {
      if (gradeOfEvent == 0) return {};
      return ActIconInfo{.id = id, .dangCi = gradeOfEvent};
    };
    std::string all;
    for (std::int32_t mark = 0; mark < 4; ++mark)
      all += std::to_string(carrierBonus(running, hasPermit, mark)) + " ";
    return all;
  };
  EXPECT_EQ(bonuses(0, false), "0 0 0 0 ");
  EXPECT_EQ(bonuses(0, true), "300 200 200 0 ");
  // The event's own row wins over the permit, and the two are not added up.
  EXPECT_EQ(bonuses(2, true), "7 7 0 0 ");
}

TEST_F(ActivityTables, ABadReplacementLeavesTheOldTable) {
  const auto table = [](std::string prize) {
    return "local T = {{onecost = 5, tencost = 45, lotteryreward = {" + prize + "}}} return T";
  };
  const auto price = [] { return stateOf(12005).row()["onecost"].number(); };
  // The table under "../" is the very one accepted at the end of the loop, so its name alone gets
  // it refused. The one before it differs from that table just in the last number.
  const std::pair<std::string, std::string> bad[] = {
      {"Act_12005Cfg", "{{onecost = "},
      {"Act_12005Cfg", "{{onecost = os.exit()}}"},
      {"Act_12005Cfg", table("{123, 1, 1}")},
      {"Act_12005Cfg", table("{24000001, 1, 0}")},
      {"../Act_12005Cfg", table("{24000001, 1, 1}")},
      {"ActivityCommonCfg", R"({[12005] = {actType = "core", icon = "gold"}})"},
      {"DaoJbiaoCfg", "{[24000001] = {color = {}}}"}};
  // The first pass runs against the table from the resources, where a draw costs 28, and ends by
  // replacing it. The second one shows that a replaced table, now at 5, is kept just as well.
  for (std::int64_t expected : {28, 5}) {
    for (const auto& [name, content] : bad) EXPECT_FALSE(replaceTable(name, content)) << content;
    EXPECT_EQ(price(), expected);
    EXPECT_TRUE(problemsOf(*findActivity(12005)).empty());
    EXPECT_TRUE(replaceTable("Act_12005Cfg", table("{24000001, 1, 1}")));
  }
}

}  // namespace
}  // namespace kite::activity
