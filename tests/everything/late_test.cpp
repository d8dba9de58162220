#include <gtest/gtest.h>

#include "kite/config/calendar.h"
#include "kite/kit/screen/every_view.h"
#include "kite/module/activity_module/host.h"
#include "visitor.h"

// Opens every window and every event, and each of their tabs, on a line that keeps the answers back
// for a while. What a window says by then must stand there afterwards too. Each tab is left and
// opened again, since its page keeps what it has shown.
namespace kite {
namespace {

using engine::Node;
using Texts = std::multiset<std::string>;

// A name is suggested there, in place of the hint that tells what a name may be.
const std::set<std::string_view> suggestNames{"CreatePlayerMod", "NewPlayerAbroadMod",
                                              "NewPlayerMod", "NewPlayerMod1"};

struct LateAnswers : Visitor {
  // Without numbers, since times run and amounts grow, and without tips, which float away.
  Texts texts() {
    the<TipsWordManager>().clear();
    Texts all;
    walk(stage.root(), [&](const Node& node) {
      std::string text;
      for (bool isNumber = false; const char c : node.text()) {
        isNumber = (c >= '0' && c <= '9') || (isNumber && c == '.');
        if (!isNumber) text += c;
      }
      if (!text.empty()) all.insert(text);
    });
    return all;
  }
  void expectNoTitleAt(const Node& sign) {
    walk(stage.root(), [&](const Node& node) {
      if (node.name() != "title") return;
      const float apart = std::abs(node.toScreen({}).y - sign.toScreen({}).y);
      EXPECT_GT(apart, node.size().height) << node.text();
    });
  }
  // What is said in vain between an opening and its answers.
  Texts takenBack(const Texts& before) {
    playOn(0.7, false);
    if (const Node* sign = showing(getLang("common_oneMoment"))) expectNoTitleAt(*sign);
    Texts early = texts();
    playOn(1);
    early.erase(getLang("common_oneMoment"));
    early.erase(getLang("kit_new"));  // until the server hears that it was seen
    EXPECT_FALSE(showing(getLang("common_oneMoment")));
    for (const Texts& known : {before, texts()})
      for (const auto& text : known)
        if (const auto found = early.find(text); found != early.end()) early.erase(found);
    return early;
  }
  void expectNothingTakenBack(const std::function<void()>& open) {
    clear();
    ASSERT_TRUE(inGame());
    const auto base = texts();
    for (const int visit : {1, 2}) {  // the second time, much is known already
      SCOPED_TRACE(visit);
      clear();
      open();
      EXPECT_EQ(takenBack(base), Texts{});
      for (const bool isAgain : {false, true})
        for (std::size_t i = isAgain ? 0 : 1; i < tabs().size(); ++i) {
          const auto former = texts();
          press(*tabs()[i]);
          EXPECT_EQ(takenBack(former), Texts{}) << "in tab " << i + 1 << (isAgain ? ", again" : "");
        }
    }
  }
  void expectNothingTakenBackInWindows() {
    for (const auto& [name, row] : moduleTable()) {
      if (row.onLayer != FRAME_LAYER && row.onLayer != ALERT_LAYER) continue;
      if (suggestNames.contains(name)) continue;
      SCOPED_TRACE(name);
      expectNothingTakenBack([name] { the<ModuleManager>().open(name); });
    }
  }
};

// Wars have come to their results, so that there are rankings.
struct LateResults : LateAnswers {
  LateResults() {
    server.change(id, [](server::Player& p) {
      for (const auto& event : config<CalendarCfg>())
        if (!activity::findActivity(event.id) && !event.stages.empty())
          server::runCommand(p, "stage " + std::to_string(event.id) + " " +
                                    std::to_string(event.stages.back().state));
    });
  }
};

// What a refresh adds to a screen that was still: the window has missed the answer (refreshOn).
struct ShownAnswers : LateResults {
  Texts missed() {
    playOn(1.5);
    const Texts before = texts();
    playOn(0.1);
    if (texts() != before) return {};
    refreshEveryView(stage.root());
    playOn(0.1);
    const Texts now = texts();
    Texts added;
    std::ranges::set_difference(now, before, std::inserter(added, added.end()));
    return added;
  }
};

TEST_F(LateAnswers, LetNoWindowSayWhatIsNotKnownYet) { expectNothingTakenBackInWindows(); }
TEST_F(LateResults, LetNoWindowSayWhatIsNotKnownYet) { expectNothingTakenBackInWindows(); }

TEST_F(LateAnswers, LetNoEventSayWhatIsNotKnownYet) {
  for (const auto& [id, activity] : activity::allActivities()) {
    SCOPED_TRACE(id);
    expectNothingTakenBack([id] { activity::openActivity(id); });
  }
}

TEST_F(ShownAnswers, NeedNoRefreshInAnyWindow) {
  for (const auto& [name, row] : moduleTable()) {
    if (row.onLayer != FRAME_LAYER && row.onLayer != ALERT_LAYER) continue;
    SCOPED_TRACE(name);
    clear();
    ASSERT_TRUE(inGame());
    the<ModuleManager>().open(name);
    EXPECT_EQ(missed(), Texts{});
    for (std::size_t i = 1; i < tabs().size(); ++i) {
      press(*tabs()[i]);
      EXPECT_EQ(missed(), Texts{}) << "in tab " << i + 1;
    }
  }
}

}  // namespace
}  // namespace kite
