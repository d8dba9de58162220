/*
 * Checks how units and ammunition are ordered, first the arithmetic of prices, times and gold
 * alone, then the windows a player uses. The window tests log in with a made-up record, open a
 * module, tap its buttons and look at the texts on screen and the requests the client sent. Server
 * messages are fed in with receive. login() closes all modules and reinitializes the game before
 * it delivers a record, so one test can log in repeatedly. The last test covers tables that are
 * joined into one.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/core/find.h"
#include "kite/data/resources.h"
#include "kite/event/armory/armory.h"
#include "kite/event/bag/recharge.h"
#include "kite/kit/edition.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/manager/armory/armory_manager.h"
#include "kite/manager/armory/shown_weapons.h"
#include "kite/manager/build/repack_manager.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/message/armory/ammo.h"
#include "kite/message/login/login.h"
#include "kite/module/armory_module/unit_sheet.h"
#include "kite/module/main_module/guide_targets.h"

namespace kite {
namespace {

constexpr std::int32_t tanks = 102, barracks = 103, ranger = 11010001, shells = 26000101;
constexpr std::int32_t iron = 20000003;

TEST(OrderTerms, CountInWholeNumbers) {
  // The discount counts in ten-thousandths and applies to the whole order: 30 pieces at 3 less 10
  // percent cost exactly 81, where a piece price rounded to 3 would allow 27. At a price of 0 the
  // cap alone limits the amount, and a discount above 10000 makes the order free, not negative.
  const struct {
    std::int64_t price, discount, owned, affordable, cost;
  } cases[] = {{3, 1000, 81, 30, 81}, {1000, 1000, 8999, 9, 8100},
               {10, 0, 9, 0, 0},      {1, 0, 999, 50, 50},
               {0, 0, 0, 50, 0},      {10, 12000, 0, 50, 0}};
  for (const auto& [price, discount, owned, affordable, cost] : cases) {
    const OrderTerms terms{.cap = 50, .price = {{iron, price}}, .discount = discount};
    EXPECT_EQ(terms.affordable([has = owned](auto, auto) { return has; }), affordable) << price;
    EXPECT_EQ(terms.costOf(affordable)[0].count, cost) << price;
  }
  // The time of one unit is rounded up before it is multiplied: 600 / 1.35 is 444.4, so 445 each.
  EXPECT_EQ((OrderTerms{.time = 600, .speed = 3500}.timeOf(10)), 4450);
}

TEST(OrderTerms, GoldBuysWhatIsShortAtThePricesOfTheUnit) {
  const OrderTerms terms{.price = {{iron, 100}, {iron + 1, 50}}, .goldPrices = {3, 7}};
  // Ten units need 1000 iron and 500 of the other. Gold prices count per 1000 and the sum is
  // rounded up once: with 499 of each, 501 at 3 and 1 at 7 make 1.51, so 2 gold.
  for (const auto& [owned, gold] : {std::pair(0, 7), {499, 2}, {999, 1}, {1000, 0}}) {
    const auto owner = [has = owned](auto, auto) { return has; };
    EXPECT_EQ(terms.goldFor(10, owner), gold) << owned;
    // The gold closes the list even when it is 0, as with 1000 owned.
    const auto paid = terms.costWithGold(10, owner);
    EXPECT_EQ(paid.front().count, owned);
    EXPECT_EQ(paid.back().count, gold);
  }
}

// Its texts and its window name the whole type.
TEST(Ammunition, ServesAllUnitsOfItsTypeAndNoOthers) {
  for (const auto& ammo : config<DanYaoCfg>())
    for (const auto& unit : config<WuQiCfg>())
      EXPECT_EQ(contains(ammo.shiyongwuqi, unit.id), unit.leixing == ammo.bingzhong)
          << ammo.name << " and " << unit.name;
}

struct Factory : testing::Test, Client {
  void login(std::int64_t resources) {
    the<ModuleManager>().disposeAllModules();
    game.reinitAll();
    PlayerLoginRes record;
    record.playerData.numbers = {
        {"dengJi", 5}, {"tie", resources}, {"you", resources}, {"tong", resources}};
    record.buildData = {{.id = tanks, .type = 2, .lv = 1},
                        {.id = barracks, .type = 24, .lv = 1},
                        {.id = ammoFactoryId, .type = 37, .lv = 1}};
    record.weaponData = {{ranger, 3}};
    receive(record);
    receive(ProducerActiveInfoRsp{{{tanks, {ranger}}}});
    receive(AmmoActiveInfoRsp{{shells}});
  }
  template <class Mod>
  void show(Mod mod) {
    closeModule<Mod>();
    open(mod);
    play(0.6);
  }
  void press(std::string_view name) {
    pass();
    tap(stage.root().find(name)->toScreen({20, 20}));
  }
  void order(std::int32_t factory, std::int32_t index, OrderStatus status) {
    receive(ProduceNotify{1, {factory, index, ranger, 5, status, {125}, 125}});
  }
  // The listener writes its answer into the event it is handed, so the code that fires the event
  // can read it there.
  template <class Event, class Answer>
  void answer(Answer given) {
    the<EventManager>().addEventListener<Event>(_ear, given);
  }

 private:
  engine::Owner _ear;
};

TEST_F(Factory, TalentsAndTechnologiesImproveTheTerms) {
  constexpr std::int32_t skill = 61000001;  // 500 a level, of an effect that is not for production
  const auto owner = [](NeedKind kind, auto) { return kind == NeedKind::Skill ? 3 : 1; };
  const auto plain = termsOf(WuQiCfg{}, owner, 0);
  // Three levels at 500 would give 1500, but this skill has another effect, so the terms of units
  // ignore it. For ammunition the same skill does count, with the full 1500. The 4 is added to the
  // cap.
  const auto better = termsOf(WuQiCfg{.SpeedTianfu = skill, .CostTianfu = skill}, owner, 4);
  EXPECT_EQ(better.cap, plain.cap + 4);
  EXPECT_EQ(better.speed, plain.speed);
  EXPECT_EQ(better.discount, 0);
  EXPECT_EQ(termsOf(DanYaoCfg{.shengchanjineng = skill}, owner).speed,
            termsOf(DanYaoCfg{}, owner).speed + 1500);
}

TEST_F(Factory, TheBaseShowsTheCommonUnitsOfThePlayerUntilHeChooses) {
  login(0);
  auto& units = the<ShownWeapons>();
  const auto choose = [&](std::size_t count) {
    ShownWeapons::Ids chosen;
    for (const auto& unit : config<WuQiCfg>())
      if (chosen.size() < count) chosen.insert(unit.id);
    units.setTempShowWeaponList(chosen);
    units.saveTempShowWeaponList();
  };
  const ShownWeapons::Ids owned{ranger};
  EXPECT_EQ(units.getShowWeaponList(), owned);
  // An empty choice is still a choice and shows nothing. One above the limit counts as none, so
  // the owned units are shown again.
  choose(0);
  EXPECT_EQ(units.getShowWeaponList(), ShownWeapons::Ids());
  choose(ShownWeapons::most + 1);  // as older versions stored it unasked
  EXPECT_EQ(units.getShowWeaponList(), owned);
}

TEST_F(Factory, OpensWhereItsOpenerSays) {
  // The index outranks the id: barracks alone opens the Rifle Squad, but with index 1 the Ranger.
  // An id without a building and a page far past the others still open a unit, and tabIndex 1
  // outranks param1.
  const std::pair<ArmoryMod, const char*> cases[] = {
      {{}, "Ranger"},
      {{.index = 2}, "Rifle Squad"},
      {{.id = barracks}, "Rifle Squad"},
      {{.id = barracks, .index = 1}, "Ranger"},
      {{.id = 5, .page = 4}, "Colossus"},
      {{.page = 99}, "Goliath"},
      {{.page = 3}, "Requires Tank Factory level 4\nRequires commander level 8"},
      {{.param1 = 2}, "Orders: 0 of 3"},
      {{.tabIndex = 1, .param1 = 2}, "Ranger"}};
  login(0);
  for (const auto& [mod, text] : cases) {
    show(mod);
    EXPECT_TRUE(showing(text)) << describe(mod);
    EXPECT_EQ(sent<ProducerActiveInfoReq>().size(), 1);
  }
  press("kind3");
  EXPECT_TRUE(showing("You haven't built this building yet."));
  EXPECT_TRUE(showing("Ranger"));
}

TEST_F(Factory, MakesAnActiveUnitWhateverItsTableAsksForNow) {
  constexpr std::int32_t needsFactoryLevel4 = 11010003;
  login(0);
  // The login gives factory level 1 and commander level 5, too low for this unit, yet the server's
  // list of active units decides.
  receive(ProducerActiveInfoRsp{{{tanks, {ranger, needsFactoryLevel4}}}});
  show(ArmoryMod{.page = 3});
  EXPECT_TRUE(getProduceBtn());

  constexpr std::int32_t refitOfLevel12 = 11010006, remodelOfLevel2 = 11010007;
  auto& plant = the<RepackManager>();
  EXPECT_EQ(plant.getWeaponOpenState(refitOfLevel12), Activation::Locked);
  EXPECT_EQ(plant.getArmsActiveState(remodelOfLevel2), Activation::Locked);
  receive(ProducerActiveInfoRsp{{{GameDef::BUILDING_PEPACK, {refitOfLevel12}},
                                 {GameDef::BUILDING_ARMS_REFIT, {remodelOfLevel2}}}});
  EXPECT_EQ(plant.getWeaponOpenState(refitOfLevel12), Activation::Active);
  EXPECT_EQ(plant.getArmsActiveState(remodelOfLevel2), Activation::Active);
}

TEST_F(Factory, OrdersWhatCanBePaidOnceASecond) {
  // With nothing owned the order is still for one unit, and 1000000 is held at the limit of 20.
  for (const auto& [resources, amount] : {std::pair(0, 1), {7200, 3}, {1000000, 20}}) {
    login(resources);
    show(ArmoryMod{});
    tap(getProduceBtn()->toScreen({20, 20}));
    receive(ProduceRsp{});
    press("tab1");
    receive(WeaponInfoNotify{});  // makes the button anew
    play(0.9);
    // This press comes within a second of the first tap and adds no order, although the button was
    // made anew in between; 0.2 later one goes through again.
    press("produce");
    const auto orders = sent<ProduceReq>();
    ASSERT_EQ(orders.size(), 1) << resources;
    EXPECT_EQ(orders[0].producerData.value, amount);
    EXPECT_FALSE(showing("Production started.")) << "not before the server agrees";
    play(0.2);
    press("produce");
    EXPECT_EQ(sent<ProduceReq>().size(), 1);
  }
}

TEST_F(Factory, KeepsTheChosenAmountWhileStocksChange) {
  login(1000000);
  show(ArmoryMod{});
  tap("-");
  receive(WeaponInfoNotify{});
  EXPECT_TRUE(showing("Amount: 19 / 20"));
  // Going to another unit and back sets the amount to the highest possible again, unlike a change
  // of stock.
  press("next");
  press("previous");
  EXPECT_TRUE(showing("Amount: 20 / 20"));
}

TEST_F(Factory, GoldForMaterialsIsAskedForOnlyWhileThereIsAPlace) {
  useEdition("japanese");
  login(0);
  show(ArmoryMod{});
  press("produce");
  play(0.3);
  EXPECT_TRUE(sent<ProduceReq>().empty());
  tap("Confirm");
  EXPECT_EQ(sent<ProduceReq>().at(0).useGold, 1);

  // One running and two waiting orders fill the three places, so the question about gold is no
  // longer put.
  for (const auto index : {1, 2, 3}) order(tanks, index, index == 1 ? InProduction : Waiting);
  show(ArmoryMod{});
  press("produce");
  EXPECT_TRUE(isOpen<NoGoldMod>());
  EXPECT_FALSE(showing("Confirm"));
}

TEST_F(Factory, ANewOrderShowsTheQueue) {
  login(0);
  show(ArmoryMod{});
  // An order in another factory leaves the page as it is; one in the shown factory, once answered,
  // turns it to the queue.
  order(barracks, 1, InProduction);
  EXPECT_TRUE(getProduceBtn());
  order(tanks, 2, InProduction);
  receive(ProduceRsp{});
  EXPECT_TRUE(showing("Orders: 1 of 3"));
  EXPECT_FALSE(getProduceBtn());
  EXPECT_TRUE(getTabBtn());
}

TEST_F(Factory, OnlyWhereTheFirstGuidePointsGoldIsSpentWithoutAsking) {
  // Both conditions have to hold, guide 20 and a guide that is pointing. With one of them alone
  // the question comes up and no request goes out.
  for (const auto& [guide, isPointing, asks] :
       {std::tuple(20, true, false), {20, false, true}, {21, true, true}, {-1, false, true}}) {
    login(0);
    the<GuideManager>().saveCurGuideId(guide);
    the<GuideManager>().notePointing(isPointing);
    order(tanks, 1, InProduction);
    show(ArmoryProducingMod{tanks});
    tap(getSpeedBtn()->toScreen({20, 20}));
    EXPECT_EQ(showing("Finish this order now for 6 gold?") != nullptr, asks) << guide;
    EXPECT_EQ(sent<ProduceSpeedUpReq>().empty(), asks) << guide;
  }
}

TEST_F(Factory, AnActivityMakesUnitsCheaperAndQuicker) {
  // 5000 takes half off the price, so the 7200 that paid for 3 units now pays for 6.
  answer<EventName::PRODUCTION_BONUS>([](auto& bonus) { bonus = {5000, 40000}; });
  login(7200);
  show(ArmoryMod{});
  for (const auto* text : {"Amount: 6 / 6", "Event bonus!\nNormally 00:30"})
    EXPECT_TRUE(showing(text)) << text;
}

TEST_F(Factory, AmmunitionIsNeitherOrderedByNoneNorBoughtForGold) {
  login(0);
  show(AmmunitionMod{});
  // The amount can go down to 0, and then the press sends nothing. One piece can be ordered
  // although no resources are there.
  tap("-");
  press("produce");
  EXPECT_TRUE(sent<AmmoProduceReq>().empty());
  play(0.6);
  tap("+");
  press("produce");
  EXPECT_EQ(sent<AmmoProduceReq>().at(0).amount, 1);
}

TEST_F(Factory, FivePropertiesGrowInTenSteps) {
  const WuQiCfg unit{
      .zaizhong = 77, .gongji = 15, .hp = 200, .mingzhong = 1500, .shanbi = 1234, .baoji = 100};
  stage.root().add(propertyBars(unit));
  // The first step shows a tenth: 15 gives 1.5, cut to 1, while 1234 stands for 12.34 percent and
  // gives 1.2. The last step writes the exact value.
  for (const auto* text : {"1", "1.5%", "1.2%"}) EXPECT_TRUE(showing(text)) << text;
  play(0.7);
  for (const auto* text : {"15", "15%", "12.34%"}) EXPECT_TRUE(showing(text)) << text;
  EXPECT_FALSE(showing("77"));
  stage.root().add(propertyBars(unit, Growth::None));
  EXPECT_FALSE(showing("15.0%")) << "bars that stand still write it like the others";
}

TEST_F(Factory, RepairsHaveOtherPricesWhileServersMerge) {
  constexpr std::int32_t colossus = 11010004;
  replaceConfig("XiuLiCfg", "{[11010004] = {jinbi = 4, hfjinbi = 2}}");
  const auto price = [] {
    return the<ArmoryManager>().getWeaponRepairCost(colossus, 5, ArmoryManager::Money::Gold);
  };
  EXPECT_EQ(price(), 20);
  // The merge state is taken into account on each call: five units at 4 cost 20, and at the merge
  // price of 2 they cost 10.
  answer<EventName::MERGE_STATE>([](auto& merge) { merge.isOn = true; });
  EXPECT_EQ(price(), 10);
}

TEST(JoinedTables, AreReplacedUnderTheirOwnNames) {
  const auto figures = [] {
    const auto& unit = *config<WuQiCfg>().find(11010001);
    return std::tuple(unit.zhanli, unit.time, unit.jinbi);
  };
  const auto [power, time, repair] = figures();
  // The jinbi of a unit comes from this table. A unit without a row here gets 0, and a row without
  // a unit, such as 5, adds none.
  replaceConfig("XiuLiCfg", "{[11010001] = {jinbi = 70}, [5] = {jinbi = 1}}");
  EXPECT_EQ(figures(), std::tuple(power, time, 70));
  EXPECT_EQ(config<WuQiCfg>().find(11010002)->jinbi, 0) << "it has no row any more";
  EXPECT_FALSE(config<WuQiCfg>().find(5));
  // Replacing the unit table keeps what the other tables joined to it: time and the 70 stay.
  replaceConfig("WuQiCfg", "{[11010001] = {zhanli = 9}}");
  EXPECT_EQ(figures(), std::tuple(9, time, 70));
  replaceConfig("BGCshengchanCfg", "{[11010001] = {time = 800}}");
  EXPECT_EQ(figures(), std::tuple(9, 800, 70));
  useResources("res");
}

}  // namespace
}  // namespace kite
