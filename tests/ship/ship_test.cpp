/*
 * Feeds server answers to a client and checks what the managers for carriers and warships make of
 * them: order, choice of the leading carrier, windows, and the bonuses for units. The Fleet
 * fixture logs in first and reads the managers after each receive(), so within a test later
 * answers act on the state left by earlier ones. The Carrier and WarShips tests do without that
 * fixture and check the calculations on hand-made data. Where they replace tables, they must load
 * the resources again afterwards, because the tables outlast the test.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/data/resources.h"
#include "kite/event/ship/ship.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/ui_module.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/ship/battle_ship_manager.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/message/login/login.h"

namespace kite {
namespace {

enum Kind : std::int32_t { Green = 51000009, Blue = 51000006, Purple = 51000019, Gold = 51000005 };

// Starts from the values the table gives a new carrier. The id must be in the table, since the row
// is dereferenced unchecked.
ShipData ship(std::int32_t index, std::int32_t id, std::int32_t level = 1, std::int64_t time = 0) {
  auto made = newShip(*config<HangMuCfg>().find(id));
  made.index = index;
  made.level = level;
  made.time = time;
  return made;
}

struct Fleet : testing::Test, Client {
  // The body runs after the members are set, so each test of the fixture starts logged in and with
  // the manager at hand.
  Fleet() { receive(PlayerLoginRes{}); }
  ShipManager& ships = the<ShipManager>();
  // Joins the indexes into one string, which reads clearly as long as they have a single digit.
  std::string order(ShipManager::Order by) {
    std::string indexes;
    for (const auto& each : ships.getShipDatasInOrder(by)) indexes += std::to_string(each.index);
    return indexes;
  }
};

TEST_F(Fleet, IsOrderedByQualityThenLevelThenTime) {
  receive(ShipInfoRsp{{ship(1, Purple, 80), ship(2, Gold), ship(3, Green, 2, 7),
                       ship(4, Green, 2, 5), ship(5, Green, 9)}});
  // Quality comes first, so the gold carrier at level 1 precedes the purple one at 80. Then level
  // 9 goes before level 2, and of the two equals the earlier time, 5, goes before 7.
  EXPECT_EQ(order(ShipManager::Order::Power), "21543");
  receive(ShipInfoNotify{2, 1});
  // Being away now counts before quality: carrier 2 falls from the first place to the last.
  EXPECT_EQ(order(ShipManager::Order::HomeFirst), "15432");
}

TEST_F(Fleet, IsLedByTheChosenCarrierOrTheBest) {
  using enum AttackType;
  // Without any carrier the answer is index 0, not a failure.
  EXPECT_EQ(ships.getFightShipIndex(), 0);
  receive(ShipInfoRsp{{ship(1, Green), ship(2, Blue), ship(3, Purple)}});
  receive(ShipInfoNotify{3, 1});  // away
  // A march needs a carrier at home and falls back on the blue one; for a fight the purple one is
  // eligible even while away.
  EXPECT_EQ(ships.getFightShipIndex(March), 2);
  EXPECT_EQ(ships.getFightShipIndex(Fight), 3);
  EXPECT_EQ(ships.getMaxPowerShipIndex(ShipManager::Which::AtHome, {2}), 1);
  EXPECT_EQ(ships.getFreeShip(3, Fight), 3);
  // The carrier asked for is kept if it is free; otherwise the best free one takes its place.
  EXPECT_EQ(ships.getFreeShip(3, March), 2);
  EXPECT_EQ(ships.getFreeShip(1, March), 1);

  // The player's choice does not override a carrier that is asked for and free. It counts when the
  // one asked for, here 9, is not held.
  ships.setSelectedIndex(3, March);
  EXPECT_EQ(ships.getFreeShip(1, March), 1);
  EXPECT_EQ(ships.getFreeShip(9, March), 3) << "the player's choice, though it is away";
  // Dismantling must also clear the choice, or index 3 would still be returned.
  receive(ShipDismantleRsp{3});
  EXPECT_EQ(ships.getFightShipIndex(March), 2);
  EXPECT_EQ(ships.getFreeShip(3, Fight), 2);

  receive(ShipInfoRsp{{ship(1, Blue, 17), ship(2, Gold)}});
  EXPECT_EQ(ships.getMaxPowerShipIndex(), 1) << "levels can outweigh quality";
}

TEST_F(Fleet, GreetsABoughtCarrierByItsWorth) {
  struct Case {
    std::int32_t kind, buyType;
    bool shopCloses, moves;
  };
  // A bought carrier moves up only if it outranks this purple one, so green stays put and gold
  // takes the first place.
  receive(ShipInfoRsp{{ship(1, Purple)}});  // the only one that marches
  int moved = 0;
  engine::Owner owner;
  // Counts just the move of the new carrier to the first place. Since the count is compared with a
  // bool, a second event for the same purchase would give 2 and fail.
  the<EventManager>().addEventListener<EventName::NEW_SHIP_MOVE>(
      owner, [&](auto& event) { moved += event.shipData.index == 2 && event.newOrder == 1; });
  for (const auto& [kind, buyType, shopCloses, moves] :
       {Case{Green, 0, true, false}, Case{Gold, 0, true, true}, Case{Gold, 1, true, true},
        Case{Gold, 2, false, false}}) {
    moved = 0;
    open(ShipBuildMod{});
    receive(ShipBuyRsp{ship(2, kind), buyType});
    EXPECT_EQ(!isOpen<ShipBuildMod>(), shopCloses) << kind << '/' << buyType;
    EXPECT_EQ(moved, moves) << kind << '/' << buyType;
    // The carrier is stored in each case, also where the shop stays open and nothing moves.
    EXPECT_EQ(ships.getShipDataByIndex(2)->id, kind);
  }
}

TEST_F(Fleet, AnswersChangeOnlyCarriersThatAreHeld) {
  receive(ShipInfoRsp{{ship(1, Blue)}, {{1, {{136, 900}}}}, 2});
  // An answer without carriers updates the number of berths but does not wipe the fleet.
  receive(ShipInfoRsp{{}, {}, 3});
  EXPECT_EQ(ships.getSlotNum(), 3);
  // The same answers go to carrier 1, which is held, and to 9, which is not; the latter must not
  // create a carrier.
  for (std::int32_t index : {1, 9}) {
    receive(ShipUpgradeRsp{index, 7});
    for (std::int32_t slot : {0, 1, 2, 1, 5, -1})
      receive(ShipAddWeaponRsp{index, slot, 500 + slot});
    receive(ShipGaiZaoRsp{index, 135, 40});
    receive(ShipQualityChangeRsp{index, {{136, 950}}, 30});
  }
  const auto* held = ships.getShipDataByIndex(1);
  EXPECT_EQ(held->level, 7);
  // Slots count from 1. Slots 0 and -1 do not exist, and 5 would leave a gap behind the two fitted
  // pieces, so those answers change nothing, while the repeated slot 1 is overwritten in place.
  EXPECT_EQ(held->weaponList, (std::vector<std::int32_t>{501, 502}));
  EXPECT_EQ(held->qualityList[1].gaizaoValue, 40);
  EXPECT_EQ(held->resetExp, 30);
  EXPECT_EQ(held->qualityList.size(), 6);
  // The new offer replaces the 900 that came with the list, but the carrier's own six qualities
  // stay until the offer is taken.
  EXPECT_EQ(ships.getRemainQualityList(1)->qualityList[0].qualityValue, 950);
  EXPECT_FALSE(ships.getShipDataByIndex(9));

  // The second field tells whether the offer is taken. With 0 the list in the answer is ignored
  // and the offer forgotten; with 1 that list replaces the carrier's qualities as a whole, leaving
  // one.
  receive(ShipQualityRecoverRsp{1, 0, {{136, 950}}});
  EXPECT_EQ(held->qualityList.size(), 6) << "dropped";
  EXPECT_FALSE(ships.getRemainQualityList(1));
  receive(ShipQualityRecoverRsp{1, 1, {{136, 950}}});
  EXPECT_EQ(held->qualityList.size(), 1) << "taken";
}

TEST_F(Fleet, TellsOfAGenerationAfterItsEffectAndLearnsItInAnyCase) {
  // A failed attempt celebrates nothing. A success without the result window is learnt quietly,
  // and one whose window was left early is still celebrated.
  const struct {
    std::int32_t result;
    bool watched, left, celebrated;
  } cases[] = {{0, true, false, false},
               {1, false, false, false},
               {1, true, true, true},
               {1, true, false, true}};
  receive(ShipInfoRsp{{ship(1, Blue)}});
  for (const auto& [result, watched, left, celebrated] : cases) {
    SCOPED_TRACE(testing::Message() << result << watched << left);
    if (watched) open(ShipQualityResultMod{1});
    receive(ShipChangeGenerationRsp{1, result, 1});
    // One request for fresh carriers follows a success and none follows a failure.
    EXPECT_EQ(sent<ShipInfoReq>().size(), std::size_t(result));
    EXPECT_FALSE(isOpen<ShipHuanDaiSuccessMod>());
    if (left) closeModule<ShipQualityResultMod>();
    // The effect has to run out first; just before this the success window was still closed.
    play(1.5);
    EXPECT_EQ(isOpen<ShipHuanDaiSuccessMod>(), celebrated);
    // Closes both windows, open or not, so that the next case does not start with them.
    closeModule<ShipQualityResultMod>();
    closeModule<ShipHuanDaiSuccessMod>();
  }
}

TEST(Carrier, IsRatedAndOrderedByItsTables) {
  // Small tables keep the sums easy to follow. Properties 38 and 63 have no rate here and so add
  // nothing to the rating.
  replaceConfig("HMxishuCfg", "{[1] = {rate_136 = 2, rate_61 = 7}}");
  replaceConfig("HMpingfenCfg", "{[2002] = {value = 30}}");
  replaceConfig("HangMuSkillCfg", "{[1] = {pingfen = 100}}");
  replaceConfig("ZhanjianCfg", "{[1] = {shuxing = {{136, 10}, {63, 99}}}}");
  replaceConfig("HMzizhiCfg", "{[7] = {sudu = {3000}}}");
  const auto blue = *carrierOf({.id = Blue,
                                .level = 7,
                                .grade = 1,
                                .qualityList = {{136, 800, 10}, {38, 700, 50}},
                                .weaponList = {1, 1}},
                               {{.id = 1}});
  // In order: 800 + 10 of property 136 at rate 2, two pieces at 100, the 30 of the second table,
  // and the warship's 10 at rate 2. That makes 1870.
  constexpr std::int64_t rating = 2 * 810 + 2 * 100 + 30 + 2 * 10;
  EXPECT_EQ(getShipPower2(blue), rating);
  // The total of 3070001871 is beyond a signed 32-bit number, so the power has to stay 64 bits
  // wide.
  EXPECT_EQ(getShipPower(blue), 3'070'000'001 + rating);
  // Row 7 gives 3000 and property 38 stands at 700 + 50: 3000 * 750 / 10000 = 225, a hundredth of
  // which is 2.25.
  EXPECT_DOUBLE_EQ(getShipSudu(blue), 2.25);
  useResources("res");
}

TEST_F(Fleet, ForgetsTheWarshipsOfADismantledCarrier) {
  auto& warships = the<BattleShipManager>();
  constexpr std::int32_t frigate = 52000002, corvette = 52000001, gunSlot = 1;
  receive(ShipInfoRsp{{ship(1, Blue), ship(2, Blue)}});
  receive(ShipFleetInfoRsp{0, {{1, 1, frigate, 3}, {2, 1, corvette}}});
  receive(ShipFleetDepotInfoRsp{{{0, 1, frigate}, {0, 2, corvette, 1}}});
  receive(ShipFleetInfoRsp{2, {}});  // of a single carrier: says nothing about the fleet

  const auto* now = warships.getBattleShipBodyInfo(1, gunSlot);
  const auto offered = [&](const WarShipInfo* instead) {
    std::string list;
    for (const auto& each : warships.getBattleShipInfoBySlotType(gunSlot, 1, instead))
      list +=
          std::to_string(each.shipIdx) + std::to_string(each.index) + (each.isSame ? "! " : " ");
    return list;
  };
  // Each entry is the carrier, with 0 for the depot, and the index there. Carrier 1's own frigate
  // is being replaced, so another frigate is welcome and comes first.
  EXPECT_EQ(offered(now), "01 02 21 ");
  // With nothing replaced, the depot frigate would double the one aboard; it is marked and moves
  // to the end.
  EXPECT_EQ(offered(nullptr), "02 21 01! ");

  // One push empties a slot and fills it again.
  receive(ShipFleetWarShipNotify{{{1, 1, frigate}}, {{1, 1, corvette}}});
  // Removals must be applied before additions. Both name slot 1 of carrier 1, and the other order
  // would delete the corvette just put in.
  EXPECT_EQ(warships.getShipIndexInfos(1)[0].id, corvette);
  receive(ShipDismantleRsp{2});
  // A new carrier under the same index must not inherit the warships of the dismantled one.
  receive(ShipInfoRsp{{ship(2, Green)}});
  EXPECT_TRUE(warships.getShipIndexInfos(2).empty());
  EXPECT_EQ(offered(nullptr), "01 02! ");
}

TEST_F(Fleet, StrengthensUnitsByAllThatItsBestCarrierHas) {
  const auto attack = [] { return the<UnitProperties>().bonuses({.id = 1}).of("gongji"); };
  receive(ShipInfoRsp{{ship(1, Green), ship(2, Blue)}});
  auto before = attack();
  EXPECT_EQ(before, 2000 * 800 / 10000);
  // Returns the gain since the previous call, as exchange() stores the new value for the next one.
  // Moving a step therefore changes the figures after it.
  const auto gainOf = [&](const auto& message) {
    receive(message);
    const auto was = std::exchange(before, attack());
    return before - was;
  };
  EXPECT_EQ(gainOf(ShipAddWeaponRsp{2, 1, 24423001}), 200);
  EXPECT_EQ(gainOf(ShipGaiZaoRsp{2, 136, 50}), 2000 * 50 / 10000);
  EXPECT_EQ(gainOf(ShipFleetWarShipNotify{{}, {{2, 2, 52000003, 2}}}), 330);
  EXPECT_EQ(gainOf(ShipFleetWarShipNotify{{}, {{2, 1, 52000002, 2}}}), 100) << "their squadron";
  EXPECT_EQ(gainOf(ShipAddWeaponRsp{1, 1, 24423001}), 0) << "on the lesser carrier";
}

TEST(Carrier, IsCutToTheTablesWhenOthersMadeItUp) {
  // An unknown kind gives no carrier at all, whereas wrong details of a known kind are cut down or
  // dropped.
  EXPECT_FALSE(carrierOf({.id = 7}));
  const auto shown = *carrierOf({.id = Blue,
                                 .level = 2'000'000'000,
                                 .grade = 99,
                                 .qualityList = {{136, 2'000'000'000, -5}, {7, 7}, {136, 1}},
                                 .weaponList = {7, 24423001, 24423001, 24423001, 24423001}},
                                {{.id = 7}, {.id = 52000001, .lv = 99}, {.id = 52000002}});
  EXPECT_EQ(shown.data.level, 50);
  EXPECT_EQ(shown.data.grade, 2);
  // The unknown piece 7 is dropped, and the four guns are cut to the three slots.
  EXPECT_EQ(shown.data.weaponList.size(), 3);
  ASSERT_EQ(shown.warships.size(), 1) << "both known ones are of one slot";
  // The first ship for a slot wins, so the corvette stays, with its level cut from 99 to 5.
  EXPECT_EQ(shown.warships[0].lv, 5);
  // Property 7 is unknown and the second 136 is a duplicate; the first 136 is kept, with its value
  // lowered to 1050 and its negative refit raised to 0.
  ASSERT_EQ(shown.data.qualityList.size(), 1);
  EXPECT_EQ(shown.data.qualityList[0].qualityValue, 1050);
  EXPECT_EQ(shown.data.qualityList[0].gaizaoValue, 0);
}

TEST(Carrier, GainsFromTheBestPieceOfEachKindOnly) {
  constexpr std::int32_t gun = 24423001, railgun = 24423003, plating = 24423004;
  const auto attack = [](std::vector<std::int32_t> pieces) {
    auto data = ship(1, Gold);
    data.weaponList = std::move(pieces);
    return getKeysAndValues(*carrierOf(data))[0].value;
  };
  // Measuring against the bare carrier keeps the test independent of the carrier's own attack.
  const double bare = attack({});
  EXPECT_DOUBLE_EQ(attack({gun}), bare + 200);
  EXPECT_DOUBLE_EQ(attack({gun, railgun, gun, plating}), bare + 1000);
}

TEST(Carrier, FiresHarderWithARefittedFleetThoughTheShownAttackStays) {
  constexpr std::int32_t fleet = 150;
  const auto usual = *carrierOf(newShip(*config<HangMuCfg>().find(Gold)));
  auto refitted = usual;
  // The result of the search is not checked, so a gold carrier must have this property. The refit
  // changes a copy and leaves the usual carrier for comparison.
  std::ranges::find(refitted.data.qualityList, fleet, &ShipQuality::proId)->gaizaoValue = 200;
  EXPECT_DOUBLE_EQ(fleetForce(usual), fleetAttack(usual));
  EXPECT_DOUBLE_EQ(fleetAttack(refitted), fleetAttack(usual));
  EXPECT_GT(fleetForce(refitted), fleetForce(usual) * 1.1);
}

TEST(Carrier, LoadsMoreWithEachLevelOfItsSkill) {
  // The skill gains one step per five levels: nothing at 4, 0.01 at 5, and 40 / 5 = 8 steps at 40.
  for (const auto& [level, rate] : std::map<int, double>{{1, 0}, {4, 0}, {5, 0.01}, {40, 0.08}})
    EXPECT_DOUBLE_EQ(getShipRate(*carrierOf(ship(1, Green, level))), rate) << level;
}

TEST(WarShips, GrowAsTheyAlwaysDid) {
  // The rates apply to the base of 100 and not to the level before. On paper they give 115 and
  // 157, but the inexact product is cut to 114 and 156, so rounding to the nearest would change
  // the values. Beyond the last rate the growth stops, as level 9 shows.
  const ZhanjianCfg kind{.shuxing = {{136, 100}}, .lvluprate = {1500, 5700}};
  for (const auto& [level, value] : std::map<int, int>{{0, 100}, {1, 114}, {2, 156}, {9, 156}})
    EXPECT_EQ(getParsePropArr(kind, level)[0].count, value) << level;
}

TEST(WarShips, AreStrongerTogetherFromLevelTwoOn) {
  const std::vector<std::int32_t> together{52000002, 52000003};
  // The last number is the level that both ships must reach. The weaker ship decides: 4 and 3 earn
  // the first bonus but not the second, and 1 and 9 earn none.
  const std::vector<JianduiCfg::Bonus> bonuses{{136, 100, 2}, {136, 150, 4}};
  struct Case {
    std::int32_t first, second;
    std::size_t bonuses;
  };
  for (const auto& [first, second, count] :
       {Case{1, 9, 0}, Case{2, 2, 1}, Case{4, 3, 1}, Case{4, 4, 2}}) {
    const WarShips ships{{1, 1, 52000002, first}, {1, 2, 52000003, second}};
    EXPECT_EQ(parseCombinateProp(bonuses, getCombinateIsActivity(together, ships)).size(), count)
        << first << ' ' << second;
  }
}

}  // namespace
}  // namespace kite
