/*
 * Feeds keys, text and wheel turns to a stage and runs frames with screen.pass(), then reads from
 * a log or counter what was called. Input only waits until the next pass, so each test sends it
 * first, passes and then compares.
 */
#include "engine/stage.h"

#include <gtest/gtest.h>

#include "screen.h"

using namespace engine;

// The phases are registered in reverse, so the log shows the order of the frame and not that of
// registration.
TEST(Stage, AFrameRunsItsPhasesInOrder) {
  Screen screen;
  Owner owner;
  std::string log;
  // Takes arguments of any kind, so one helper serves phases, actions and keys.
  auto note = [&](const char* what) { return [&log, what](auto&&...) { log += what; }; };
  screen.stage.every(Phase::Layout, owner, note("layout"));
  screen.stage.every(Phase::Actions, owner, note("actions "));
  screen.stage.every(Phase::Timers, owner, note("timers "));
  screen.stage.every(Phase::Network, owner, note("network "));
  screen.stage.every(Phase::Input, owner, note("input "));
  screen.stage.root().run(call(note("action ")));
  screen.stage.onKey(note("key "));
  screen.stage.key(Key::Back);
  EXPECT_EQ(log, "");
  screen.pass();
  EXPECT_EQ(log, "key input network timers action actions layout");
}

TEST(Stage, CallsFallSilentWithTheirOwner) {
  Screen screen;
  int calls = 0;
  auto owner = std::make_unique<Owner>();
  // Whichever call runs first destroys the owner of both. The other must stay silent in the same
  // frame already, so the count is 1 and not 2.
  for (int i = 0; i < 2; ++i)
    screen.stage.every(Phase::Timers, *owner, [&](double) {
      ++calls;
      owner.reset();
    });
  screen.pass(), screen.pass();
  EXPECT_EQ(calls, 1);
}

TEST(Stage, KeysAndTextGoToTheFocusUntilItIsNoLongerShown) {
  Screen screen;
  std::string log;
  auto box = screen.add({0, 0, 100, 100});
  screen.stage.onKey([&](Key) { log += "app "; });
  // Only Erase is claimed by returning true; Back is noted by the box and then goes on to the app.
  screen.stage.focus(box.get(), {.text = [&](std::string_view text) { log += text; },
                                 .key = [&](Key key) { return log += "box ", key == Key::Erase; },
                                 .lost = [&] { log += "lost "; }});
  auto input = [&] {
    screen.stage.type("x ");
    screen.stage.key(Key::Erase);
    screen.stage.key(Key::Back);
    screen.pass();
    return std::exchange(log, "");
  };
  EXPECT_EQ(input(), "x box box app ");
  box->setVisible(false);
  // The loss is told before the input is handed out. The text then reaches nobody, and both keys
  // go to the app.
  EXPECT_EQ(input(), "lost app app ");
}

TEST(Stage, TheWheelTurnsWhatLiesBelowAButtonButNotBelowAMask) {
  struct Wheel : Node {
    using Node::Node;
    // The comma adds the turn first and then returns true, which claims it.
    bool wheel(Point by) override { return turned += by.y, true; }
    float turned = 0;
  };
  Screen screen;
  auto list = make<Wheel>(Size{100, 100});
  list->setAnchor(0, 0);
  screen.stage.root().add(list);
  auto button = screen.add({0, 0, 50, 50});
  onTap(*button, [] {});
  list->add(button);
  screen.stage.wheel({20, 20}, {0, 5});
  screen.pass();
  EXPECT_EQ(list->turned, 5);
  // The mask covers the same point and listens without any handler, so the second turn must not
  // raise 5 to 10.
  screen.add({0, 0, 640, 1136})->listen({});
  screen.stage.wheel({20, 20}, {0, 5});
  screen.pass();
  EXPECT_EQ(list->turned, 5);
}
