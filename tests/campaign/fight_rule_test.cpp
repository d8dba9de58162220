/*
 * Checks the rules that decide a fight, without client or server. Chances are measured by wins,
 * which plays decideFight over the same thousand seeds each time, so the counts are repeatable and
 * the limits only need room for the rule itself. Exact properties, such as the first shot, the
 * recorded losses and the reach of each kind, are checked on single fights.
 */
#include <gtest/gtest.h>

#include "kite/config/table.h"
#include "kite/core/reflect.h"
#include "kite/data/layout.h"
#include "samples.h"

namespace kite {
namespace {

// So much power, evenly in the first places.
Army army(std::int32_t kind, double power, std::int32_t places) {
  // Each place holds 100 units, so the power of one unit is the total divided by places and by
  // 100. A total of 10000 gives 100 per unit in one place and about 16.7 in six.
  Army squads;
  for (std::int32_t place = 1; place <= places; ++place)
    squads.push_back({{place, 1, 100}, kind, power / places / 100});
  return squads;
}

// In 1000 fights.
int wins(const Army& attacker, const Army& defender, std::int32_t stars = 1) {
  int won = 0;
  // Asking for one star counts plain victories of the attacker, and asking for three counts only
  // the best ones.
  for (std::uint32_t seed = 0; seed < 1000; ++seed)
    won += decideFight(attacker, defender, seed).stars >= stars;
  return won;
}

TEST(FightRule, LetsEqualSidesWinEquallyOften) {
  const Army armies[] = {armyOf(mixedTroop(100)), armyOf({{1, tank, 20}, {4, rifles, 20}}),
                         armyOf({{6, missiles, 1}})};
  // Allows 450 to 550 victories, so attacking may bring no marked advantage, even with a single
  // unit on each side.
  for (const auto& side : armies) EXPECT_NEAR(wins(side, side), 500, 50) << side.size();
}

// A lead of 16000 to 10000 must outweigh both the restraint between kinds and the spread over
// places, whether the stronger side attacks or defends.
TEST(FightRule, LetsAClearlyStrongerSideWinHoweverItIsMadeUp) {
  for (const auto kind : restraintCycle) {
    for (const auto other : restraintCycle) {
      for (const auto& [places, otherPlaces] : {std::pair{1, 6}, {6, 1}, {6, 6}}) {
        SCOPED_TRACE(testing::Message() << kind << other << places << otherPlaces);
        const Army strong = army(kind, 16000, places), weak = army(other, 10000, otherPlaces);
        EXPECT_GE(wins(strong, weak), 950);
        EXPECT_LE(wins(weak, strong), 50);
      }
    }
  }
}

// The four pairs form a ring in which each kind restrains the next. Power is equal, so the lead
// over 500 victories comes from the restraint.
TEST(FightRule, FavoursTheKindThatRestrainsTheOther) {
  const std::pair<TroopKind, TroopKind> pairs[] = {{TankKind, InfantryKind},
                                                   {InfantryKind, MissileKind},
                                                   {MissileKind, AircraftKind},
                                                   {AircraftKind, TankKind}};
  for (const auto& [kind, other] : pairs)
    EXPECT_GT(wins(army(kind, 10000, 6), army(other, 10000, 6)), 650) << kind;
}

TEST(FightRule, LetsTheSideWithMoreInitiativeFireFirst) {
  const Army slow = armyOf(mixedTroop(100));
  Army quick = slow;
  for (auto& squad : quick) squad.initiative = 100;
  EXPECT_GT(wins(quick, slow), 600);
  EXPECT_LT(wins(slow, quick), 400);
  // The quick army defends here, so side 1 must open the fight although side 0 is the attacker.
  for (std::uint32_t seed = 0; seed < 20; ++seed)
    EXPECT_EQ(decideFight(slow, quick, seed).salvos.front().side, 1);
}

// Twice the enemy's units nearly always earn three stars, while a lead of a tenth wins with losses
// that are too high for them.
TEST(FightRule, GivesThreeStarsOnlyForSmallLosses) {
  const Army enemy = armyOf(mixedTroop(100));
  EXPECT_GT(wins(armyOf(mixedTroop(200)), enemy, 3), 980);
  EXPECT_LT(wins(armyOf(mixedTroop(110)), enemy, 3), 50);
}

TEST(FightRule, RecordsEveryLossAndTheSameFightForTheSameSeed) {
  const Army own = armyOf(mixedTroop(110)), enemy = armyOf(mixedTroop(100));
  const auto record = [&](std::uint32_t seed) {
    return frame(FightRecord{.salvoList = decideFight(own, enemy, seed).salvos});
  };
  EXPECT_EQ(record(5), record(5));
  EXPECT_NE(record(5), record(6));

  // Replays the record by subtracting each hit from the opposite side, 1 - side. The sums must end
  // at the reported outcome, and a squad without units may not fire. Places count from 1 and
  // squads from 0.
  const auto outcome = decideFight(own, enemy, 5);
  Army sides[] = {own, enemy};
  for (const auto& salvo : outcome.salvos) {
    EXPECT_GT(sides[salvo.side][salvo.location - 1].units.amount, 0);
    for (const auto& hit : salvo.hitList)
      sides[1 - salvo.side][hit.location - 1].units.amount -= hit.lost;
  }
  for (int place = 0; place < troopPlaces; ++place) {
    EXPECT_EQ(sides[0][place].units.amount, outcome.attacker[place].units.amount);
    EXPECT_EQ(sides[1][place].units.amount, outcome.defender[place].units.amount);
  }
}

TEST(FightRule, GivesEachKindItsReach) {
  using Places = std::vector<std::int32_t>;
  const Places all{1, 2, 3, 4, 5, 6};
  // Tanks reach the front row and turn to the back row once the front is empty. Aircraft strike a
  // whole column: from place 6 with place 3 empty they choose 2 and 5, although 6 is held.
  const struct {
    TroopKind kind;
    std::int32_t from;
    Places held, reached;
  } cases[] = {{TankKind, 1, all, {1, 2, 3}},  {TankKind, 1, {4, 6}, {4, 6}},
               {InfantryKind, 4, all, {1}},    {InfantryKind, 1, {3, 4}, {3}},
               {AircraftKind, 1, all, {1, 4}}, {AircraftKind, 6, {1, 2, 5, 6}, {2, 5}},
               {MissileKind, 2, all, all}};
  for (const auto& [kind, from, held, reached] : cases)
    EXPECT_EQ(reachOf(kind, from, held), reached) << kind << " from " << from;
}

}  // namespace
}  // namespace kite
