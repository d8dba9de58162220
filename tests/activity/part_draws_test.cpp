/*
 * Plays special draws, a ship trade and a token shop through a simulated phone and checks both the
 * answers and the player's stored state. Cheats first open an activity and hand out goods or
 * deeds, then requests follow. Some cases swap a config table for a one-row text before drawing,
 * which makes a random outcome certain. The last group needs no server: it walks tables directly
 * and looks up their prizes among the items.
 */
#include "kite/config/armory/armory.h"
#include "kite/data/resources.h"
#include "kite/message/activity/services.h"
#include "kite/message/activity/shop.h"
#include "kite/message/service/mall.h"
#include "kite/rule/activity/draw/assembly.h"
#include "kite/rule/activity/draw/conscription.h"
#include "server/activity/run.h"
#include "server/bag/bag.h"
#include "server/deeds.h"
#include "server/phone.h"
#include "server/ship/ship.h"

namespace server {
namespace {

// Draws whose rules no descriptor can say.
struct PartDraws : testing::Test {
  // A replaced config table outlives the test's server, so all tables are loaded anew; otherwise
  // the one-row tables would reach later tests.
  ~PartDraws() override { useResources("res"); }
  LocalServer server{timeOn(20822, 10 * secondsOfHour)};
  Phone anna{server, "anna"};

  ActInfoRsp detail(std::int32_t id) { return anna.ask(ActInfoReq{id}).last<ActInfoRsp>(); }
};

TEST_F(PartDraws, DailyDrawsComeWithTheDaysAndWithGoldThatIsSpent) {
  constexpr std::int32_t daily = GameDef::YYHD_DAILY_DRAW_ID;
  anna.cheat("stage 12013");
  EXPECT_EQ(detail(daily).param4, 1);
  anna.cheat("deed Spent 399 20000001");
  EXPECT_EQ(detail(daily).param4, 2);
  EXPECT_EQ(anna.ask(ActLotteryReq{daily, 10}).refusal(), Code::ActivityNoDrawsLeft);
  const auto answer = anna.ask(ActLotteryReq{daily, 1}).get<ActLotteryRsp>();
  EXPECT_EQ(answer.param1, 1) << "draws made";
  EXPECT_EQ(answer.param2, 1) << "draws left";
  // The draw left over is kept: 1 from yesterday and 1 for the new day make 2.
  server.pass(secondsOfDay);
  EXPECT_EQ(detail(daily).param4, 2);
}

TEST_F(PartDraws, ACombinationBringsItsGiftOnTopOfThePrize) {
  anna.cheat("stage 12012");
  // Each table has one row with one prize, so the draw can end only there. Key 333 adds two gift
  // items behind the prize, key 121 adds none.
  const struct {
    const char* outcome;
    std::vector<std::int32_t> items;
  } cases[] = {
      {"{[333] = {gailv_1 = 1, reward_1 = {{24000001, 1}}}}", {24000001, 24000005, 24000004}},
      {"{[121] = {gailv_1 = 1, reward_1 = {{24000001, 1}}}}", {24000001}}};
  for (const auto& [outcome, items] : cases) {
    ASSERT_TRUE(replaceConfig("Act_12012Cfg", outcome));
    const auto answer = anna.ask(ActLotteryReq{conscription, 1}).get<ActLotteryRsp>();
    // The row's key is the expected index: without its first two characters the text starts with
    // 333, and stoi stops at the bracket.
    EXPECT_EQ(answer.index, std::stoi(outcome + 2));
    std::vector<std::int32_t> won;
    for (const auto& item : answer.itemList) won.push_back(item.itemId);
    EXPECT_EQ(won, items);
  }
}

TEST_F(PartDraws, AnOfficerWhoServesAlreadyIsDrawnAsHisMedals) {
  constexpr std::int32_t newTalent = 12028, card = 70600215, medal = 70600115;
  // The card is the only prize, so all ten draws hit it: the first brings the officer, and once he
  // serves a draw pays medals.
  ASSERT_TRUE(replaceConfig("Act_12028Cfg", "{{price = {1, 10}, creward = {{70600215, 1, 1}}}}"));
  anna.cheat("stage 12028");
  anna.cheat("addItem 20000001 100");
  const auto won = anna.ask(ActLotteryReq{newTalent, 10}).get<ActLotteryRsp>().itemList;
  ASSERT_EQ(won.size(), 10u);
  EXPECT_EQ(won[0].itemId, card);
  std::int64_t medals = 0;
  for (const auto& item : won) medals += item.itemId == medal ? item.count : 0;
  EXPECT_GT(medals, 0);
  EXPECT_EQ(medals, counted(look(server.world(), anna.id), measure(Deed::Gained, medal)));
}

TEST_F(PartDraws, TheTimeShipTakesOneOfEachPartAndKeepsWhatTheOldCarrierHad) {
  anna.cheat("stage 12039");
  const auto ships = [&]() -> const auto& {
    return look(server.world(), anna.id).get<Fleet>().ships;
  };
  server.change(anna.id, [](Player& p) { p.get<Fleet>().ships.begin()->second.level = 7; });
  // A copy, because ships() refers into the live world and the trade changes this very entry.
  const ShipData old = ships().begin()->second;
  const ActTimeShipPurchaseReq trade{old.index, 0, timeShip};
  for (int part = 21; part <= 28; ++part)
    anna.cheat("addItem 247100" + std::to_string(part) + " 2");
  EXPECT_NE(anna.ask(trade).refusal(), 0) << "one part is missing";
  EXPECT_EQ(ships().at(old.index).id, old.id);
  anna.cheat("addItem 24710029 1");
  EXPECT_EQ(anna.ask(trade).refusal(), 0);
  EXPECT_EQ(ships().at(old.index).id, 51000005);
  EXPECT_EQ(ships().at(old.index).level, 7);
  // The first trade took one of each part and left one of 21 to 28. This completes a second set,
  // so the refusal cannot be for a missing part.
  anna.cheat("addItem 24710029 1");
  EXPECT_EQ(anna.ask(trade).refusal(), Code::Impossible) << "it is that carrier already";
}

TEST_F(PartDraws, TheExchangeSellsByThePlaceInTheWholeTable) {
  constexpr std::int32_t portrait = 24000144;
  anna.cheat("stage 12039");
  anna.cheat("activityCount 12039 token73100020 1000");
  // The page lists 7 offers, but a purchase names a row of the whole table, so 8 is a real row and
  // is refused as locked.
  EXPECT_EQ(
      anna.ask(ActTimeShipShopInfoReq{timeShip}).get<ActTimeShipShopInfoRsp>().infoList.size(), 7u);
  const auto buy = [&](std::int32_t index) {
    return anna.ask(ActTimeShipShopBuyReq{index, timeShip}).refusal();
  };
  EXPECT_EQ(buy(8), Code::ActivityLocked) << "another grade's";
  server.change(anna.id, [](Player& p) { give(p, portrait, 1); });
  EXPECT_EQ(buy(1), Code::OfferOwned);
  server.change(anna.id, [](Player& p) { take(p, portrait, 1); });
  EXPECT_EQ(buy(1), 0);
  EXPECT_EQ(buy(1), Code::ActivitySoldOut);
  EXPECT_EQ(buy(4), 0);
  EXPECT_EQ(buy(4), Code::ActivityTokensShort);
  // param3 is the tokens left: offers 1 and 4 together took 680 of 1000, and 320 do not pay for
  // offer 4 again.
  EXPECT_EQ(detail(timeShip).param3, 320);
  anna.cheat("activityCount 12039 token73100020 9000");
  EXPECT_EQ(buy(2), 0);
  server.pass(secondsOfDay);
  EXPECT_EQ(buy(2), 0) << "it is restocked";
  EXPECT_EQ(buy(1), Code::ActivitySoldOut) << "this one never is";
}

// Tables that are shipped although no page reads them.
TEST(UnreadTables, HoldPrizesThatExist) {
  const struct {
    const char *table, *columns;
    std::size_t pools;
  } cases[] = {{"Act_12055Cfg", "reward_", 5},
               {"Act_12055Cfg", "show_", 5},
               {"Act_12055_ExchangeCfg", "purchase", 16},
               {"Act_12031_SpecialCfg", "reward", 1},
               {"Act_12031_SpecialCfg", "rankreward_", 6},
               {"Act_12045Cfg", "reward_", 14},
               {"Act_12142Cfg", "reward", 4},
               {"Act_12142Cfg", "greward", 6},
               {"Act_12147Cfg", "reward", 1},
               {"Act_12147Cfg", "reward_", 5},
               {"Act_12149Cfg", "reward", 2}};
  for (const auto& [table, columns, pools] : cases) {
    std::vector<Cell> found;
    for (Cell row : activityTable(table).entries()) {
      // A column of exactly this name is the row's single pool. Without one the name is a prefix,
      // and "reward_" gathers the numbered columns that begin with it.
      const Cell only = row[columns];
      for (Cell pool : only ? std::vector{only} : row.series(columns)) found.push_back(pool);
    }
    // Counted over all rows. A misspelt column would find no pools and leave the loop below
    // nothing to check.
    EXPECT_EQ(found.size(), pools) << table;
    for (Cell pool : found) {
      const auto items = pool.isList() ? pool.items() : std::vector<ItemCount>{{pool.id(), 1}};
      EXPECT_FALSE(items.empty()) << table;
      for (const auto& item : items)
        EXPECT_TRUE(config<DaoJbiaoCfg>().find(item.id)) << table << " " << item.id;
    }
  }
  EXPECT_GT(activityTable("Act_12145Cfg").step(1)["reward1"].number(), 0);
}

}  // namespace
}  // namespace server
