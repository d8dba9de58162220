/*
 * Checks in what order, and to whom, EventManager delivers an event. The fixture gives ten
 * disposable objects a digit apiece; a listener appends its digit to the Rang being dispatched, so
 * the string that ring() returns is the order of the calls. The optional callback runs after the
 * digit is written, while the dispatch is still under way, which lets a test add, remove or
 * destroy listeners at that moment.
 */
#include <gtest/gtest.h>

#include "kite/core/disposable.h"
#include "kite/event/event_level.h"
#include "kite/event/event_manager.h"

namespace kite {
namespace {

struct Rang {
  std::string heard;
};

// Ten objects that can listen, each writing its digit into the event.
struct EventTest : testing::Test {
  EventManager events;
  std::array<std::unique_ptr<Disposable>, 10> objects;

  EventTest() {
    for (auto& object : objects) object = std::make_unique<Disposable>();
  }
  void listen(int who, int priority = NORMAL_LEVEL, std::function<void()> also = {}) {
    events.addEventListener<Rang>(
        *objects[who],
        [=](Rang& rang) {
          rang.heard += char('0' + who);
          if (also) also();
        },
        priority);
  }
  std::string ring(EventManager::Channel channel = 0) {
    Rang rang;
    events.dispatchEvent(rang, channel);
    return rang.heard;
  }
};

TEST_F(EventTest, HighestPriorityHearsFirstAndEqualOnesInOrder) {
  const int priorities[] = {5, 7, 5, BOOKKEEPING_LEVEL, MAX_LEVEL, LOW_LEVEL};
  for (int i = 0; i < 6; ++i) listen(i, priorities[i]);
  // BOOKKEEPING_LEVEL outranks even MAX_LEVEL, so 3 precedes 4. Objects 0 and 2 share priority 5
  // and keep the order in which they were added.
  EXPECT_EQ(ring(), "341025");
}

TEST_F(EventTest, ADispatchCallsWhoListenedWhenItBegan) {
  // 0 ends 1, adds 2 in front of everybody, and adds itself anew.
  listen(0, HIGH_LEVEL, [this] {
    events.removeEventListener<Rang>(*objects[1]);
    // Has to precede listen(0), because an object that still has a listener for this event keeps
    // the old one.
    events.removeEventListener<Rang>(*objects[0]);
    listen(2, MAX_LEVEL);
    listen(0);
  });
  listen(1);
  EXPECT_EQ(ring(), "0");
  EXPECT_EQ(ring(), "20");
}

TEST_F(EventTest, AnInnerDispatchFinishesFirst) {
  std::string inner;
  listen(0, HIGH_LEVEL, [&] {
    if (!inner.empty()) return;
    // Marks the callback as entered; without it the inner ring() would call it again without end.
    inner = ".";
    inner = ring();
  });
  listen(1);
  EXPECT_EQ(ring(), "01");
  EXPECT_EQ(inner, "01");
}

TEST_F(EventTest, AnObjectKeepsItsFirstListenerForEachEventAndChannel) {
  listen(0, NORMAL_LEVEL);
  listen(0, HIGH_LEVEL, [] { FAIL(); });
  events.addEventListener<Rang>(*objects[0], [](Rang& rang) { rang.heard = "seven"; }, 1, 7);
  EXPECT_EQ(ring(), "0");
  EXPECT_EQ(ring(7), "seven");
  EXPECT_EQ(ring(8), "");
  events.removeEventListener<Rang>(*objects[0]);
  EXPECT_FALSE(events.hasEventListener<Rang>(*objects[0]));
  listen(0, HIGH_LEVEL);
  EXPECT_EQ(ring(), "0");
}

TEST_F(EventTest, WhoeverEndsFallsSilentEvenWhileItIsCalled) {
  listen(0, NORMAL_LEVEL, [this] {
    // Destroys the object whose listener is running. Its digit is already written, so the result
    // still begins with 0.
    objects[0] = nullptr;
    objects[1]->dispose();
  });
  listen(1);
  listen(2);
  EXPECT_EQ(ring(), "02");
  EXPECT_EQ(ring(), "2");
}

TEST(Guid, CountsThroughTheLowerNumberFirst) {
  EXPECT_EQ(guidText(0), "1_1");
  EXPECT_EQ(guidText(4294967294), "1_4294967295");
  // The second number runs from 1 to 4294967295 and skips 0, so the first goes up after 4294967295
  // values, not after 4294967296.
  EXPECT_EQ(guidText(4294967295), "2_1");
}

}  // namespace
}  // namespace kite
