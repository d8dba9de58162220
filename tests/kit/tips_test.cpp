/*
 * Drives tips, gains and bulletins through a Client, lets time run with client.play and then reads
 * the nodes on the screen. shownTips finds them under the last node of PLOT_LAYER, and a test
 * knows them by name or by the text they show. Heights grow upward, so a tip's y is its lower
 * edge. Tips come and go with time, which makes the seconds played part of what is checked.
 */
#include "kite/kit/screen/tips_word_manager.h"

#include <gtest/gtest.h>

#include "client.h"
#include "kite/event/campaign/fight.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/bulletin.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/layer_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/things.h"
#include "look/widgets/window.h"

namespace kite {
namespace {

// Returns a reference to the living list, not a copy, so a test that keeps it sees tips leave. The
// layer must have a child, and the node of the tips must be its last.
const std::vector<engine::NodeRef>& shownTips() {
  return the<LayerManager>().getLayer(PLOT_LAYER)->children().back()->children();
}

TEST(Tips, ThreeStandClearOfEachOtherAndNoneIsThereTwice) {
  Client client;
  auto& tips = the<TipsWordManager>();
  tips.showWord("one");
  tips.showPowerUp(1000, 1500);
  // Three tips are the most that stand, so "one", the oldest, has gone by the end. The repeated
  // "two" and the second power-up add no further tip.
  for (const auto* text : {"two", "two", "three"}) tips.showWord(text);
  client.play(0.6);
  tips.showWord("two");
  tips.showPowerUp(1500, 1700);
  client.play(1);
  const auto& shown = shownTips();
  std::vector<std::string> names;
  for (std::size_t i = 0; i < shown.size(); ++i) {
    names.push_back(shown[i]->name());
    const auto area = shown[i]->bounds();
    // The first child is the lowest tip and has nothing below it, for which -1000 stands.
    const float below = i > 0 ? shown[i - 1]->bounds().y + shown[i - 1]->bounds().height : -1000;
    EXPECT_LE(below, area.y);
  }
  EXPECT_EQ(names, (std::vector<std::string>{"three", "two", "power"}));
  tips.showPowerUp(1700, 1200);  // after a loss, the total of the gain is no longer true
  // The power tip goes before any time is played and leaves "three" and "two".
  EXPECT_EQ(shown.size(), 2);
  client.play(4);
  EXPECT_TRUE(shown.empty());
}

TEST(Tips, GainsThatComeTogetherCanAllBeRead) {
  Client client;
  constexpr std::int32_t items[] = {24000001, 24000004, 24000111};
  for (const auto item : items) showGain({{.id = item, .count = 1}});
  client.play(1);
  ASSERT_EQ(shownTips().size(), 1);
  for (const auto item : items) EXPECT_TRUE(client.showing(itemThing(item).name)) << item;

  // One answer lists what it brings, and the next one doesn't.
  for (const auto item : items) noteReceived({item, 7});
  // This item was also noted as received, 7 each time. Counted twice it would read ×14.
  showGain({{.id = items[0], .count = 7}});
  showReceived();
  client.play(1);
  EXPECT_TRUE(client.showing("×7"));
  EXPECT_FALSE(client.showing("×14"));
}

TEST(Tips, KeepOnTheScreenAndClearOfTheMainButtonOfADialogOfAnyHeight) {
  // Tries 19 heights, from 100 to 1000, with a new client for each so that no tip of the last
  // round remains.
  for (float height = 100; height < 1050; height += 50) {
    Client client;
    auto& tips = the<TipsWordManager>();
    tips.showPowerUp(1000, 1500);
    tips.showWord("one");
    tips.showWord("A tip that is far too long for a single line of the screen is broken in two.");
    const auto button = look::button("Upgrade", [] {});
    the<LayerManager>()
        .getLayer(ALERT_LAYER)
        ->add(look::dialog(
            {"Title"}, engine::column({.along = engine::Align::End, .height = height}, {button})));
    client.play(1.2);
    // The upper edge of the button, in screen coordinates because tips and button have different
    // parents.
    const float buttonHigh = button->toScreen({0, button->size().height}).y;
    ASSERT_EQ(shownTips().size(), 3);
    for (const auto& tip : shownTips()) {
      const float low = tip->toScreen({}).y, high = low + tip->size().height;
      EXPECT_GE(low, buttonHigh) << height;
      EXPECT_LE(high, client.stage.size().height) << height;
      EXPECT_LE(tip->size().width, client.stage.size().width);
    }
  }
}

TEST(Tips, PiecesOfNewsComeOneAfterTheOtherAndAlarmsFirst) {
  Client client;
  const auto window = engine::make<engine::Node>();
  the<LayerManager>().getLayer(FRAME_LAYER)->add(window);  // hides the alarms of the main screen
  for (const auto* text : {"first", "second", "third"}) showBulletin(text);
  showBulletin("alarm", Bulletin::Danger);
  for (const auto* text : {"fourth", "fifth"}) showBulletin(text);  // four can wait
  // While "first" stands, five pieces wait for four places, so "second", the oldest of them, is
  // dropped. The alarm overtakes the rest.
  for (const auto* text : {"first", "alarm", "third", "fourth", "fifth"}) {
    ASSERT_EQ(shownTips().size(), 1) << text;
    EXPECT_EQ(shownTips().front()->name(), text);
    client.play(5.8);
  }
  EXPECT_TRUE(shownTips().empty());
}

TEST(Tips, NewsWaitForTheEndOfABattleAndAlarmsDoNot) {
  Client client;
  open(FightMod{});
  showBulletin("news");
  client.play(0.5);
  EXPECT_TRUE(shownTips().empty());
  showBulletin("alarm", Bulletin::Danger);
  client.play(0.5);
  ASSERT_EQ(shownTips().size(), 1);
  EXPECT_EQ(shownTips().front()->name(), "alarm");
  // With the battle over the news may come, and the tip with the alarm has to make way for it.
  closeModule<FightMod>();
  client.play(1);
  ASSERT_EQ(shownTips().size(), 1);
  EXPECT_EQ(shownTips().front()->name(), "news") << "the main screen shows the alarm by itself";
}

TEST(Tips, HideNeitherTheTitleNorTheButtonsOfAPage) {
  Client client;
  auto list = engine::column({.along = engine::Align::Start}, {});
  std::vector<engine::NodeRef> buttons;
  for (int line = 0; line < 10; ++line) {
    buttons.push_back(look::button("Use", [] {}, {.width = 100}));
    list->add(infoRow({.title = "A row", .right = buttons.back()}));
  }
  auto page = engine::make<look::FullWindow>("Title", [] {});
  page->setContent(list);
  the<LayerManager>().getLayer(FRAME_LAYER)->add(page);
  the<TipsWordManager>().showWord("Production started.");
  client.play(0.6);
  ASSERT_EQ(shownTips().size(), 1);
  const auto& tip = shownTips().front();
  EXPECT_LT(tip->toScreen({0, tip->size().height}).y,
            client.stage.size().height - look::measure::titleBar);
  // The tip's right edge has to end before the left edge of the buttons begins.
  for (const auto& button : buttons)
    EXPECT_LT(tip->toScreen({tip->size().width, 0}).x, button->toScreen({}).x);
}

}  // namespace
}  // namespace kite
