/*
 * Checks the rules that need no client: what something costs, how long it takes and what
 * strengthens a unit. They are called directly with small tables of cases, and the numbers mostly
 * sit on either side of a limit. Two tests swap a configuration table for rows of their own. They
 * have to put it back or empty it at the end, because the tables are shared by all tests of the
 * process.
 */
#include <gtest/gtest.h>

#include "kite/config/named_table.h"
#include "kite/core/clock.h"
#include "kite/data/resources.h"
#include "kite/rule/armory/armory.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/build/build.h"
#include "kite/rule/build/timer.h"
#include "kite/rule/property_sum.h"

namespace kite {
namespace {

using namespace GameDef;

TEST(Needs, AreShortByWhatIsMissingAndBoughtInOneSum) {
  // The player owns 500 iron and nothing else, not even a level.
  const Owner owner = [](NeedKind, std::int32_t id) { return id == ITEM_IRON ? 500 : 0; };
  const struct {
    Needs needs;
    std::int64_t missing;  // kinds of things
    // Empty means that gold cannot buy what is missing. One such need empties the whole sum, as
    // the level does beside a single missing iron. One iron and one copper cost 1 gold together,
    // because rounding up happens once, over the sum.
    std::optional<std::int64_t> gold;
  } cases[] = {
      {{}, 0, 0},
      {{{NeedKind::Resource, ITEM_IRON, 500}}, 0, 0},
      {{{NeedKind::Resource, ITEM_IRON, 501}, {NeedKind::Resource, ITEM_COPPER, 1}}, 2, 1},
      {{{NeedKind::Resource, ITEM_IRON, 3000}}, 1, 3},  // 2500 at 1 for 1000
      {{{NeedKind::Resource, ITEM_GOLD, 1}}, 1, {}},
      {{{NeedKind::Resource, ITEM_IRON, 501}, {NeedKind::Level, PlayerLevel, 2}}, 2, {}},
      {{{NeedKind::Item, 24000001, 1}}, 1, {}},
  };
  for (const auto& [needs, count, gold] : cases) {
    const auto found = missing(needs, owner);
    EXPECT_EQ(found.size(), count) << describe(needs);
    EXPECT_EQ(goldFor(found), gold) << describe(needs);
  }
}

TEST(BuildSteps, GrowFromAMinuteToTheLastLevel) {
  // The level given is the one the step leads to, so 2 is the first step.
  const auto first = buildStep(ControlCentreType, 2);
  EXPECT_EQ(first->time, 60);
  EXPECT_EQ(first->free_time, 30);
  for (const auto& type : config<JianZhuShengJiCfg>()) {
    EXPECT_TRUE(namedTable<BuildLevelCfg>(type.table).problems().empty()) << type.table;
    // Starts at 3 because each step is compared with the one below it.
    for (std::int32_t lv = 3; lv <= MaxLv; ++lv) {
      const auto lower = buildStep(type.id, lv - 1), higher = buildStep(type.id, lv);
      ASSERT_TRUE(lower && higher) << type.id << " level " << lv;
      EXPECT_GT(higher->time, lower->time);
      EXPECT_GT(higher->needs.back().count, lower->needs.back().count);
    }
    // A breakthrough adds "tupo" levels to the usual ones; the first level beyond them has no
    // step.
    EXPECT_TRUE(buildStep(type.id, MaxLv + type.tupo));
    EXPECT_FALSE(buildStep(type.id, MaxLv + type.tupo + 1));
  }
  EXPECT_FALSE(buildStep(EmptyLot, 1));
}

TEST(BuildSteps, NeedWhatTheirRowNamesInTheOrderOfTheWindow) {
  // Iron is 0 in its own column and comes as 8 through item_cost instead, so it has to appear
  // once, as a resource and not as an item. Gold stands early in the row but ends the list.
  replaceConfig("TKCshengjiCfg", R"({[2] = {time = 7, gold = 5, iron = 0, lv_yjs = 3,
      item_cost = {{20000003, 8}, {24000203, 2}}, skill_cost = {{61000001, 3}},
      weapon_cost = {{11010001, 4}}}})");
  using enum NeedKind;
  const Needs needs{{Level, Lab, 3},          {Weapon, 11010001, 4}, {Skill, 61000001, 3},
                    {Resource, ITEM_IRON, 8}, {Item, 24000203, 2},   {Resource, ITEM_GOLD, 5}};
  EXPECT_EQ(describe(buildStep(IronMine, 2)->needs), describe(needs));
  EXPECT_FALSE(buildStep(IronMine, 3));
  // Brings the real tables back for the tests that follow.
  useResources("res");
}

TEST(BuildSteps, ABreakthroughHasItsOwnFreeTimeAndVipLevelsAddToAll) {
  EXPECT_EQ(freeSeconds({.type = 2, .lv = 80, .isTuPo = Running}, 0), 300);
  EXPECT_EQ(freeSeconds({.type = 2, .lv = 80, .isTuPo = Done}, 0), 30);
  // At VIP 2, 60 seconds come on top of the usual 30.
  EXPECT_EQ(freeSeconds({.type = 2, .lv = 5}, 2), 90);
}

TEST(Timers, CostGoldForEachMinuteBeyondTheFreeTime) {
  const struct {
    double left, free;
    std::int64_t gold;
  } cases[] = {{59, 0, 2},  {60.3, 0, 2}, {60.5, 0, 4}, {130, 60, 4},
               {90, 30, 2}, {30, 30, 0},  {0, 0, 0}};
  for (const auto& [left, free, gold] : cases)
    EXPECT_EQ(finishPrice(TimerKind::Building, left, free), gold) << left << " with " << free;
}

TEST(Batches, GrowWithTheLevelOfThePlayer) {
  // The cap rises in steps: level 9 still has the 20 of level 1, and level 10 brings 50.
  const std::pair<int, int> cases[] = {{0, 0}, {1, 20}, {9, 20}, {10, 50}, {80, 300}};
  for (const auto& [level, cap] : cases) EXPECT_EQ(batchCap(level), cap) << level;
}

TEST(PropertySum, CountsOnlyWhatMeansItsUnit) {
  replaceConfig("WuQiTypeCfg", R"({[136] = {shuxingName = "gongji"},
      [900076] = {shuxingName = "gongji", wuqitype = 1}, [900078] = {shuxingName = "gongji", wuqitype = 2},
      [71] = {shuxingName = "chuanci", pinzhi = 3}})");
  PropertySum sum({.id = 1, .leixing = 1, .pinzhi = 1});
  sum.add(136, 250);        // 2.5%
  sum.add(900076, 100, 2);  // plain, at level 2
  sum.add(900078, 9999);
  sum.add(71, 9999);
  sum.add(5, 9999);
  // Plain values count a hundredfold beside percentages: 100 at level 2 gives 20000, and the 2.5%
  // add 250. The others drop out because of the unit's type, its quality or an id that the table
  // lacks.
  EXPECT_EQ(sum.byName(), (std::map<std::string, std::int64_t>{{"gongji", 20250}}));
  EXPECT_EQ(sum.of("hp"), 0);
  replaceConfig("WuQiTypeCfg", "{}");
}

}  // namespace
}  // namespace kite
