/*
 * Drives look's widgets by simulated touches and checks what their callbacks and getters report.
 * Shown puts a node on the stage of a test screen, usually at its middle, and the tests then tap
 * or drag at stage coordinates and compare the counters or logs that the callbacks filled. The
 * button and slider tables build a new screen for each row, while the dialog table keeps one
 * screen and clears its log. The click sound goes through a global hook, so a test that replaces
 * it has to put a harmless one back.
 */
#include <gtest/gtest.h>

#include "engine/screen.h"
#include "look/widgets/bar.h"
#include "look/widgets/button.h"
#include "look/widgets/slider.h"
#include "look/widgets/tabs.h"
#include "look/widgets/window.h"

using namespace look;

namespace {

struct Shown : Screen {
  template <class T>
  engine::Ref<T> show(engine::Ref<T> node, Point centre = {320, 500}) {
    node->setPosition(centre);
    stage.root().add(node);
    // One pass after adding, so that callers get back a node that the screen has already
    // processed.
    pass();
    return node;
  }
};

}  // namespace

TEST(Button, AnswersAPressUnlessItIsRefused) {
  struct Case {
    const char* what;
    std::function<void(Button&)> prepare;
    bool answers;
  };
  const Case cases[] = {
      {"as made", [](Button&) {}, true},
      {"grey", [](Button& b) { b.setGray(true); }, false},
      {"grey and back", [](Button& b) { b.setGray(true), b.setGray(false); }, true},
      {"only painted grey", [](Button& b) { b.setGrayLook(true); }, true},
      {"grey, then only painted so", [](Button& b) { b.setGray(true), b.setGrayLook(true); }, true},
      {"disabled", [](Button& b) { b.setEnabled(false); }, false},
      {"disabled, grey and back",
       [](Button& b) { b.setEnabled(false), b.setGray(true), b.setGray(false); }, false},
  };
  for (const Case& each : cases) {
    Shown screen;
    int presses = 0, sounds = 0;
    engine::playClick = [&](int) { ++sounds; };
    auto made = screen.show(button("USE", [&] { ++presses; }));
    each.prepare(*made);
    screen.tap({320, 500});
    // The flag converts to 0 or 1, so a tap that pressed twice would fail here as well.
    EXPECT_EQ(presses, each.answers) << each.what;
    EXPECT_EQ(sounds, each.answers) << each.what;
  }
  // The hook outlives the loop, but its lambda refers to the loop's own counter, so it must go
  // before another test presses a button.
  engine::playClick = [](int) {};
}

TEST(Button, GuardCountsFromTheLastAcceptedPress) {
  Shown screen;
  int presses = 0;
  auto made = screen.show(button("SEND", [&] { ++presses; }));
  made->guard(0.5);
  std::vector<int> heard;
  // Pauses before each tap, which put the taps at 0, 0.3, 0.49, 0.51, 1.0 and 1.6 seconds. The tap
  // at 0.51 is accepted although one was refused just before it, so refused taps don't prolong the
  // guard. The one at 1.0 comes 0.49 after that and is refused.
  for (double after : {0.0, 0.3, 0.19, 0.02, 0.49, 0.6}) {
    screen.pass(after);
    screen.tap({320, 500});
    heard.push_back(presses);
  }
  EXPECT_EQ(heard, (std::vector{1, 1, 1, 2, 2, 3}));
}

TEST(Button, MayGoAwayOrChangeWithinItsOwnPress) {
  Shown screen;
  std::string log;
  engine::Ref<Button> made;
  made = screen.show(button("GO", [&] {
    log += "a";
    // Replaces the callback that is running right now. The first tap logs "a", the second runs the
    // new callback and removes the button, and the third finds nothing to press.
    made->onPress([&] { log += "b", made->remove(); });
  }));
  for (int i = 0; i < 3; ++i) screen.tap({320, 500});
  EXPECT_EQ(log, "ab");
}

TEST(Tabs, SelectingCallsBackAtOnceAndTheLastSelectionStays) {
  Shown screen;
  std::vector<int> called;
  Tabs* group = nullptr;
  auto made = screen.show(tabs({"One", "Two", "Locked"},
                               [&](int index) {
                                 called.push_back(index);
                                 if (index == 3) group->setSelectedIndex(1);  // refused
                               },
                               {.width = 600}));
  group = made.get();
  EXPECT_EQ(made->getSelectedIndex(), 0);
  // Indices count from 1. Selecting 2 twice calls back twice, 3 calls back and is changed to 1
  // from within its own callback, and 0 and 4 are out of range and change nothing.
  for (int index : {2, 2, 3, 0, 4}) made->setSelectedIndex(index);
  EXPECT_EQ(called, (std::vector{2, 2, 3, 1}));
  EXPECT_EQ(made->getSelectedIndex(), 1);

  // The middle of three equal tabs is the second. This is the fifth call, and deselectAll below
  // adds none.
  screen.tap({320, 500});
  EXPECT_EQ(called.back(), 2);
  made->deselectAll();
  EXPECT_EQ(made->getSelectedIndex(), 0);
  EXPECT_EQ(called.size(), 5u);
  EXPECT_FALSE(made->getButtonAtIndex(0));
  EXPECT_FALSE(made->getButtonAtIndex(4));
}

TEST(Slider, KeepsWholeValuesInsideAnyRange) {
  struct Case {
    int low, high, set, expected;
  };
  for (Case each : {Case{1, 100, 60, 60}, Case{1, 100, 0, 1}, Case{1, 100, 101, 100},
                    Case{1, 1, 5, 1}, Case{0, 0, 1, 0}, Case{1, 0, 0, 0}}) {
    Shown screen;
    std::vector<int> told;
    auto made = slider(each.low, each.high, [&](int value) { told.push_back(value); });
    made->setSize({400, 44});
    screen.show(made);
    made->setValue(each.set);
    made->setValue(each.set);
    screen.pass();
    EXPECT_EQ(made->value(), each.expected) << each.low << " to " << each.high;
    // Setting the same value again is reported again, and the callback gets the value after
    // clamping: 101 in 1 to 100 is told as 100.
    EXPECT_EQ(told, (std::vector{each.expected, each.expected}));
    screen.drag({{320, 500}, {900, 500}});
    EXPECT_EQ(made->value(), each.high);
    screen.tap({140, 500});  // one less
    // From 100 this gives 99. For the reversed range 1 to 0 it gives max(0, -1) = 0, so the value
    // stays at the lower of the two ends.
    EXPECT_EQ(made->value(), std::max(std::min(each.low, each.high), each.high - 1));
  }
}

TEST(Bar, CountsNothingAsEmptyAndTooMuchAsFull) {
  struct Case {
    double value, total, expected;
  };
  // A total of zero reads as empty instead of being divided by, for 3 of 0 as for 0 of 0.
  for (Case each : {Case{1, 4, 0.25}, Case{5, 4, 1}, Case{-1, 4, 0}, Case{3, 0, 0}, Case{0, 0, 0}})
    EXPECT_EQ(bar({.width = 100}, each.value, each.total)->progress(), each.expected);
}

TEST(Dialog, KeepsEveryTouchFromTheScreenBelow) {
  Shown screen;
  std::string log;
  auto below = screen.add({0, 0, 640, 1136});
  onTap(*below, [&] { log += "below "; });
  auto content = engine::make<engine::Node>(Size{300, 200});
  auto window = screen.show(
      dimmed(dialog({.title = "T", .width = 400, .closed = [&] { log += "x "; }}, content),
             [&] { log += "outside "; }));
  struct Case {
    Point at;
    const char* heard;
  };
  // The height follows from the content, so the upper edge is worked out from the measured size,
  // with y growing upwards. The last tap lies 32 in from the right edge at 520 and 29 below the
  // top.
  float top = 500 + window->size().height / 2;
  for (Case each : {Case{{320, 480}, ""}, Case{{5, 5}, "outside "}, Case{{635, 1130}, "outside "},
                    Case{{320 + 200 - 32, top - 29}, "x "}}) {
    log.clear();
    screen.tap(each.at);
    EXPECT_EQ(log, each.heard) << each.at.x << ", " << each.at.y;
  }
}
