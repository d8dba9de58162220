/*
 * Plays fingers on a small stage and checks which nodes hear a touch, when they are told that it
 * is cancelled, and what counts as a tap. The touch tests use Heard, whose nodes write to one
 * shared log, so the order of the letters is the order of the calls. The tap tests record what
 * onTap reports after a press, a move and a release. Where a test drives the stage by hand, it
 * lets a pass follow before it reads the result.
 */
#include "engine/touch.h"

#include <gtest/gtest.h>

#include "engine/thumb.h"
#include "screen.h"

using namespace engine;

namespace {

// Nodes that write down what they hear.
struct Heard : Screen {
  std::string log;
  NodeRef node(const char* name, bool takes, bool swallows, int order = 0) {
    auto made = add({0, 0, 100, 100}, order);
    made->setName(name);
    // A press logs the bare name, even when the node declines it, because the comma logs first and
    // then returns takes. Later calls add a letter and a space: "ba" and then "be ae " means that
    // b heard both the press and the release before a.
    made->listen({.began = [=, this](const Touch&) { return log += name, takes; },
                  .moved = [=, this](const Touch&) { log += name + std::string("m "); },
                  .ended = [=, this](const Touch&) { log += name + std::string("e "); },
                  .cancelled = [=, this](const Touch&) { log += name + std::string("c "); },
                  .swallow = swallows});
    return made;
  }
  // Empties the log as it returns it, so that release() reports only what came after the press.
  std::string press() {
    stage.press(0, {50, 50});
    pass();
    return std::exchange(log, "");
  }
  std::string release() {
    stage.release(0, {50, 50});
    pass();
    return std::exchange(log, "");
  }
};

}  // namespace

TEST(Touch, GoesFromTheTopDownUntilSomebodySwallowsIt) {
  struct Case {
    const char* what;
    std::function<void(Heard&)> build;
    const char *pressed, *released;
  };
  const Case cases[] = {
      {"the top one swallows", [](Heard& s) { s.node("a", true, true), s.node("b", true, true); },
       "b", "be "},
      {"order beats adding", [](Heard& s) { s.node("a", true, true, 1), s.node("b", true, true); },
       "a", "ae "},
      {"taken but not swallowed",
       [](Heard& s) { s.node("a", true, true), s.node("b", true, false); }, "ba", "be ae "},
      {"not taken, so not swallowed",
       [](Heard& s) { s.node("a", true, true), s.node("b", false, true); }, "ba", "ae "},
      {"a child lies above its parent",
       [](Heard& s) {
         // b is made first and would lie below a; as a child of a it is heard before it.
         auto child = s.node("b", true, true);
         s.node("a", true, true)->add(child);
       },
       "b", "be "},
      {"hidden",
       [](Heard& s) { s.node("a", true, true), s.node("b", true, true)->setVisible(false); }, "a",
       "ae "},
      {"transparent", [](Heard& s) { s.node("a", true, true)->setOpacity(0); }, "a", "ae "},
      {"scaled to nothing", [](Heard& s) { s.node("a", true, true)->setScale(0, 1); }, "", ""},
      {"clipped away",
       [](Heard& s) {
         // The press at x = 50 is inside a, which is 100 wide, but outside the view, which ends at
         // 40.
         auto view = s.add({0, 0, 40, 100});
         view->setClipped(true);
         view->add(s.node("a", true, true));
       },
       "", ""},
      {"capture comes first and keeps it from nobody",
       [](Heard& s) {
         // A single point far from the press, and with the lowest order: only capture lets it hear
         // a press at {50, 50}, and before a does.
         auto ring = s.add({500, 500, 1, 1}, -1);
         ring->listen({.began = [&s](const Touch&) { return s.log += "r", true; },
                       .ended = [&s](const Touch&) { s.log += "re "; },
                       .capture = true});
         s.node("a", true, true);
       },
       "ra", "re ae "},
  };
  for (auto& each : cases) {
    SCOPED_TRACE(each.what);
    Heard screen;
    each.build(screen);
    EXPECT_EQ(screen.press(), each.pressed);
    EXPECT_EQ(screen.release(), each.released);
  }
}

// Each way must lead to exactly one cancel, and the release that comes later must find nobody. The
// first four must have cancelled by the time they return, since no pass follows before the log is
// read; the last two run one themselves.
TEST(Touch, IsCancelledOnceWhenItsNodeGoesOrListensAnew) {
  const std::function<void(Heard&, Node&)> ways[] = {
      [](Heard&, Node& n) { n.detach(); },
      [](Heard&, Node& n) { n.remove(); },
      [](Heard&, Node& n) { n.parent()->setVisible(false); },
      [](Heard&, Node& n) { n.ignoreTouches(); },
      [](Heard& s, Node&) { s.stage.cancelTouches(), s.pass(); },
      [](Heard& s, Node&) { s.stage.press(0, {600, 600}), s.pass(); },  // a lost release
  };
  for (auto& way : ways) {
    Heard screen;
    auto top = screen.add({0, 0, 100, 100});
    auto node = screen.node("a", true, true);
    top->add(node);
    screen.press();
    way(screen, *node);
    EXPECT_EQ(std::exchange(screen.log, ""), "ac ");
    EXPECT_EQ(screen.release(), "");
  }
}

// b hears the release first and empties the stage, itself included, while its own handler is still
// running. a then gets a cancel in place of the end, hence "ac " and not "ae ". The new listener
// of b has no began handler and takes the touch all the same.
TEST(Touch, TheFirstToHearTheEndMayRemoveAllOthers) {
  Heard screen;
  screen.node("a", true, true);
  screen.node("b", true, false)
      ->listen(
          {.ended = [&](const Touch&) { screen.stage.root().removeChildren(); }, .swallow = false});
  screen.press();
  EXPECT_EQ(screen.release(), "ac ");
}

// The limit holds for each axis by itself: 20 right and 20 down is about 28 points away, yet
// passes a limit of 20, while 20.5 along one axis does not. Leaving the limit once spoils the tap
// for good. Leaving the node does not: 58 points up ends at y = 108, above a node 100 high, and
// still taps with a limit of 60.
TEST(Tap, NeedsAFingerThatNeverStraysBeyondTheLimit) {
  struct Case {
    float limit;
    std::initializer_list<Point> way;
    int taps;
  };
  const Case cases[] = {
      {10, {{50, 50}}, 1},
      {10, {{50, 50}, {64, 36}}, 1},  // nothing follows the finger yet
      {10, {{50, 50}, {64.5f, 50}}, 0},
      {20, {{50, 50}, {70, 30}}, 1},  // exactly the limit on both axes
      {20, {{50, 50}, {70.5f, 50}}, 0},
      {20, {{50, 50}, {50, 29}, {50, 50}}, 0},  // came back
      {60, {{50, 50}, {50, 108}}, 1},           // ends outside
      {10, {{150, 50}, {50, 50}}, 0},           // began outside
  };
  for (auto& each : cases) {
    Screen screen;
    int taps = 0, clicks = 0;
    playClick = [&](int) { ++clicks; };
    auto node = screen.add({0, 0, 100, 100});
    onTap(*node, [&] { ++taps; }, {.limit = each.limit});
    screen.drag(each.way);
    EXPECT_EQ(taps, each.taps) << each.limit << " " << (each.way.end() - 1)->x;
    EXPECT_EQ(clicks, each.taps) << "a tap clicks";
  }
  // The function set in the loop refers to a counter that is gone by now, so it must be replaced
  // before a tap in a later test calls it.
  playClick = [](int) {};
}

// Points count from the lower left corner of the row, where a reaches from 0 to 60 and b from 68
// to 128. Two cases end on b: a roll from 58 to 70 still taps a, while going from 45 to 72 taps
// neither. The row and the picture listen for taps too but do not take this one away from a, nor
// does the building, on which the last case ends.
TEST(Tap, DoesNotCountIfTheFingerSlipsOntoAnotherButton) {
  struct Case {
    const char* what;
    Point from, to;
    const char* taps;
  };
  const Case cases[] = {
      {"a thumb rolls", {58, 30}, {70, 30}, "a"},
      {"it ends between them", {40, 30}, {64, 30}, "a"},
      {"it ends on the other", {45, 30}, {72, 30}, ""},
      {"it ends on the row of both", {30, 50}, {30, 75}, "a"},
      {"it ends on a picture of the button", {5, 30}, {30, 30}, "a"},
      {"it ends on the map below", {30, 10}, {30, -15}, "a"},
  };
  for (const auto& [what, from, to, taps] : cases) {
    Screen screen;
    std::string heard;
    const auto add = [&](Node& parent, Rect area, const char* name) {
      auto node = make<Node>(Size{area.width, area.height});
      node->setAnchor(0, 0)->setPosition(area.x, area.y);
      onTap(*node, [&heard, name] { heard += name; }, {.limit = thumbRoll});
      parent.add(node);
      return node;
    };
    auto map = screen.add({0, 0, 600, 600});
    map->listen({.drags = true});
    add(*map, {100, 0, 200, 95}, "building");
    auto row = add(screen.stage.root(), {100, 100, 200, 100}, "row");
    auto button = add(*row, {0, 0, 60, 60}, "a");
    add(*button, {20, 20, 20, 20}, "picture");
    add(*row, {68, 0, 60, 60}, "b");
    screen.drag({from + Point{100, 100}, to + Point{100, 100}});
    EXPECT_EQ(heard, taps) << what;
  }
}

// The tap lands at x = 108, 8 points to the right of a. A target right under the finger wins, even
// with a lower order. Otherwise the closest one does: b at 112 is 4 away and beats a, b at 120 is
// 12 away and loses.
TEST(Tap, MayMissSomethingSmallUnlessAnotherWantsIt) {
  struct Case {
    const char* what;
    std::function<void(Screen&, const std::function<NodeRef(Rect, char)>&)> build;
    const char* taps;
  };
  const auto nothing = [](auto&, auto&) {};
  const auto window = [](Screen& s, auto&) { s.add({0, 0, 600, 600}, -1)->listen({}); };
  const Case cases[] = {
      {"nothing else there", nothing, "a"},
      {"the ground of a window", window, "a"},
      {"a window above", [](Screen& s, auto&) { s.add({105, 0, 90, 200})->listen({}); }, ""},
      {"a neighbor", [](auto&, auto& target) { target({105, 0, 90, 200}, 'b'); }, "b"},
      {"a neighbor below", [](auto&, auto& target) { target({0, 0, 600, 600}, 'b')->setOrder(-1); },
       "b"},
      {"a closer one", [](auto&, auto& target) { target({112, 100, 40, 40}, 'b'); }, "b"},
      {"a closer one that a list cuts off",
       [](Screen& s, auto& target) {
         // Inside the list b reaches from 65 to 105, only 3 points from the tap. But the list is
         // clipped and starts at 106, so no part of b shows and it must not win.
         auto list = s.add({106, 0, 200, 600});
         list->setClipped(true);
         list->add(target({-41, 100, 40, 40}, 'b'));
       },
       "a"},
      {"one that is less close", [](auto&, auto& target) { target({120, 100, 40, 40}, 'b'); }, "a"},
  };
  for (auto& each : cases) {
    Screen screen;
    std::string taps;
    const auto target = [&](Rect area, char name) {
      auto node = screen.add(area);
      onTap(*node, [&taps, name] { taps += name; });
      return node;
    };
    target({60, 100, 40, 40}, 'a');
    each.build(screen, target);
    screen.tap({108, 120});
    EXPECT_EQ(taps, each.taps) << each.what;
  }
}

TEST(Tap, LooksPressedWhileItCouldStillTap) {
  using Look = TapStyle::Look;
  for (Look look : {Look::Shrink, Look::Bright, Look::None}) {
    Screen screen;
    auto node = screen.add({0, 0, 100, 100});
    node->setScale(-2, 2);
    node->setPosition(100, 0);
    onTap(*node, [] {}, {.look = look});
    // Compares with the node's own mirrored scale, so a look that went back to a plain scale of 1
    // would still count as pressed.
    auto pressed = [&] {
      return node->scale() != Point{-2, 2} || node->filter() != Node::Filter{};
    };
    // Straying comes first and leaves finger 0 down, so the second round also presses a finger
    // whose release was lost.
    for (bool strays : {true, false}) {
      screen.stage.press(0, {50, 50});
      screen.pass();
      EXPECT_EQ(pressed(), look != Look::None);
      if (strays)
        screen.stage.move(0, {80, 50});
      else
        screen.stage.release(0, {50, 50});
      screen.pass();
      EXPECT_FALSE(pressed());
    }
  }
}

// Holding for exactly holdSeconds is enough, and the release after it must not add a tap. A finger
// that has moved 20 points away gets neither.
TEST(Tap, HoldingComesInsteadOfTheTap) {
  struct Case {
    double seconds;
    Point to;
    int taps, holds;
  };
  for (Case each : {Case{1.5, {50, 50}, 1, 0}, Case{2, {50, 50}, 0, 1}, Case{2, {70, 50}, 0, 0}}) {
    Screen screen;
    int taps = 0, holds = 0;
    auto node = screen.add({0, 0, 100, 100});
    onTap(*node, [&] { ++taps; }, {.holdSeconds = 2, .held = [&] { ++holds; }});
    screen.stage.press(0, {50, 50});
    screen.stage.move(0, each.to);
    screen.pass(each.seconds);
    screen.stage.release(0, each.to);
    screen.pass();
    EXPECT_EQ(taps, each.taps);
    EXPECT_EQ(holds, each.holds);
  }
}

// The outer handler replaces itself and then goes on to use what it captured, so it has to outlive
// its replacement. The first tap logs "first ", the second logs "second" and removes the node, and
// the third finds nothing to tap.
TEST(Tap, MayRemoveItsNodeOrListenAnew) {
  Screen screen;
  std::string log;
  auto node = screen.add({0, 0, 100, 100});
  onTap(*node, [&] {
    onTap(*node, [&] {
      node->remove();
      log += "second";
    });
    log += "first ";
  });
  for (int i = 0; i < 3; ++i) screen.tap({50, 50});
  EXPECT_EQ(log, "first second");
}
