/*
 * Asks the player yes-or-no questions through kite::ask, answers them by taps and checks which
 * handler ran. The handlers write to story, which told() returns and empties, and the possible
 * flag decides whether a yes still counts. The tests follow a question through its ways of
 * closing, its silence for the rest of a day, the price that breaks that silence, and a re-init of
 * the game.
 */
#include "kite/kit/screen/alert_manager.h"

#include <gtest/gtest.h>

#include "client.h"
#include "kite/core/clock.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/popup.h"
#include "kite/kit/text/time_text.h"
#include "kite/kit/things.h"
#include "kite/rule/bag/item.h"

namespace kite {
namespace {

struct AlertTest : testing::Test, Client {
  // The midnight is set by a free function and not kept in this fixture, so it has to be put back
  // for the tests that follow.
  ~AlertTest() override { useMidnight({}); }
  std::string story;
  bool possible = true;

  void ask(AlertNoShowTips silence = AlertNoShowTips::NONE, LAYER layer = ALERT_LAYER) {
    // The qualifier is needed: inside this class a plain ask would find the member function
    // itself.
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

// A tap beside the question leaves it open, and clearing it or re-initialising the game closes it
// with neither yes nor no.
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
    // The row with the outside tap leaves its question open, which would otherwise still be there
    // in the next row.
    the<AlertManager>().clearAlertAll();
  }
}

TEST_F(AlertTest, YesComesTooLateWhenTheThingIsGone) {
  ask();
  // The condition held when the question opened and is checked again at the tap. A yes that comes
  // too late closes the question without running its handler.
  possible = false;
  tap("Confirm");
  EXPECT_EQ(told(), "");
  EXPECT_FALSE(isOpen());
}

TEST_F(AlertTest, ItIsSilentForTheRestOfTheDayOnceThePlayerAgreedToThat) {
  const auto today = AlertNoShowTips::NO_TIP_TODAY;
  useMidnight(86400 * 100);
  // One hour into the day that starts at 86400 * 100. The silence lasts until 86400 * 101, and
  // that very second already counts as tomorrow.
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
  // A silenced question opens no window and runs its yes handler at once, provided the still
  // condition holds.
  EXPECT_FALSE(isOpen());
  EXPECT_EQ(told(), "yes ");
  possible = false;
  ask(today);
  EXPECT_EQ(told(), "") << "nor does it act when it is too late";
  // The silence belongs to the role that agreed to it.
  game.setRoleId(2);
  ask(today);
  EXPECT_TRUE(isOpen()) << "another role is asked";
  game.setRoleId(0);
  setServerTime(86400 * 101);
  ask(today);
  EXPECT_TRUE(isOpen()) << "and so is everyone tomorrow";
}

TEST_F(AlertTest, ASilentQuestionComesBackWhenItGetsDearer) {
  const auto isAskedAt = [&](std::int32_t money, std::int64_t price) {
    // An earlier question left open would make isOpen() true for this price as well.
    the<AlertManager>().clearAlertAll();
    kite::ask({.name = "draw",
               .text = "Draw 3 cards?",
               .yes = [this] { story += "yes "; },
               .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
               .price = {money, price}});
    play(0.6);
    return isOpen();
  };
  EXPECT_TRUE(isAskedAt(GameDef::ITEM_GEM, 200));
  tap("Don't ask again today");
  tap("Confirm");
  EXPECT_FALSE(isAskedAt(GameDef::ITEM_GEM, 200));
  EXPECT_FALSE(isAskedAt(GameDef::ITEM_GEM, 50));
  // One yes comes from the Confirm tap at 200 and two from the silent questions at 200 and 50. The
  // agreement covers the same item up to the agreed price, so 60,000 gems ask again.
  EXPECT_EQ(told(), "yes yes yes ");
  EXPECT_TRUE(isAskedAt(GameDef::ITEM_GEM, 60'000));
  EXPECT_TRUE(isAskedAt(GameDef::ITEM_GOLD, 100)) << "gems are not gold";
  EXPECT_EQ(told(), "");
}

// The text names gold. Without a price there would be nothing to compare later, so the choice to
// silence it isn't offered.
TEST_F(AlertTest, AQuestionAboutMoneyIsSilencedOnlyWithItsPrice) {
  const auto offersSilence = [&](ItemCount price) {
    the<AlertManager>().clearAlertAll();
    kite::ask({.name = "draw",
               .text = "Draw for 100 " + itemThing(GameDef::ITEM_GOLD).name + "?",
               .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
               .price = price});
    play(0.3);
    return showing("Don't ask again today") != nullptr;
  };
  EXPECT_FALSE(offersSilence({}));
  EXPECT_TRUE(offersSilence({GameDef::ITEM_GOLD, 100}));
}

TEST_F(AlertTest, WhatStandsAboveAllWaitsForItsAnswerThroughALogout) {
  ask(AlertNoShowTips::NONE, PLOT_LAYER);
  // On ALERT_LAYER the same call closes a question unanswered; on PLOT_LAYER it stays and its
  // handlers still work.
  game.reinitAll();
  pass();
  tap("Confirm");
  EXPECT_EQ(told(), "yes ");
}

}  // namespace
}  // namespace kite
