/*
 * Checks the arithmetic of a march's time, a troop's load, a rescue's cures and a trade's result
 * through tables of inputs and expected values. The rows don't depend on each other. The load test
 * first replaces a config table and sets the resources anew when it is done.
 */
#include "kite/rule/troop/march.h"

#include <gtest/gtest.h>

#include "kite/config/table.h"
#include "kite/data/resources.h"

namespace kite {
namespace {

// Rows without a target agree with 30 seconds plus a rest that speed divides: 30 + 50 / 2 = 55,
// and with a convoy of 90 seconds 30 + 60 / 2 = 60. A bonus of -10000 leaves a speed factor of
// zero and must still give a finite time.
TEST(March, TakesItsTimeByWhereItGoes) {
  const struct {
    March march;
    double seconds;
  } cases[] = {
      {{.tiles = 10}, 80},
      {{.tiles = 10, .bonus = 5000, .carrierPercent = 50, .garrisonBonus = 5000}, 55},
      {{.tiles = 10, .warlordFactor = 20000}, 55},
      {{.tiles = 10, .warOfficeFactor = 50000}, 10},
      {{.tiles = 10, .convoySeconds = 12}, 12},
      {{.tiles = 10, .warlordFactor = 20000, .convoySeconds = 90}, 60},
      {{.to = MarchTo::Trade, .tiles = 10}, 180},
      {{.to = MarchTo::Trade, .tiles = 20}, 333},
      {{.to = MarchTo::Garrison, .tiles = 10, .garrisonBonus = 5000}, 33.33},
      {{.to = MarchTo::Rescue, .tiles = 10}, 50},
      {{.to = MarchTo::Rescue, .tiles = 10, .warlordFactor = 30000}, 16},
      {{.to = MarchTo::Drill, .tiles = 2}, 40},
      {{.to = MarchTo::Drill, .tiles = 100}, 45},
      {{.tiles = 10, .bonus = -10000}, 30},
  };
  for (const auto& [march, seconds] : cases) EXPECT_NEAR(marchTime(march), seconds, 0.01);
}

TEST(Load, IsCutByTheProsperityRowThatHoldsFromItsKeyOn) {
  replaceConfig("FanRongDuBuffCfg",
                "{[0] = {zaizhongjiangdi = 5000}, [5000] = {zaizhongjiangdi = 10000}}");
  // Prosperity counts as a share of its maximum: 4999 of 10000 stays in row 0 and halves the load.
  // (1000 * 1.1 + 51) / 2 = 575.5 is rounded down, yet 100 * 1.15 must not slip to 114 in floating
  // point. A maximum of zero cuts nothing.
  const struct {
    Cargo cargo;
    std::int64_t load;
    bool isCut;
  } cases[] = {
      {{1000, 0, 0, 4999, 10000}, 500, true}, {{1000, 0, 0, 5000, 10000}, 1000, false},
      {{100, 0.15, 0, 1, 1}, 115, false},     {{1000, 0.1, 51, 0, 10}, 575, true},
      {{1000, 0, 0, 0, 0}, 1000, false},
  };
  for (const auto& [cargo, load, isCut] : cases) {
    EXPECT_EQ(troopLoad(cargo).load, load);
    EXPECT_EQ(troopLoad(cargo).isCut, isCut) << load;
  }
  // The cases use EXPECT, so a failed one still gets here; an ASSERT would return early and skip
  // this call.
  useResources("res");
}

TEST(Load, CuresAndTradesUpToALimit) {
  EXPECT_EQ(rescueCure(1, 3000, 500), 1);
  EXPECT_EQ(rescueCure(6000, 3000, 500), 500);
  EXPECT_EQ(rescueCure(6000, 0, 500), 0);
  // The smallest of the three amounts is loaded. The time is rounded up: 300 / 7 * 60 = 2571.4
  // gives 2572. A rate of zero gives 0 instead of a division by zero.
  const struct {
    TradeOffer offer;
    std::int64_t loaded, seconds;
  } cases[] = {
      {{5000, 5000, 1000, 120}, 1000, 450},
      {{300, 5000, 0, 7}, 300, 2572},
      {{5000, 200, 10000, 60}, 200, 0},
      {{5000, 5000, 0, 0}, 1000, 0},
  };
  for (const auto& [offer, loaded, seconds] : cases) {
    EXPECT_EQ(tradeForecast(1000, offer).loaded, loaded);
    EXPECT_EQ(tradeForecast(1000, offer).seconds, seconds);
  }
}

}  // namespace
}  // namespace kite
