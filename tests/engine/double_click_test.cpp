/*
 * Plays two clicks in a row on a stage with a stepped clock and counts the taps that get through.
 * The first tap runs a callback that swaps or covers the row, and the second click then counts or
 * not by what it meets, how long it waited and how far it moved. The other test holds a finger
 * down while the network and timer phases want to replace the row.
 */
#include <gtest/gtest.h>

#include "engine/text.h"
#include "screen.h"

using namespace engine;

namespace {

// A row and its button. The first click on it changes what lies under the pointer.
struct Clicker : Screen {
  int taps = 0;
  // Must be set before the first click, since calling an empty std::function throws.
  std::function<void(Clicker&)> afterFirst;
  NodeRef row = addRow("item3", "Use");

  NodeRef addRow(std::string name, std::string action) {
    auto made = add({0, 0, 200, 100});
    made->setName(std::move(name));
    auto button = make<Node>(Size{200, 100});
    button->setAnchor(0, 0)->add(make<Label>(std::move(action)));
    const auto tapped = [this] {
      // Runs for the first tap alone, so a second tap that counts leaves the scene as it is.
      if (++taps == 1) afterFirst(*this);
    };
    onTap(*button, tapped, {.limit = 30});
    made->add(button);
    return made;
  }
  void click(Point at, float roll = 0) {
    stage.press(0, at);
    stage.release(0, at + Point{roll, 0});
    pass();
  }
};

TEST(DoubleClick, TheSecondClickCountsOnlyOnWhatTheFirstOneMet) {
  const auto replace = [](const char* name, const char* action) {
    // Captures by value, because the returned callback outlives this call and its parameters.
    return [=](Clicker& screen) {
      screen.row->remove();
      screen.addRow(name, action);
    };
  };
  const auto cover = [](Clicker& screen) { screen.addRow("item3", "Use"); };
  struct Case {
    const char* name;
    std::function<void(Clicker&)> afterFirst;
    double pause;
    float away;
    bool counts;
    float roll = 0;  // of the thumb during the first click
  };
  // The cases with a cover enclose the limits: 0.35 s and 5 units away is still refused, while
  // 0.45 s on the same spot or 40 units away after 0.1 s counts.
  const Case cases[] = {
      {"the same button", [](Clicker&) {}, 0.1, 0, true},
      {"the same row, made anew", replace("item3", "Use"), 0.1, 0, true},
      {"the next row", replace("item4", "Use"), 0.1, 0, false},
      {"a row without a name of its own", replace("row", "Use"), 0.1, 0, false},
      {"another task for the button", replace("item3", "Buy"), 0.1, 0, false},
      {"a window on top that looks the same", cover, 0.35, 5, false},
      {"a window on top, after a thumb that rolled", cover, 0.1, 0, false, 25},
      {"after time to read", cover, 0.45, 0, true},
      {"after aiming anew", cover, 0.1, 40, true},
  };
  for (const Case& each : cases) {
    Clicker screen;
    screen.afterFirst = each.afterFirst;
    screen.click({50, 50}, each.roll);
    screen.pass(each.pause);
    screen.click({50 + each.away, 50});
    EXPECT_EQ(screen.taps, each.counts ? 2 : 1) << each.name;
  }
}

TEST(DoubleClick, WhatTheNetworkAndTimersBringWaitsForTheFinger) {
  for (const Phase phase : {Phase::Network, Phase::Timers}) {
    Clicker screen;
    screen.afterFirst = [](Clicker&) {};
    Owner owner;
    double passed = 0;
    screen.stage.every(phase, owner, [&](double dt) {
      passed += dt;
      screen.row->remove();
      // Keeps the new row, so that the next call removes that one and not a row already gone.
      screen.row = screen.addRow("item4", "Use");
    });
    screen.stage.press(0, {50, 50});
    screen.play(0.2);
    screen.stage.release(0, {50, 50});
    screen.pass();
    EXPECT_EQ(screen.taps, 1);
    screen.stage.forgetClick();
    screen.stage.press(0, {50, 50});
    screen.play(0.8);
    // The 0.2 s of the first press arrived with its release; the 0.8 s of this one are still held
    // back.
    EXPECT_NEAR(passed, 0.2, 0.01);
    // Brings the press to 1.2 s, which is too long: the row is replaced under the finger and the
    // release taps nothing. The held time arrives too, 0.2 + 1.2 = 1.4.
    screen.play(0.4);
    screen.stage.release(0, {50, 50});
    screen.pass();
    EXPECT_EQ(screen.taps, 1) << "it does not wait for long";
    EXPECT_NEAR(passed, 1.4, 0.01) << "the time it waited for is not lost";
    screen.stage.forgetClick();
    screen.stage.press(0, {50, 50});
    // Moves by 40, beyond the button's limit of 30.
    screen.stage.move(0, {50, 90});
    screen.play(0.1);
    EXPECT_NEAR(passed, 1.5, 0.01) << "it does not wait for a swipe";
  }
}

}  // namespace
