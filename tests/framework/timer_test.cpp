/*
 * Drives a SchedulerCaller by hand with chosen frame lengths, so timers can be checked without a
 * real clock. A test adds named callers, passes frame lengths to frames(), and compares the digit
 * string it returns with the pattern of calls it expects. The callers share the fixture's counter,
 * which frames() sets back before each tick. The later tests cover handlers that change timers
 * while they run, names that belong to an owner, and the event for a run of slow frames.
 */
#include <gtest/gtest.h>

#include "kite/core/disposable.h"
#include "kite/event/event_name.h"
#include "kite/event/scheduler_caller.h"

namespace kite {
namespace {

struct TimerTest : testing::Test {
  EventManager events;
  // Built from events, so it has to be declared after it.
  SchedulerCaller timers{events};

  int calls = 0;
  std::function<void()> counted = [this] { ++calls; };

  // The calls that each frame brings, one digit a frame.
  std::string frames(std::initializer_list<double> lengths) {
    std::string told;
    for (const double dt : lengths) {
      calls = 0;
      timers.tick(dt);
      // One character a frame holds only up to nine calls; a tenth would give ':'.
      told += char('0' + calls);
    }
    return told;
  }
};

TEST_F(TimerTest, CallsFollowIntervalDelayAndCount) {
  struct Case {
    const char* what;
    int count;
    double interval;
    std::optional<double> delay;
    std::initializer_list<double> lengths;
    // With interval 1, lengths 2, 0.1, 1, 0.1 give "1010": the first call drops the extra second.
    // Lengths 1, 2, 0.1, 0.1 give "1110": the second call keeps its extra second, so 0.1 more is
    // enough for a third. Ten tenths add up to slightly less than 1 in doubles, so the last row
    // fails if the sum is compared without tolerance.
    const char* calls;
  } cases[] = {
      {"after one interval, then no more", 1, 3, {}, {1, 1, 1, 3}, "0010"},
      {"delay first, then every interval", 0, 1, 0.5, {0.25, 0.25, 0.5, 0.5, 1}, "01011"},
      {"one call a frame, behind or not", 0, 0.1, {}, {0.5, 0.5, 0.5}, "111"},
      {"the first delay carries nothing on", 0, 1, {}, {2, 0.1, 1, 0.1}, "1010"},
      {"a later long frame does", 0, 1, {}, {1, 2, 0.1, 0.1}, "1110"},
      {"interval 0 calls every frame", 3, 0, 1.0, {0.5, 0.5, 0.1, 0.1, 0.1}, "01110"},
      {"tenths add up to a second",
       0,
       1,
       {},
       {.1, .1, .1, .1, .1, .1, .1, .1, .1, .1},
       "0000000001"},
  };
  for (const auto& row : cases) {
    timers.addCaller("timer", counted, row.count, row.interval, row.delay);
    EXPECT_EQ(frames(row.lengths), row.calls) << row.what;
    // Rows with count 0 have no last call. Left running, such a timer would keep the name, and the
    // next row's terms would be ignored.
    timers.removeCaller("timer");
  }
}

TEST_F(TimerTest, DelayZeroCallsAtOnce) {
  std::vector<int> counts;
  const auto note = [&](double dt, int count) {
    counts.push_back(count);
    // The note is stored before this check, so size 1 means the first call, made inside addCaller
    // with no time passed.
    EXPECT_EQ(dt, counts.size() == 1 ? 0 : 1);
  };
  timers.addCaller("running", note, 0, 1, 0);
  EXPECT_EQ(counts, std::vector{1});
  frames({1, 1});
  EXPECT_EQ(counts, (std::vector{1, 2, 3}));
  // The immediate call uses up the only one, so the name is free again when addCaller returns.
  timers.addCaller("once", counted, 1, 1, 0);
  EXPECT_FALSE(timers.hasCaller("once"));
}

TEST_F(TimerTest, HandlersMayEndAndStartTimers) {
  // The last call finds its own name free.
  timers.addCaller(
      "again",
      [this] {
        EXPECT_FALSE(timers.hasCaller("again"));
        timers.addCaller("again", counted, 1, 1);
      },
      1, 1);
  // An earlier one renews a later one, which is updated under its new terms in the same frame.
  timers.addCaller(
      "renews",
      [this] {
        timers.removeCaller("later");
        timers.addCaller("later", counted, 1, 0.5);
      },
      1, 1);
  timers.addCaller("later", [] { FAIL(); }, 1, 1);
  // Frame 1 counts the renewed "later", whose 0.5 is already over. Frame 2 counts the new "again",
  // which was not updated in the frame that added it. Both had a count of 1, so frame 3 is silent.
  EXPECT_EQ(frames({1, 1, 1}), "110");

  // Returning true ends a timer despite count 0. As frames() clears the counter, a timer still
  // running would make this "11".
  timers.addCaller("until true", [this] { return ++calls == 1; }, 0, 1);
  EXPECT_EQ(frames({1, 1}), "10");
}

// The same name can run once for each owner and once without one. Destroying an owner ends its
// timers, and so does dispose() on one that lives on.
TEST_F(TimerTest, NamesBelongToTheirOwnersAndEndWithThem) {
  auto one = std::make_unique<Disposable>(), other = std::make_unique<Disposable>();
  timers.addCaller(*one, "refresh", counted, 0, 1);
  timers.addCaller(*other, "refresh", counted, 0, 1);
  timers.addCaller("refresh", counted, 0, 1);
  timers.addCaller("refresh", [] { FAIL(); }, 0, 0.1);  // that name runs already
  EXPECT_EQ(frames({1}), "3");
  one = nullptr;
  EXPECT_EQ(frames({1}), "2");
  other->dispose();
  EXPECT_EQ(frames({1}), "1");
}

TEST_F(TimerTest, SixtyOneSlowFramesInARowAreTold) {
  Disposable listener;
  events.addEventListener<EventName::LOW_FPS>(listener, counted);
  const auto slow = [this](int count) {
    calls = 0;
    for (int i = 0; i < count; ++i) timers.tick(0.1);
    return calls;
  };
  EXPECT_EQ(slow(60), 0);
  // One quicker frame breaks the row, so the next 60 slow ones start from zero and stay untold.
  timers.tick(0.05);
  EXPECT_EQ(slow(60), 0);
  EXPECT_EQ(slow(1), 1);
  // The count also starts again after the event, so 61 more frames tell once.
  EXPECT_EQ(slow(61), 1);
}

}  // namespace
}  // namespace kite
