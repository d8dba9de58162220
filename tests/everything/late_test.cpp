#include <gtest/gtest.h>

#include "kite/kit/screen/tips_word_manager.h"
#include "kite/module/activity_module/host.h"
#include "kite/rule/activity/descriptor.h"
#include "kite/rule/build/build.h"
#include "look/widgets/tabs.h"
#include "road.h"
#include "server/build/base.h"
#include "server/command.h"
#include "server/dice.h"
#include "server/stand_in/belongings.h"
#include "server/stand_ins.h"

// Opens every window and every event, and each of their tabs, on a line that keeps the answers back
// for a while. What a window says by then must stand there afterwards too. Each tab is left and
// opened again, since its page keeps what it has shown.
namespace kite {
namespace {

using engine::Node;
using Texts = std::multiset<std::string>;

struct LateAnswers : testing::Test, Road {
  LateAnswers() {
    server->change([](server::World& world) { server::populate(world); });
    const auto anna = server::Phone(server, "anna").id;
    server.change(anna, [](server::Player& p) {
      for (const char* line : {"corps 1 9", "setLevel 60", "tongguan 1015"})
        server::runCommand(p, line);
      server::Dice dice(7);
      server::furnishBasics(p, dice);
      for (const auto& [id, activity] : activity::allActivities())
        server::runCommand(p, "stage " + std::to_string(id));
    });
    the<LoginManager>().login("anna");
    until([this] { return inGame(); });
    play(2);
  }
  // The server's time stands still, so that nobody else changes anything.
  void playOn(double seconds, bool withAnswers = true) {
    constexpr double frame = 1 / 30.0;
    for (int frames = int(seconds / frame); frames > 0; --frames) {
      server.step();
      if (withAnswers) line.pass(frame);
      pass(frame);
    }
  }
  void clear() {
    the<ModuleManager>().closeAllModuleOnLayers({FRAME_LAYER, ALERT_LAYER});
    playOn(0.5);
  }

  template <class Found>
  void walk(const Node& node, const Found& found) {
    if (!node.visible() || node.scale() == engine::Point{}) return;
    found(node);
    for (const auto& child : node.children()) walk(*child, found);
  }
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
  std::vector<const Node*> tabs() {
    std::vector<const Node*> all;
    walk(stage.root(), [&](const Node& node) {
      if (dynamic_cast<const look::Tab*>(&node)) all.push_back(&node);
    });
    return all;
  }
  // What is said in vain between an opening and its answers.
  Texts takenBack(const Texts& before) {
    playOn(0.7, false);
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
    open();
    EXPECT_EQ(takenBack(base), Texts{});
    for (const bool isAgain : {false, true})
      for (std::size_t i = isAgain ? 0 : 1; i < tabs().size(); ++i) {
        const auto former = texts();
        const auto& tab = *tabs()[i];
        const auto middle = tab.toScreen({tab.size().width / 2, tab.size().height / 2});
        stage.forgetClick();
        stage.press(0, middle);
        stage.release(0, middle);
        EXPECT_EQ(takenBack(former), Texts{}) << "in tab " << i + 1 << (isAgain ? ", again" : "");
      }
  }
};

// A name is suggested there, in place of the hint that tells what a name may be.
const std::set<std::string_view> suggestNames{"CreatePlayerMod", "NewPlayerAbroadMod",
                                              "NewPlayerMod", "NewPlayerMod1"};

TEST_F(LateAnswers, LetNoWindowSayWhatIsNotKnownYet) {
  for (const auto& [name, row] : moduleTable()) {
    if (row.onLayer != FRAME_LAYER && row.onLayer != ALERT_LAYER) continue;
    if (suggestNames.contains(name)) continue;
    SCOPED_TRACE(name);
    expectNothingTakenBack([name] { the<ModuleManager>().open(name); });
  }
}

TEST_F(LateAnswers, LetNoEventSayWhatIsNotKnownYet) {
  for (const auto& [id, activity] : activity::allActivities()) {
    SCOPED_TRACE(id);
    expectNothingTakenBack([id] { activity::openActivity(id); });
  }
}

}  // namespace
}  // namespace kite
