/*
 * Pins seedOf to the last six digits read backwards: 1734700120 gives 021007, thus 21007.
 */
#include <gtest/gtest.h>

#include "kite/core/random.h"

TEST(Random, TheSeedIsTheTimeBackwards) {
  EXPECT_EQ(kite::seedOf(1734712345), 543217u);
  EXPECT_EQ(kite::seedOf(1734700120), 21007u);
  EXPECT_EQ(kite::seedOf(1700000000), 0u);
}
