/*
 * Checks two prosperity rules as plain functions, without client or server. One prices the
 * restoring of lost points, the other decides whether a level may be activated.
 */
#include "kite/rule/commander/prosperity.h"

#include <gtest/gtest.h>

namespace kite {
namespace {

// A point costs 10 gems or 0.05 gold, and 15 gems or 0.07 gold once more than 2000 were repaired.
// Gold is rounded up: the single point of the ruin, from 499 to 500, costs 1.
TEST(Prosperity, CostsWholeAmountsToRestore) {
  const struct {
    std::int64_t value, repaired, points, gems, gold;
    bool isRuin;
  } cases[] = {{1000, 0, 0, 0, 0, false},
               {900, 0, 100, 1000, 5, false},
               {500, 0, 500, 5000, 25, false},
               {499, 0, 1, 20, 1, true},  // a ruin is only lifted to the line
               {900, 2000, 100, 1000, 5, false},
               {900, 2001, 100, 1500, 7, false}};  // 100 at 0.07 are 7
  // The highest value is 1000 in each row, so a value of 900 means 100 lost points.
  for (const auto& [value, repaired, points, gems, gold, isRuin] : cases) {
    const auto lost = recovery(value, 1000, repaired);
    EXPECT_EQ(std::tuple(lost.points, lost.gems, lost.gold, lost.isRuin),
              std::tuple(points, gems, gold, isRuin))
        << value << " after repairs of " << repaired;
  }
}

TEST(Prosperity, IsActivatedByItsHighestValueAndBuildings) {
  // The current value is 0 on purpose, as only the highest one counts. The control centre must
  // reach level 7 for level 3.
  const Role role{.fanRong = 0, .fanRongMax = 2250, .fanRongLv = 2};
  const auto centre = [](std::int64_t level) { return [=](std::int32_t) { return level; }; };
  EXPECT_TRUE(canActivateProsperity(3, role, centre(7)));
  EXPECT_FALSE(canActivateProsperity(3, role, centre(6)));
  EXPECT_FALSE(canActivateProsperity(2, role, centre(80))) << "it is active";
  EXPECT_FALSE(canActivateProsperity(4, role, centre(80))) << "its threshold is higher";
  EXPECT_FALSE(canActivateProsperity(99, role, centre(80)));
}

}  // namespace
}  // namespace kite
