/*
 * Fights the configured battles with set troops and checks who wins, so that a change to the
 * tables or to the rule of fights that shifts the difficulty shows up here. Armies come from
 * armyOf, enemies from enemyOf, and decideFight settles each pair for a given seed. Clear cases
 * must come out the same for every seed tried, close ones are counted over 100 seeds and compared
 * with a tolerance. The last tests need no fights and compare only the power of the enemies.
 */
#include <gtest/gtest.h>

#include "kite/rule/armory/unit_bonus.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/campaign/chapter.h"
#include "kite/rule/campaign/fight.h"
#include "kite/rule/officer/officer.h"
#include "kite/rule/role/role.h"

// The sample chapters against the real rule of fights.
namespace kite {
namespace {

using Troop = std::vector<WeaponUnit>;

// All six places with units of one grade, 1 to 4.
Troop mixed(std::int32_t grade, std::int64_t amount) {
  // The place is the size before adding, plus one, so places run from 1 to 6. The id is put
  // together from kind and grade: kind 3 of grade 2 gives 11000000 + 30000 + 2 = 11030002.
  Troop troop;
  for (std::int32_t kind : {1, 1, 2, 3, 4, 4})
    troop.push_back({std::int32_t(troop.size()) + 1, 11000000 + kind * 10000 + grade, amount});
  return troop;
}

// The battle has to be in the table, as the result of battleCfg is used without a check.
Army enemyOf(std::int32_t battleId) { return armyOf(lineUp(battleCfg(battleId)->monster_id)); }

// Also the yardstick in the last test, where the limit on the rise in power applies only beyond
// this troop.
const Troop start{{1, 11010001, 20}, {4, 11020001, 20}};

TEST(Balance, LetsANewPlayerWatchRealFightsAndWinAllTheirStars) {
  for (std::uint32_t seed = 0; seed < 50; ++seed) {
    Army troop = armyOf(start);  // the player repairs and adds nothing
    for (const auto battleId : {1301, 1302, 1303}) {
      const auto outcome = decideFight(troop, enemyOf(battleId), seed);
      ASSERT_EQ(outcome.stars, 3) << battleId;
      ASSERT_GE(outcome.salvos.size(), 7) << battleId;
      // Losses carry over into the next battle, so the third is fought with what the first two
      // left.
      troop = outcome.attacker;
    }
  }
}

TEST(Balance, AsksForMoreThenBetterUnits) {
  // Pairs of rows enclose a threshold. In battle 1310, 40 units of grade 1 in each place lose and
  // 50 win; in 1410 a hundred of grade 1 lose where 80 of grade 2 win. When tables change, both
  // sides have to hold for all 50 seeds.
  const struct {
    std::int32_t battleId;
    Troop troop;
    bool wins;
  } cases[] = {
      {1301, {{1, 11010001, 15}}, true}, {1303, start, true},          {1304, start, false},
      {1304, mixed(1, 20), true},        {1306, mixed(1, 12), false},  {1310, mixed(1, 40), false},
      {1310, mixed(1, 50), true},        {1401, mixed(1, 55), true},   {1410, mixed(1, 100), false},
      {1410, mixed(2, 80), true},        {1506, mixed(1, 100), false}, {1509, mixed(2, 100), false},
      {1509, mixed(3, 100), true},
  };
  for (const auto& [battleId, troop, wins] : cases)
    for (std::uint32_t seed = 0; seed < 50; ++seed)
      ASSERT_EQ(decideFight(armyOf(troop), enemyOf(battleId), seed).stars > 0, wins) << battleId;
}

// What a beginner has by then, with the first officer and carrier. "Auto-fill" puts tanks in front.
TEST(Balance, LosesAnEarlyBattleWithAutoFillAndWinsItWithTanksInTheBackRow) {
  constexpr std::int32_t tank = 11010001, rifles = 11020001, aircraft = 11030001, rocket = 11040001;
  constexpr double leadership = 1.24;
  // The first two rows have the same units and differ only in where tanks and rifles stand, so the
  // place alone decides. The third wins with tanks in front, but needs 60 instead of 40.
  const struct {
    const char* name;
    Troop troop;
    bool wins;
  } cases[] = {
      {"auto-fill", {{1, tank, 40}, {4, rifles, 20}, {5, rocket, 6}, {6, aircraft, 6}}, false},
      {"tanks behind", {{1, rifles, 20}, {4, tank, 40}, {5, rocket, 6}, {6, aircraft, 6}}, true},
      {"more tanks", {{1, tank, 60}, {4, rifles, 20}, {5, rocket, 6}, {6, aircraft, 6}}, true}};
  for (const auto& [name, troop, wins] : cases) {
    Army army = armyOf(troop);
    // Raises the strength of each squad by 24 percent after the army is built, in place of the
    // bonuses that a real player would have.
    for (auto& squad : army) squad.strength *= leadership;
    int won = 0;
    for (std::uint32_t seed = 0; seed < 100; ++seed)
      won += decideFight(army, enemyOf(1306), seed).stars > 0;
    // This fight is left to chance more than others: at least 65 wins of 100 count as winning and
    // at most 35 as losing.
    EXPECT_NEAR(won, wins ? 100 : 0, 35) << name;
  }
}

// Who only fights has this much, and a carrier that adds next to nothing.
TEST(Balance, BeatsWhoeverBuildsNothingInTheFourthBattleAndYieldsToOneOrderOfAircraft) {
  // Only the number of aircraft changes: with 6 at most 15 of 100 fights may be won, with 26 at
  // least 85.
  for (const std::int64_t aircraft : {6, 26}) {
    const Army army =
        armyOf({{1, 11010001, 40}, {4, 11030001, aircraft}, {5, 11020001, 20}, {6, 11040001, 6}});
    int won = 0;
    for (std::uint32_t seed = 0; seed < 100; ++seed)
      won += decideFight(army, enemyOf(1304), seed).stars > 0;
    EXPECT_NEAR(won, aircraft > 6 ? 100 : 0, 15) << aircraft;
  }
}

TEST(Balance, CountersAircraftWithMissilesWhereAsManyTanksFail) {
  // For each battle, fewer missile units win where somewhat more tanks fail, and a still larger
  // number of tanks wins too. In 1309 these are 29 against 32 and 42 in each place, so tanks are
  // dearer but not hopeless.
  const struct {
    std::int32_t battleId, unit;
    std::int64_t each;
    bool wins;
  } cases[] = {{1309, 11010001, 32, false}, {1309, 11040001, 29, true}, {1309, 11010001, 42, true},
               {1407, 11010002, 56, false}, {1407, 11040002, 49, true}, {1407, 11010002, 72, true}};
  for (const auto& [battleId, unit, each, wins] : cases) {
    Troop troop;
    for (std::int32_t place = 1; place <= troopPlaces; ++place)
      troop.push_back({place, unit, each});
    for (std::uint32_t seed = 0; seed < 50; ++seed)
      ASSERT_EQ(decideFight(armyOf(troop), enemyOf(battleId), seed).stars > 0, wins)
          << battleId << " " << unit << " " << each;
  }
}

TEST(Balance, AsksForAnOfficerAndThenForAmmunitionInTheThirdChapter) {
  constexpr std::int32_t lindt = 101, piercers = 26000102, ownCapacity = 100;
  // An id of 0 means none. Battle 1511 turns on the officer alone, while 1512 is lost with either
  // help and won only with both.
  const struct {
    std::int32_t battleId, officerId, ammoId;
    bool wins;
  } cases[] = {{1511, 0, 0, false},
               {1511, lindt, 0, true},
               {1512, lindt, 0, false},
               {1512, 0, piercers, false},
               {1512, lindt, piercers, true}};
  for (const auto& [battleId, officerId, ammoId, wins] : cases) {
    const auto officer = newOfficer(officerId);
    // An officer helps twice: his capacity enlarges each squad here, and his properties are added
    // to the sum below.
    Army army = armyOf(mixed(3, ownCapacity + (officer ? capacityOf(*officer) : 0)));
    for (auto& squad : army) {
      const auto& unit = *config<WuQiCfg>().find(squad.units.id);
      PropertySum sum(unit);
      if (officer) addOfficer(sum, *officer, Leads::Yes);
      if (const auto* ammo = config<DanYaoCfg>().find(ammoId))
        sum.add(attackProperty, ammoBonus(*ammo, unit.id));
      // Replaces the plain squad from armyOf, since strength has to be worked out again once
      // officer and ammunition are in the sum.
      squad = squadOf(squad.units, unit, sum);
    }
    int won = 0;
    for (std::uint32_t seed = 0; seed < 100; ++seed)
      won += decideFight(army, enemyOf(battleId), seed).stars > 0;
    EXPECT_NEAR(won, wins ? 100 : 0, 10) << battleId << " " << officerId << " " << ammoId;
  }
}

// The warning before a battle goes by this number, and the player's total contains the whole best
// troop.
TEST(Balance, RecommendsNoLessPowerThanTheEnemyHas) {
  // Battles with a zhanli of 0 or less make no recommendation and are passed over.
  for (const auto& battle : config<ZhanYiCfg>())
    if (battle.zhanli > 0) {
      EXPECT_GE(battle.zhanli, powerOf(enemyOf(battle.id))) << battle.id;
    }
}

TEST(Balance, GrowsHarderAndAtFirstGivesTheLevelForTheNextChapter) {
  constexpr std::int32_t lastOfBeginners = 3;  // later ones count on all that a base gives
  Role role{.dengJi = 5};
  std::int64_t before = 0;
  const auto chapters = config<ZhangJieCfg>();
  // Follows the chapters by houzhi_id and ends when the table has no such id, so the order of the
  // rows doesn't matter.
  for (auto* chapter = chapters.find(firstChapter); chapter;
       chapter = chapters.find(chapter->houzhi_id)) {
    if (chapter->id <= lastOfBeginners) {
      // Checked before the rewards of this chapter are added, so the level must come from the
      // chapters before it.
      EXPECT_GE(role.dengJi, chapter->kaiqi_lvl) << chapter->id;
    }
    for (const auto& entry : mainLine({chapter->id})) {
      const auto id = entry.battle.battleId;
      const auto power = powerOf(enemyOf(id));
      // No wall, once the first units are not enough.
      if (before > powerOf(armyOf(start))) {
        // Compares with the previous battle: after an enemy of power 1000 the next must stay below
        // 2000. It has to come before the line that replaces the old value.
        EXPECT_LT(power, before * 2) << id;
      }
      // std::exchange hands out the old power for the comparison and stores the new one, so each
      // enemy must be strictly stronger than the last, also across chapters.
      EXPECT_GT(power, std::exchange(before, power)) << id;
      for (const auto& reward : battleCfg(id)->jiangli2)
        if (reward.id == GameDef::ITEM_EXPERIENCE) gainExperience(role, reward.count);
    }
  }
}

}  // namespace
}  // namespace kite
