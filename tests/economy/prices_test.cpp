/*
 * Reads the configuration tables of many features and compares them in one unit, with no server
 * running. Goods are valued in two ways: by the gold that comes out when they are opened, and by
 * what the mall asks for them. The price tests gather sales, draws, exchanges and battles and hold
 * one value against the other. The income tests turn the tables into resources for an hour of
 * play, or for one gold, and check that no way is far better than the rest. The helpers keep no
 * state, so the tests can run in any order.
 */
#include <gtest/gtest.h>

#include <functional>

#include "kite/config/armory/weapon_part.h"
#include "kite/config/bag/item.h"
#include "kite/config/build/build.h"
#include "kite/config/campaign/chapter.h"
#include "kite/config/city/city.h"
#include "kite/config/corps/corps.h"
#include "kite/config/equip/commander_equip.h"
#include "kite/config/service/shop.h"
#include "kite/config/world/map.h"
#include "kite/rule/activity/descriptor.h"
#include "kite/rule/activity/draw/bombing_run.h"
#include "kite/rule/activity/draw/ids.h"
#include "kite/rule/activity/game/ids.h"
#include "kite/rule/activity/special/ids.h"
#include "kite/rule/activity/special/retrieval.h"
#include "kite/rule/armory/weapon_part.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/campaign/chapter.h"
#include "kite/rule/city/city.h"
#include "kite/rule/commander/prosperity.h"
#include "kite/rule/common.h"
#include "kite/rule/equip/equipment.h"
#include "kite/rule/service/mall.h"
#include "kite/rule/world/trade.h"

// The prices and incomes of the whole game side by side. A number is wrong here when it is fine in
// its own table, but not beside those of other features.
namespace kite {
namespace {

using GameDef::ITEM_GOLD;

using Value = std::function<double(std::int32_t itemId)>;

// What one of a box holds. Where the player may choose, it is the best choice.
double inside(std::int32_t itemId, const Value& valueOf) {
  // An item without a package is worth 0 here, which is where the search through nested boxes
  // ends.
  const auto* item = config<DaoJbiaoCfg>().find(itemId);
  const auto* package = config<DaoJlibaoCfg>().find(itemId);
  if (!item || !package) return 0;
  const bool isChoice =
      item->itemType == ITEM_TYPE_CHOICE_BOX || !boxChoices(*item, 100, 1000).choices.empty();
  double sum = 0, best = 0;
  for (const auto& entry : package->item_list) {
    // A box that lists itself would be opened without end, so that entry counts as 0. Longer
    // circles are not caught: two boxes must not contain each other.
    const auto value = entry.id == itemId ? 0 : double(entry.count) * valueOf(entry.id);
    sum += value;
    best = std::max(best, value);
  }
  // With entries worth 10 and 30, a box with a choice is worth 30 and any other box 40.
  return isChoice ? best : sum;
}

double sumOf(const std::vector<ItemCount>& items, const Value& valueOf) {
  double sum = 0;
  for (const auto& [id, count] : items) sum += double(count) * valueOf(id);
  return sum;
}

// Calls itself through inside, so gold is found at any depth: a box with two boxes of 50 gold each
// gives 100.
double goldInOne(std::int32_t itemId) {
  return itemId == ITEM_GOLD ? 1 : inside(itemId, goldInOne);
}
double goldIn(const std::vector<ItemCount>& items) { return sumOf(items, goldInOne); }

// What the mall asks for one, or for what is inside; 0: it is not for sale there.
double worthAt(std::int64_t level, std::int32_t itemId) {
  if (itemId == ITEM_GOLD) return 1;
  double best = 0;
  // Looks for the cheapest way to get one. An item at 10 gold that also comes in a pack of 20 for
  // 100 gold is worth 5. Packs with several kinds of goods are passed over, since their price
  // cannot be divided among them.
  for (const auto& goods : config<ShopCfg>()) {
    const auto* package = config<DaoJlibaoCfg>().find(goods.id);
    double amount = goods.id == itemId ? 1 : 0;
    if (package && package->item_list.size() == 1 && package->item_list[0].id == itemId)
      amount = double(package->item_list[0].count);
    if (const double one = amount > 0 ? double(levelPrice(goods, level)) / amount : 0;
        one > 0 && (best == 0 || one < best))
      best = one;
  }
  // What the mall does not sell is valued by its contents, at the same level. The result is 0 when
  // these have no price either, so callers have to tell "no price" from "cheap".
  return best > 0 ? best : inside(itemId, [=](auto id) { return worthAt(level, id); });
}
// Level 1, where the mall is dearest.
double worthOfOne(std::int32_t itemId) { return worthAt(1, itemId); }
double worth(const std::vector<ItemCount>& items) { return sumOf(items, worthOfOne); }

struct Sale {
  std::string name;
  std::vector<ItemCount> goods, price;
};

// Every event at each of its grades.
std::vector<activity::ActivityState> allRuns() {
  std::vector<activity::ActivityState> runs;
  for (const auto& [id, activity] : activity::allActivities())
    for (const auto grade : gradesOf(activity))
      runs.push_back({.icon = {.id = id, .dangCi = grade, .param = 0}});
  return runs;
}
std::string nameOf(const activity::ActivityState& run) {
  return "event " + std::to_string(run.icon.id) + ", grade " + std::to_string(run.icon.dangCi);
}

// The level changes the prices of the mall alone; the other shops and the events ask the same of
// everybody.
std::vector<Sale> allSales(std::int64_t level = 1) {
  std::vector<Sale> all;
  const auto add = [&](const std::string& shop, std::int64_t row, std::vector<ItemCount> goods,
                       std::vector<ItemCount> price) {
    all.push_back({shop + " " + std::to_string(row), std::move(goods), std::move(price)});
  };
  for (const auto& row : config<ShopCfg>())
    add("mall", row.id, {{row.id, 1}}, {{ITEM_GOLD, levelPrice(row, level)}});
  for (const auto& row : config<ShopWeekLimitCfg>())
    add("weekly offer", row.id, {row.item}, {{ITEM_GOLD, row.price}});
  for (const auto& row : config<HSshangpinCfg>())
    add("black market", row.id, {row.item}, {row.price});
  constexpr int variants = 24;  // of a page that shows other packs by the hour or the day
  for (const auto& state : allRuns())
    for (const auto& part : activity::findActivity(state.icon.id)->parts)
      for (int variant = 0; part.offers && variant < variants; ++variant) {
        // A page that does not depend on param yields the same packs 24 times. That does no harm
        // as long as the tests judge each sale by itself.
        auto shown = state;
        shown.icon.param = variant;
        // Packs with a nonzero money are left out, because their price cannot be compared in
        // items.
        for (const auto& pack : packsOf(shown, *part.offers))
          if (pack.money == 0) add(nameOf(state), pack.key, pack.goods, pack.price);
      }
  return all;
}

// Neither for gold nor for anything that less gold buys in the mall.
TEST(Prices, NoShopSellsGoldForLessGold) {
  for (const std::int64_t level : {1, 30, 80})
    for (const auto& [name, goods, price] : allSales(level)) {
      // Other goods asked as a price are converted to gold at the cheapest offer for this level. A
      // sum of 0 means that the sale is free or that the mall has no price for what it asks, and
      // then there is nothing to compare.
      const auto asked = sumOf(price, [=](auto id) { return worthAt(level, id); });
      if (asked > 0) EXPECT_LE(goldIn(goods), asked) << name << " at level " << level;
    }
}

// The weighted mean of one draw: 100 gold with weight 1 and 20 gold with weight 3 give (100 + 60)
// / 4 = 40. An empty pool gives 0 instead of a division by zero.
double meanOf(const std::vector<activity::Prize>& prizes, const Value& valueOf) {
  double sum = 0, weights = 0;
  for (const auto& prize : prizes) {
    sum += double(prize.weight * prize.item.count) * valueOf(prize.item.id);
    weights += double(prize.weight);
  }
  return weights > 0 ? sum / weights : 0;
}

// The gold of a draw. Some events add to the prizes of their pool.
double goldOfDraw(const activity::ActivityState& run, const std::vector<activity::Prize>& pool) {
  const auto gold = meanOf(pool, goldInOne);
  // The extra prize is spread over the draws that it takes to destroy all islands. If these have a
  // strength of 500 together, a draw at 12.5 damage earns 1/40 of the prize.
  if (run.icon.id == activity::YYHD_BOMBING_RUN) {  // the last island brings an extra prize
    constexpr double damage = 12.5;
    double strength = 0;
    for (const auto& island : activity::raidIslandsOf(run)) strength += double(island.full);
    return gold + goldIn(run.cell("rewardshow_2").items()) * damage / strength;
  }
  if (run.icon.id != activity::YYHD_DOUBLE_FORTUNE) return gold;
  const auto specialIds = run.cell("spereward").numbers();
  auto special = pool;  // what luck buys
  std::erase_if(special,
                [&](auto& prize) { return std::ranges::count(specialIds, prize.item.id) == 0; });
  // The share of draws that come from the special prizes. If a draw brings 5 luck and a special
  // prize costs 100, it is 0.05, and the mean below takes 95 percent from the whole pool and 5
  // percent from the special one.
  const auto luck =
      double(run.cell("daojubeishu").number()) / double(run.cell("costxingyunzhi").number());
  std::vector<activity::Prize> multipliers;
  // Stores the multiplier as the count of a prize, so that meanOf can average it when each is
  // valued at 1: 1 with weight 3 and 5 with weight 1 give 2.
  for (auto box : run.cell("shuliangreward").entries())
    multipliers.push_back({{0, box[1].number()}, box[2].number()});
  return (gold * (1 - luck) + meanOf(special, goldInOne) * luck) *
         meanOf(multipliers, [](auto) { return 1; });
}

// Draws are where the same goods cost less than in the mall.
TEST(Prices, DrawsReturnLittleGoldAndGoodsWithinReason) {
  constexpr double mostGold = 0.6, mostGoods = 8;  // in prices of a draw
  for (const auto& run : allRuns()) {
    const auto* draw = activity::findActivity(run.icon.id)->draw();
    if (!draw || draw->currency != ITEM_GOLD) continue;
    // Pools are numbered from 1. A draw without pools is checked once, as pool 0.
    for (int pool = draw->pools > 0 ? 1 : 0; pool <= draw->pools; ++pool) {
      const auto price = double(drawPrice(run, *draw, 1, pool));
      const auto prizes = prizesOf(run, *draw, pool);
      if (price <= 0) continue;
      // For a draw at 100 gold, the mean prize may hold up to 60 gold and be worth up to 800 in
      // the mall.
      EXPECT_LE(goldOfDraw(run, prizes), mostGold * price) << nameOf(run) << ", pool " << pool;
      EXPECT_LE(meanOf(prizes, worthOfOne), mostGoods * price) << nameOf(run) << ", pool " << pool;
    }
  }
}

// An evening of draws, with the gold of the goals that it meets.
TEST(Prices, ManyDrawsCostMoreGoldThanTheyReturn) {
  constexpr double most = 0.7;
  for (const auto& run : allRuns()) {
    const auto& event = *activity::findActivity(run.icon.id);
    const auto* draw = event.draw();
    // Draws that cannot be made in bulk are left out, which also keeps the division by many below
    // from being one by zero.
    if (!draw || draw->currency != ITEM_GOLD || draw->many == 0) continue;
    for (int pool = draw->pools > 0 ? 1 : 0; pool <= draw->pools; ++pool) {
      const auto each = double(drawPrice(run, *draw, draw->many, pool)) / draw->many;
      if (each <= 0) continue;
      // Goals pay in steps, so the return is highest just after one is met. Several lengths of an
      // evening are tried because a single one could miss such a peak.
      for (const int draws : {10, 50, 100, 300, 1000}) {
        // What the draws alone bring about, under the names by which goals are measured. A goal
        // that counts something else is not found here and adds nothing.
        const std::map<std::string, double> counted{{"draws", draws},
                                                    {std::string(Deed::Drew), draws},
                                                    {"points", draws * double(draw->pointsEach)},
                                                    {std::string(Deed::Spent), draws * each}};
        double gold = draws * goldOfDraw(run, prizesOf(run, *draw, pool));
        for (const auto& part : event.parts)
          for (const auto& goal :
               part.goals ? goalsOf(run, *part.goals) : std::vector<activity::Goal>())
            if (const auto count = counted.find(goal.counts.measure.what);
                count != counted.end() && double(goal.need) <= count->second)
              gold += goldIn(goal.reward);
        // For 100 draws at 90 gold each, the prizes and the goals together may return up to 6300
        // gold.
        EXPECT_LE(gold, most * draws * each) << nameOf(run) << ", " << draws << " draws";
      }
    }
  }
}

// A few moves suffice for the largest group that fits on the Battle Board.
TEST(Prices, LargeGroupsOnTheBattleBoardBringNoGold) {
  // Looks at the cells reward_6 to reward_8 of each grade. Gold inside a box counts as well.
  for (const auto& run : allRuns())
    if (run.icon.id == GameDef::YYHD_ACT_12137_ID)
      for (int goal = 6; goal <= 8; ++goal)
        EXPECT_EQ(goldIn(run.cell("reward_" + std::to_string(goal)).items()), 0) << goal;
}

// An offer that is dearer than its goods on the next tab is a trap. For a veteran, some prices of
// the mall are lower.
TEST(Prices, NoOfferIsDearerThanItsGoodsInTheMall) {
  for (const std::int64_t level : {1, 80}) {
    const Value worth = [level](auto id) { return worthAt(level, id); };
    // A pack with several kinds of goods is valued by its contents. Its own price in the mall
    // would serve as its yardstick otherwise, and a dear pack would be compared with itself.
    const Value parts = [&](auto id) {
      const auto* package = config<DaoJlibaoCfg>().find(id);
      return package && package->item_list.size() > 1 ? inside(id, worth) : worth(id);
    };
    for (const auto& [name, goods, price] : allSales(level)) {
      if (price.size() != 1 || price[0].id != ITEM_GOLD || goods[0].id == ITEM_GOLD) continue;
      // All goods need a price in the mall. If one had none, the sum would be too low and a fair
      // offer would look dear. The factor of 1.001 leaves room for rounding.
      if (std::ranges::all_of(goods, [&](const auto& one) { return parts(one.id) > 0; }))
        EXPECT_LE(price[0].count, sumOf(goods, parts) * 1.001)
            << name << ", level " << level << ": " << describe(goods[0]);
    }
  }
}

// The state is made by hand, with ten missed at grade 1. Reward and mall are taken at the same
// level, as both may depend on it.
TEST(Prices, BuyingMissedPiratesBackCostsNoMoreThanTheMall) {
  for (const std::int64_t level : {30, 40, 50, 80}) {
    activity::ActivityState yesterday{.icon = {.id = GameDef::YYHD_ACT_12135_ID, .dangCi = 1}};
    yesterday.put(activity::MissedPirates).value = 10;
    const auto missed = activity::retrievalsOf(yesterday, level).at(0);
    EXPECT_LE(missed.gold, sumOf({missed.reward}, [=](auto id) { return worthAt(level, id); }))
        << level;
  }
}

// Mines give more resources than anybody can use, so they must not buy much at the price of a few.
TEST(Prices, ResourcesBuyWhatTheyAreWorth) {
  // Goods worth 100 gold must cost at least 50 gold's worth. For harbors, further down, the first
  // of goldPrices is how many units bring one gold: at 120 units worth 0.01 each, that gold costs
  // 1.2 in the mall, so buying there to sell here loses.
  for (const auto& row : config<HSshangpinCfg>())
    EXPECT_GE(worth({row.price}) * 2, worth({row.item})) << "black market " << row.id;
  // The mall becomes cheaper from level to level.
  for (const std::int64_t level : {1, 30, 80})
    for (const auto& goods : config<GoodsKucunCfg>())
      EXPECT_GE(double(goldPrices(goods.itemId).first) * worthAt(level, goods.itemId), 1)
          << "a harbor's gold for " << goods.itemId << " at level " << level;
}

// Contribution comes with donations of a few resources, again each day.
TEST(Prices, ContributionBuysNoGold) {
  for (const auto& row : config<JunTuanShangdianCfg>())
    EXPECT_EQ(goldInOne(row.item_id), 0) << "row " << row.id;
}

TEST(Prices, AnExchangeGivesNoMoreThanItTakes) {
  for (const auto& row : config<EquipCailiaoCfg>()) {
    // cost1 lists alternatives, so each of them is paired with cost2 and has to hold by itself. An
    // exchange may gain up to 5 percent.
    const double gain = worthOfOne(row.daojuID);
    for (const auto& chosen : row.cost1)
      EXPECT_LE(gain, worth({chosen, row.cost2}) * 1.05) << row.id << " for " << chosen.id;
  }
  for (const auto& row : config<EquipTableCfg>()) {
    // A piece that is bought and taken apart at once, at level 1, must not return more than its
    // price.
    if (row.shop == 1)
      EXPECT_LE(worth(returnsOf(newPiece(row.id, 1))), worth(row.buy_cost)) << "piece " << row.id;
  }
}

TEST(Prices, NothingOnSaleIsWorthMoreTakenApart) {
  for (const auto& [name, goods, price] : allSales()) {
    double left = 0;
    for (const auto& [id, count] : goods)
      left += worth(decomposeYield({.itemId = id, .count = count}, count));
    // The yield was added up over all goods of the sale, since they are paid for with one price.
    if (price.size() == 1 && price[0].id == ITEM_GOLD) EXPECT_LE(left, price[0].count) << name;
  }
}

// Two ways lead to an advanced part at level 30: strengthen first and then advance, or advance at
// level 1 and then strengthen. Both must take the same number of gems. If 30 levels cost 1000 gems
// before and 1600 after, advancing at level 30 has to cost 600 more than at level 1.
TEST(Prices, StrengtheningAPartCostsTheSameBeforeAndAfterItAdvances) {
  constexpr std::int32_t level = 30;
  const auto gemsFor = [](std::int32_t part) {
    std::int64_t gems = 0;
    for (const auto& row : config<PJqianghuaCfg>())
      gems += row.id <= level ? row.gems(itemQuality(part)) : 0;
    return gems;
  };
  const auto gemsToAdvance = [](const ItemData& part) {
    std::int64_t gems = 0;
    // Other materials of the advance are ignored; the comparison is about gems.
    for (const auto& [id, count] : advancePrice(part)) gems += id == GameDef::ITEM_GEM ? count : 0;
    return gems;
  };
  for (const auto& row : config<PJjinjieCfg>())
    EXPECT_EQ(gemsFor(row.id) + gemsToAdvance({.itemId = row.id, .level = level}),
              gemsToAdvance({.itemId = row.id, .level = 1}) + gemsFor(row.next))
        << row.id;
}

TEST(Prices, WhatCanBeWonAgainHoldsNoGold) {
  for (const auto& battle : config<ZhanYiCfg>()) {
    std::vector<ItemCount> items;
    // The rate is ignored, so even a small chance of gold in a common chapter fails the test.
    for (const auto& [id, count, rate] : rewardsOf(battle, 100, 1000, Win::Again))
      items.push_back({id, count});
    if (kindOf(battle.zhangjie_id) == ChapterKind::Common)
      EXPECT_EQ(goldIn(items), 0) << "battle " << battle.id;
  }
  for (const auto& mine : config<KuangDianCfg>()) EXPECT_EQ(goldIn(mine.item), 0) << mine.id;
}

// Iron, oil, copper, silicon and gems, also those in crates.
double resourcesIn(const std::vector<ItemCount>& items) {
  double sum = 0;
  for (const auto& [id, count] : items) {
    const auto* package = config<DaoJlibaoCfg>().find(id);
    // Something that is no crate gets an empty entry, which adds nothing as long as its id is no
    // resource. Two crates with 500 iron each count as 1000; crates within crates are not opened.
    const auto inside =
        package && package->item_list.size() == 1 ? package->item_list[0] : DaoJlibaoCfg::Entry{};
    if (isBaseResource(id)) sum += double(count);
    if (isBaseResource(inside.id)) sum += double(count * inside.count);
  }
  return sum;
}

// What an hour of each occupation brings. Levels are those of a newcomer who plays every day.
struct Stage {
  std::int64_t level;
  std::int32_t buildings, mine;
};

// The second stage, for example, is a player of level 30 with mines of level 25 at home, who
// gathers at mines of level 10.
constexpr Stage stages[] = {{10, 5, 5}, {30, 25, 10}, {60, 59, 10}, {80, 79, 10}};

// The most that one battle of the campaign brings again and again.
double battleIncome(std::int64_t level) {
  double most = 0;
  for (const auto& battle : config<ZhanYiCfg>()) {
    const auto* chapter = config<ZhangJieCfg>().find(battle.zhangjie_id);
    // Chapters that open at a higher level are skipped. The chapter is read without a check for
    // null, so each battle has to name one that exists.
    if (kindOf(chapter->id) != ChapterKind::Common || chapter->kaiqi_lvl > level) continue;
    std::vector<ItemCount> items;
    // The rate is in ten-thousandths: 300 at a rate of 2500 count as 75, the mean of many battles.
    // The multiplication has to come first, or whole-number division would turn lower rates into
    // 0.
    for (const auto& [id, count, rate] : rewardsOf(battle, level, 30, Win::Again))
      items.push_back({id, count * rate / 10000});
    most = std::max(most, resourcesIn(items));
  }
  return most;
}

std::map<std::string, double> incomesAt(const Stage& stage) {
  constexpr double lots = 7, tripsPerHour = 13, raidsPerHour = 6;
  std::map<std::string, double> incomes;
  incomes["own mines"] =
      lots * double(config<JianZhuShengJiCfg>().find(7)->yield) * stage.buildings;
  for (const auto& mine : config<KuangDianCfg>()) {
    if (mine.lvl != stage.mine || mine.wzzd != 0) continue;  // zones are open for an hour or so
    // The speed is for a minute, hence the 60. If several mines match the level, the last of them
    // counts.
    incomes["gathering"] = double(mine.speed) * 60;
    incomes["guards of mines, one after another"] = resourcesIn(mine.item) * tripsPerHour;
  }
  // Energy regained in an hour, divided by what a battle takes: at 300 seconds for a point and 6
  // points for a battle, 12 / 6 = 2 battles.
  const double battles = 3600.0 / double(energySeconds()) / double(commonCfg("battleEnergy"));
  incomes["campaign"] = battles * battleIncome(stage.level);
  // References into a map stay valid while other entries are added. Both start at 0 and end at the
  // best city: an output of 1000 gives 1000 as tax and 6000 for six raids.
  auto& raids = incomes["raids on one city"];
  auto& tax = incomes["tax of a corps's city"];
  for (const auto& city : config<ChengShiCfg>()) {
    const double output = resourcesIn(cityOutput(city));
    tax = std::max(tax, output);
    raids = std::max(raids, output * raidsPerHour);
  }
  return incomes;
}

TEST(Incomes, NoOccupationPaysManyTimesWhatTheOthersDo) {
  constexpr double many = 4;
  for (const auto& stage : stages) {
    const auto incomes = incomesAt(stage);
    for (const auto& [name, income] : incomes) {
      // The income is compared with the median of the others and left out of it, so that a huge
      // one cannot raise its own limit. With five others at 100 to 500, the middle one is 300 and
      // the income has to stay below 1200.
      std::vector<double> others;
      for (const auto& [other, value] : incomes)
        if (other != name) others.push_back(value);
      std::ranges::sort(others);
      EXPECT_LT(income, many * others[others.size() / 2]) << name << " at level " << stage.level;
    }
  }
}

// Crates of resources, and energy for the battles that bring them.
TEST(Incomes, GoldBringsResourcesOnEachWayOfTheMall) {
  constexpr std::int32_t crate = 24000111, ration = 24000011;
  constexpr double rationEnergy = 10, many = 4;
  for (const auto& stage : stages) {
    const auto price = [&](std::int32_t item) {
      return double(levelPrice(*config<ShopCfg>().find(item), stage.level));
    };
    // Both ways are measured in resources for one gold. A ration gives 10 energy; if a battle
    // takes 5 and brings 400, and the ration costs 20 gold, that is 400 * 10 / 5 / 20 = 40.
    const auto bought = resourcesIn({{crate, 1}}) / price(crate);
    const auto fought = battleIncome(stage.level) * rationEnergy /
                        double(commonCfg("battleEnergy")) / price(ration);
    // Comparing the larger with the smaller covers both directions. Two incomes of 0 fail as well,
    // since the comparison is strict.
    EXPECT_LT(std::max(bought, fought), many * std::min(bought, fought))
        << "level " << stage.level << ": " << bought << " and " << fought;
  }
}

}  // namespace
}  // namespace kite
