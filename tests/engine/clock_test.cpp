/*
 * Replaces clock_gettime for the whole test program, so that a test can shift the real-time clock
 * by dateMovedBy while other clocks pass through unchanged. A running engine::Clock must ignore
 * the shift; one made after it starts from the new date.
 */
#include "engine/clock.h"

#include <gtest/gtest.h>
#include <sys/syscall.h>
#include <unistd.h>

#include <ctime>

namespace {
std::time_t dateMovedBy = 0;
}

// The device's own, whose date its owner may set at any time.
extern "C" int clock_gettime(clockid_t clock, timespec* now) noexcept {
  // Asks the kernel directly, as a call to clock_gettime would end up in this function again.
  const auto result = syscall(SYS_clock_gettime, clock, now);
  if (clock == CLOCK_REALTIME) now->tv_sec += dateMovedBy;
  return int(result);
}

TEST(Clock, StandsStillInManualModeUntilItIsMoved) {
  engine::Clock clock(engine::Clock::Mode::Manual, 1000);
  EXPECT_EQ(clock.seconds(), 1000);
  clock.advance(0.5);
  EXPECT_EQ(clock.milliseconds(), 1000500);
}

TEST(Clock, DoesNotJumpWhenTheDateIsSet) {
  const engine::Clock clock;
  const double before = clock.seconds();
  for (std::time_t day : {-86400, 86400}) {
    dateMovedBy = day;
    EXPECT_NEAR(clock.seconds(), before, 60);
    EXPECT_NEAR(engine::Clock().seconds(), before + double(day), 60)
        << "a later run knows the date";
  }
  dateMovedBy = 0;
}
