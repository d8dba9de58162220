#include "kite/kit/screen/alert_manager.h"

#include <gtest/gtest.h>

#include "client.h"
#include "kite/core/clock.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/popup.h"
#include "kite/kit/text/time_text.h"

namespace kite {
namespace {

struct AlertTest : testing::Test, Client {
  ~AlertTest() override { useMidnight({}); }
  std::string story;
  bool possible = true;

  void ask(AlertNoShowTips silence = AlertNoShowTips::NONE, LAYER layer = ALERT_LAYER) {
    kite::ask({.name = "draw",
               .text = "Draw for 100?",
               .still = [this] { return possible; },
               .yes = [this] { story += "yes "; },
               .no = [this] { story += "no "; },
               .noShowTip = silence,
               .layer = layer});
    play(0.3);
  }
  std::string told() { return std::exchange(story, {}); }
  bool isOpen() const { return the<Popups>().isOpen("draw"); }
};

TEST_F(AlertTest, OnlyAButtonAnswers) {
  const std::pair<std::function<void()>, const char*> cases[] = {
      {[&] { tap("Confirm"); }, "yes "},
      {[&] { tap("Cancel"); }, "no "},
      {[&] { tap({10, 10}); }, "open"},
      {[&] { the<AlertManager>().clearAlert("draw"); }, ""},
      {[&] { the<AlertManager>().clearAlertAll(); }, ""},
      {[&] { game.reinitAll(); }, ""},
  };
  for (const auto& [close, result] : cases) {
    ask();
    close();
    pass();
    EXPECT_EQ(isOpen() ? "open" : told(), result);
    the<AlertManager>().clearAlertAll();
  }
}

TEST_F(AlertTest, YesComesTooLateWhenTheThingIsGone) {
  ask();
  possible = false;
  tap("Confirm");
  EXPECT_EQ(told(), "");
  EXPECT_FALSE(isOpen());
}

TEST_F(AlertTest, ItIsSilentForTheRestOfTheDayOnceThePlayerAgreedToThat) {
  const auto today = AlertNoShowTips::NO_TIP_TODAY;
  useMidnight(86400 * 100);
  setServerTime(86400 * 100 + 3600);
  ask(today);
  tap("Don't ask again today");
  tap("Cancel");
  EXPECT_EQ(told(), "no ");
  ask(today);
  EXPECT_TRUE(isOpen()) << "a no does not silence";
  tap("Don't ask again today");
  tap("Confirm");
  EXPECT_EQ(told(), "yes ");

  ask(today);
  EXPECT_FALSE(isOpen());
  EXPECT_EQ(told(), "yes ");
  possible = false;
  ask(today);
  EXPECT_EQ(told(), "") << "nor does it act when it is too late";
  game.setRoleId(2);
  ask(today);
  EXPECT_TRUE(isOpen()) << "another role is asked";
  game.setRoleId(0);
  setServerTime(86400 * 101);
  ask(today);
  EXPECT_TRUE(isOpen()) << "and so is everyone tomorrow";
}

TEST_F(AlertTest, ASilentQuestionComesBackWhenItGetsDearer) {
  const auto isAskedAt = [&](const char* price) {
    kite::ask({.name = "draw",
               .text = std::string("Draw 3 cards for ") + price + " gold?",
               .yes = [this] { story += "yes "; },
               .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
    play(0.6);
    return isOpen();
  };
  EXPECT_TRUE(isAskedAt("20"));
  tap("Don't ask again today");
  tap("Confirm");
  EXPECT_FALSE(isAskedAt("20"));
  EXPECT_FALSE(isAskedAt("5"));
  EXPECT_EQ(told(), "yes yes yes ");
  EXPECT_TRUE(isAskedAt("2,400"));
  EXPECT_EQ(told(), "");
}

TEST_F(AlertTest, WhatStandsAboveAllWaitsForItsAnswerThroughALogout) {
  ask(AlertNoShowTips::NONE, PLOT_LAYER);
  game.reinitAll();
  pass();
  tap("Confirm");
  EXPECT_EQ(told(), "yes ");
}

}  // namespace
}  // namespace kite
