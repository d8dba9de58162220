/*
 * Puts single parts of the screens on the stage of a Client and checks their words, colors and
 * callbacks. Most callbacks leave a trace in a local variable, such as a counter or a string, so a
 * test can tell a missing call from a repeated one. Parts that follow a changing state need some
 * time played before they show it.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/inputs.h"
#include "kite/kit/parts/press_unless.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/parts/rows.h"

namespace kite {
namespace {

TEST(Costs, AreGreenWhenThereIsEnoughAndRedWhenShort) {
  Client client;
  the<Things>().answer(NeedKind::Item,
                       [](std::int32_t) { return Thing{.name = "thing", .icon = "wrench"}; });
  // The count of an item is its own id here, so the strip below can pass the owned amount as the
  // id: {Item, 9, 10} needs 10 of item 9, of which there are 9.
  the<Things>().count(NeedKind::Item, [](std::int32_t id) { return id; });
  struct Case {
    std::int32_t owned;
    std::int64_t needed;
    engine::Color color;
  };
  // Owning exactly what is needed is enough, and so is owning nothing when nothing is needed.
  for (const auto& [owned, needed, color] :
       {Case{0, 0, COLOR_2}, {9, 10, COLOR_6}, {10, 10, COLOR_2}, {30, 10, COLOR_2}}) {
    EXPECT_EQ(costText(owned, needed), colorCode(color) + std::to_string(owned) +
                                           colorCode(COLOR_1) + "/" + std::to_string(needed));
    // The strip of the last case has to go, or its label could be found instead of the new one.
    client.stage.root().removeChildren();
    client.stage.root().add(costStrip({{NeedKind::Item, owned, needed}}));
    auto* shown = static_cast<engine::Label*>(client.showing(std::to_string(owned)));
    ASSERT_TRUE(shown);
    EXPECT_EQ(shown->style().color, color);
  }
}

TEST(Colors, AreReadFromEveryFormThatTablesAndChatsUse) {
  // The first three are one color, as 160 * 65536 + 181 * 256 + 199 is 10532295. Five digits, or
  // hex digits without a prefix, are no color, and 16777216 is one more than 0xFFFFFF.
  const std::pair<const char*, std::optional<engine::Color>> cases[] = {
      {"#a0b5c7", engine::Color::hex(0xA0B5C7)},
      {"0xA0B5C7", engine::Color::hex(0xA0B5C7)},
      {"10532295", engine::Color::hex(0xA0B5C7)},
      {"#a0b5c", {}},
      {"a0b5c7", {}},
      {"16777216", {}},
      {"", {}},
  };
  for (const auto& [text, color] : cases) EXPECT_EQ(parseColor3b(text), color) << text;
  // A code is # with six hex digits, so "#1" stays, and "of" survives right behind "#ffffff".
  EXPECT_EQ(subColorStr("#a0b5c7Rank #1 #ffffffof all"), "Rank #1 of all");
}

TEST(Countdowns, CallBackOnceAndEndWithTheirRow) {
  Client client;
  int calls = 0;
  // Rounds up: after 1.5 of 3 seconds it reads "2 s", and "0 s" comes only at the very end.
  const auto text = [](double left) { return std::to_string(int(std::ceil(left))) + " s"; };
  client.stage.root().add(countdownLabel(Countdown{3}, text, [&] { ++calls; }));
  EXPECT_TRUE(client.showing("3 s"));
  client.play(1.5);
  EXPECT_TRUE(client.showing("2 s"));
  client.play(5);
  EXPECT_TRUE(client.showing("0 s"));
  EXPECT_EQ(calls, 1);
  client.stage.root().add(countdownLabel(Countdown{3}, text, [&] { ++calls; }));
  // Removed before its end, the countdown must not call back later.
  client.stage.root().removeChildren();
  client.play(5);
  EXPECT_EQ(calls, 1);
  client.stage.root().add(countdownLabel(Countdown{3}, text, [&] { ++calls; }));
  client.play(2.6);
  // The finger is down from 2.6 to 3.4 seconds, past the end at 3, so the call has to wait for the
  // release.
  client.stage.press(0, {300, 300});
  client.play(0.8);
  EXPECT_EQ(calls, 1) << "what it would make anew may lie under the finger";
  client.stage.release(0, {300, 300});
  client.play(0.3);
  EXPECT_EQ(calls, 2);
}

TEST(Buttons, AreGrayWhileSomethingIsInTheWayAndTellIt) {
  Client client;
  std::string why = "Too early.";
  int done = 0;
  const auto button = pressUnless([&] { return why; }, look::button("Go", {}), [&] { ++done; });
  client.stage.root().add(button);
  EXPECT_TRUE(button->isGray());
  // A gray button still takes a press, but answers with the reason instead of the action.
  button->press();
  client.play(0.3);
  EXPECT_TRUE(client.showing("Too early."));
  EXPECT_EQ(done, 0);
  why.clear();
  // Nothing tells the button that the reason has gone, so it needs time to ask again.
  client.play(0.3);
  EXPECT_FALSE(button->isGray());
  button->press();
  EXPECT_EQ(done, 1);
}

TEST(Inputs, HoldWhatTheFiltersLeave) {
  Client client;
  std::string accepted = "Ada";
  const auto star = [](std::string_view text) {
    std::string starred(text);
    std::replace(starred.begin(), starred.end(), 'x', '*');
    return starred;
  };
  // "Ada" and "x" make four characters, and the star replaces the x. The "y" and "z" would be a
  // fifth and are cut off.
  auto field = editField(accepted, {atMost(4), star});
  client.stage.root().add(field);
  field->begin();
  for (const auto* typed : {"x", "y", "z"}) {
    client.stage.type(typed);
    client.pass();
  }
  EXPECT_EQ(accepted, "Ada*");
  EXPECT_EQ(field->value(), "Ada*");
}

TEST(Rewards, AreClaimedOnlyWhenReady) {
  Client client;
  std::string story;
  for (const Claim status : {Claim::Unmet, Claim::Ready, Claim::Done, Claim::Expired}) {
    auto button =
        claimButton(status, [&] { story += std::to_string(int(status)); }, {"take", "took"});
    button->setPosition(300, 300);
    client.stage.root().add(button);
    // Done shows the second word, the other states the first. The next tap hits the same spot
    // again, so a Ready button has to call back once for two taps.
    client.tap(status == Claim::Done ? "took" : "take");
    client.tap({300, 300});
    button->remove();
  }
  EXPECT_EQ(story, "1");
}

}  // namespace
}  // namespace kite
