#include "engine/clock.h"

#include <gtest/gtest.h>

TEST(Clock, StandsStillInManualModeUntilItIsMoved) {
  engine::Clock clock(engine::Clock::Mode::Manual, 1000);
  EXPECT_EQ(clock.seconds(), 1000);
  clock.advance(0.5);
  EXPECT_EQ(clock.milliseconds(), 1000500);
}
