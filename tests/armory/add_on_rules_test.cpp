/*
 * Checks the rules for weapon parts, energy cards and skill trees. Some tests call plain functions
 * on an ItemData built with partAt and compare the computed figure. The others feed a Client the
 * messages a server would send and then ask the managers, reached through the<>, what they made of
 * them. A message has to be received before its manager is asked, and two tests send further
 * messages to watch the answer change.
 */
#include "kite/manager/armory/army_tech_manager.h"
#include "kite/manager/armory/equip_manager.h"
#include "kite/manager/armory/xika_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/message/login/login.h"
#include "kite/rule/bag/item.h"

namespace kite {
namespace {

constexpr std::int32_t gun = 70511011, rareGun = 70511013, armor = 70511021;
constexpr std::int32_t tank = 11010001, surge = 70531011, rareSurge = 70531013;

ItemData partAt(std::int32_t pos, std::int32_t id, std::int32_t level = 1, std::int32_t diy = 0) {
  return {.pos = pos, .itemId = id, .count = 1, .level = level, .diy = diy};
}

// A hint counts a slot, not a part: two guns and an armor in the bag give 2. One diy step
// outweighs a lead of 19 levels but not one of 20, and a rare gun at level 1 beats a plain one at
// level 40 with diy 10.
TEST(WeaponParts, AreHintedAtWhileTheBestForASlotLiesInTheBag) {
  const struct {
    std::vector<ItemData> parts;
    int hints;
  } cases[] = {{{partAt(1001, gun), partAt(1002, gun), partAt(1003, armor)}, 2},
               {{partAt(101, gun, 20), partAt(1001, gun, 1, 1)}, 1},
               {{partAt(101, gun, 21), partAt(1001, gun, 1, 1)}, 0},
               {{partAt(101, gun, 40, 10), partAt(1001, rareGun)}, 1}};
  for (const auto& [parts, hints] : cases) {
    Client client;
    client.receive(BagInfoRsp{.equipBagList = parts});
    EXPECT_EQ(the<EquipManager>().getBetterEquips(1), hints) << parts.front().level;
  }
}

TEST(WeaponParts, CutShownValuesAndRoundTheOthers) {
  const ItemData part = partAt(101, gun, 2);                                      // grows by 1.055
  EXPECT_DOUBLE_EQ(grownValue(part, 130, ValueForm::Percent, Shown::Cut), 1.37);  // 1.3715
  EXPECT_DOUBLE_EQ(grownValue(part, 112, ValueForm::Percent, Shown::Cut), 1.18);  // 1.1816
  EXPECT_DOUBLE_EQ(grownValue(part, 125, ValueForm::Percent, Shown::Cut), 1.31);  // 1.31875
  EXPECT_DOUBLE_EQ(grownValue(part, 125, ValueForm::Percent, Shown::Rounded), 1.32);
  EXPECT_DOUBLE_EQ(grownValue(part, 18, ValueForm::Flat, Shown::Cut), 18);  // 18.99
}

TEST(WeaponParts, AreWorthMoreWithWhatTheirExtrasUnlock) {
  ItemData part = partAt(101, gun), other = part;
  // The extras add up to 410 against 430, so the score prefers the other part while the worth
  // prefers this one.
  part.extList1 = {410, 0, 0, 0}, other.extList1 = {390, 40, 0, 0};
  EXPECT_LT(partScore(part), partScore(other));
  EXPECT_GT(partWorth(part), partWorth(other));
}

TEST(WeaponParts, ShiftMostOfTheirLevelsAndNeverLowerTheOther) {
  // The receiver gets 19 of the 20 levels and 3 of the 4 diy steps. A higher value of its own is
  // kept, as the diy of 5 below, and a receiver already at level 19 would gain nothing, so the
  // result is empty.
  const auto result = shifted(partAt(1001, gun, 20, 4), partAt(1002, armor));
  ASSERT_TRUE(result);
  EXPECT_EQ(std::pair(result->level, result->diy), std::pair(19, 3));
  EXPECT_EQ(shifted(partAt(1001, gun, 20), partAt(1002, armor, 1, 5))->diy, 5);
  EXPECT_FALSE(shifted(partAt(1001, gun, 20), partAt(1002, armor, 19)));
}

TEST(EnergyCards, GrowTheirFirstTwoPropertiesByLevelAndAllByFostering) {
  const auto values = cardValues(partAt(1, rareSurge, 5, 2));
  // 660 and 220 grow by 32.5 + 30 percent, 132 by 50.
  EXPECT_EQ(std::tuple(values[0].count, values[1].count, values[2].count),
            std::tuple(1073, 358, 198));
}

TEST(EnergyCards, CallForABetterCardOnlyInOpenSlots) {
  Client client;
  ItemData mounted = partAt(1, surge, 5);
  mounted.weaponId = tank, mounted.slot = 1;
  client.receive(EneCardInfoRsp{{mounted, partAt(2, surge, 5)}});
  const auto dots = [] {
    return std::pair(the<XiKaManager>().isBestXiKaByPos(tank, 1, 1),
                     the<XiKaManager>().isBestXiKaByPos(tank, 2, 1));
  };
  // Card 2 equals the mounted one, so slot 1 shows no dot, and slot 2 is still locked. Opening
  // slot 2 lights it, and raising the diy of card 2 then lights slot 1 as well.
  EXPECT_EQ(dots(), std::pair(false, false));
  client.receive(SlotDeblockRsp{1, tank, 2});
  EXPECT_EQ(dots(), std::pair(false, true));
  client.receive(EneCardChangeNotify{{partAt(2, surge, 5, 1)}});
  EXPECT_EQ(dots(), std::pair(true, true));
}

TEST(EnergyCards, AreSparedOneForEachUnitThatLacksThem) {
  Client client;
  client.receive(PlayerLoginRes{.buildData = {{.id = 102, .type = 2, .lv = 2}}});  // three units
  std::vector<ItemData> equal;
  for (int pos = 1; pos <= 5; ++pos) equal.push_back(partAt(pos, surge));
  client.receive(EneCardInfoRsp{equal});
  EXPECT_EQ(the<XiKaManager>().getBetterCards().size(), 3);
}

TEST(WarIndustry, OffersASlotOneSkillOfEachKindFromItsOwnAndLowerTrees) {
  ArmyTechState state{.levels = {{1101, 1}, {1102, 1}, {1201, 1}, {2101, 1}}};
  EXPECT_EQ(state.candidates(11, 0), (std::vector{1102, 1101}));
  // In tree 12 the skill 1201 takes the place of 1101, while 1102 comes from the lower tree. 2101
  // is in neither list.
  EXPECT_EQ(state.candidates(12, 0), (std::vector{1201, 1102}));
  state.equip(12, 1, 1101);
  EXPECT_EQ(state.candidates(12, 1101), (std::vector{1101, 1102}));
  EXPECT_EQ(state.candidates(11, 0), (std::vector{1102}));
}

TEST(WarIndustry, ForgetsItsSkillsAfterAReset) {
  Client client;
  client.receive(WarIndustryInfoRsp{{{11, {{1101, 3}}, {{1, 1101}}, 3}}});
  // An empty answer leaves the skills alone; the reset clears them and makes the client ask for
  // the state again.
  client.receive(WarIndustryInfoRsp{});
  EXPECT_EQ(the<ArmyTechManager>().state().skillIn(11, 1), 1101);
  client.receive(WarIndustryDataResetRsp{});
  EXPECT_EQ(the<ArmyTechManager>().state().pointsOf(11).current, 0);
  EXPECT_EQ(client.sent<WarIndustryInfoReq>().size(), 1);
}

}  // namespace
}  // namespace kite
