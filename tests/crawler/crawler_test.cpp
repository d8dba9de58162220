#include <gtest/gtest.h>

#include <random>

#include "app/program.h"
#include "app/tap_witness.h"
#include "app/tour.h"
#include "engine/log.h"
#include "engine/pen.h"
#include "in_copy.h"
#include "kite/event/event_name.h"
#include "kite/event/main/main.h"
#include "kite/kit/screen/jump.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/main/main_icons_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/build/build.h"
#include "look/widgets/badge.h"
#include "look/widgets/button.h"
#include "server/answer.h"
#include "server/build/base.h"
#include "server/command.h"
#include "server/dice.h"
#include "server/stand_in/belongings.h"
#include "touchable.h"

// Players who follow every button deeper into the game. Each button that clicks has to change
// something that the player sees, say something, or send something. Money goes only at a price that
// stood there, and no bright button is refused. scripts/crawl lets them walk longer.
namespace server {
namespace {

using namespace kite;

const Feature ripeCommand([] {
  // Everything that a player of this level can have: ripe 60
  command("ripe", [](Player& p, const Words& words) {
    Dice dice(7);
    furnishBasics(p, dice);
    auto& buildings = p.get<Base>().buildings;
    int mine = 0;
    for (const auto& place : config<JianZhuCfg>()) {
      if (place.lv_1 > words.number(0)) continue;
      const auto type = place.type == EmptyLot ? IronMine + mine++ % 5 : place.type;
      int level = words.number(0);
      while (level > 1 && !buildStep(type, level)) --level;
      buildings[place.id] = {.id = place.id, .type = type, .lv = level};
    }
  });
  command("poor", [](Player& p, const Words&) {
    for (const auto resource : {&Role::jinBi, &Role::baoShi, &Role::tie, &Role::you, &Role::tong,
                                &Role::gui, &Role::nengLiang})
      p.role.*resource = 0;
  });
});

}  // namespace
}  // namespace server

namespace kite {
namespace {

using namespace engine;

// All that is drawn, as numbers: each text and picture at its place. Digits don't count, because
// times run and amounts grow by themselves.
class Sight final : public Pen {
 public:
  explicit Sight(const Node& root) { look(root); }
  void picture(const PictureRef& picture, Rect, Color, Blend) override { add(picture.get()); }
  void sector(const PictureRef& picture, Rect, double, double) override { add(picture.get()); }
  void fill(Rect, Color) override {}

  std::set<std::size_t> things, placed;

 private:
  void look(const Node& node) {
    if (!node.visible() || node.opacity() == 0) return;
    _at = node.toScreen({});
    std::string text = node.text();
    std::erase_if(text, [](char c) { return c >= '0' && c <= '9'; });
    text.empty() ? node.draw(*this) : add(text);
    for (const NodeRef& child : node.children()) look(*child);
  }
  template <class Thing>
  void add(const Thing& thing) {
    const std::size_t hash = std::hash<Thing>()(thing);
    things.insert(hash);
    placed.insert(hash ^ (std::size_t(std::lround(_at.x)) << 16 ^ std::size_t(std::lround(_at.y))) *
                             0x9E3779B97F4A7C15);
  }
  Point _at;
};

// What stays the same while nobody touches the screen, and what comes and goes by itself.
struct Still {
  std::set<std::size_t> always, sometimes;
  Still(const Sight& one, const Sight& other) : sometimes(one.things) {
    sometimes.insert(other.things.begin(), other.things.end());
    std::ranges::set_intersection(one.placed, other.placed, std::inserter(always, always.end()));
  }
  bool isBrokenBy(const Sight& now) const {
    return !std::ranges::includes(now.placed, always) ||
           !std::ranges::includes(sometimes, now.things);
  }
};

class Crawler {
 public:
  explicit Crawler(const std::string& story)
      : _program({.settings = {.writable = ""},
                  .headless = true,
                  .tour = "crawler",
                  .pictures = given("PICTURES")}) {
    EXPECT_EQ(_program.start(), "");
    std::string error;
    EXPECT_TRUE(_program.guide()->play(story, error)) << error;
    engine::playClick = [this](int) { _clicked = true; };
    the<EventManager>().addEventListener<EventName::NET_SENT>(_owner, [this](auto& sent) {
      if (sent.message != "FetchServerTimeReq") _answered = true;
    });
    the<EventManager>().addEventListener<EventName::Modulable_Load>(_owner,
                                                                    [this] { _answered = true; });
    the<EventManager>().addEventListener<EventName::Modulable_Unload>(_owner,
                                                                      [this] { _answered = true; });
  }

  // Returns the ways to dead buttons. Each walk begins where the story ended.
  std::string walk(int number) {
    return inCopy("Walk " + std::to_string(number), [=, this] { return goDeeper(number); });
  }

  // Opens every window that has a red dot on the main screen. Names those that don't show why.
  std::string followDots() {
    std::string lost;
    std::vector<MainIcon> icons = the<MainIconsManager>().getIcons(MainPlace::Bar);
    for (auto& icon : the<MainIconsManager>().getIcons(MainPlace::Side)) icons.push_back(icon);
    for (const auto& icon : icons) {
      if (MainIconsManager::badgeOf(icon) <= 0 || showOtherwise.contains(icon.moduleName)) continue;
      lost += inCopy(icon.moduleName, [&] {
        openByName(icon.moduleName);
        pass(2);
        return showsWhatWaits() ? "" : icon.moduleName + "\n";
      });
    }
    return lost;
  }

 private:
  static constexpr int depth = 14;
  static constexpr auto serverFault = "The local server refuses a request";
  // What waits in these windows has a sign of its own.
  static inline const std::map<std::string_view, const char*> showOtherwise{
      {"ChapterMod", "a shining chest"},
      {"ChapterTaskMod", "a button that begins the chapter"},
      {"CommanderListMod", "officers who are ready to be recruited"}};

  static Stage& stage() { return the<Stage>(); }
  static void pass(double seconds) {
    constexpr double step = 0.1;
    for (const double end = stage().clock().seconds() + seconds; stage().clock().seconds() < end;) {
      stage().clock().advance(step);
      stage().frame(step);
    }
  }
  static Sight sight() { return Sight(stage().root()); }

  static const Node* windowOf(const Node& node) { return ::windowOf(node, stage().root()); }
  // Another red dot, or a button for a claim, in what lies on top.
  static bool showsWhatWaits() {
    const Point middle{stage().size().width / 2, stage().size().height / 2};
    const auto under = stage().under(middle);
    const Node* top = under.empty() ? nullptr : windowOf(*under.front());
    const auto search = [](auto& self, const Node& node) -> bool {
      if (!node.visible()) return false;
      const auto* button = dynamic_cast<const look::Button*>(&node);
      return dynamic_cast<const look::Badge*>(&node) ||
             (button && button->kind() == look::ButtonKind::Green) ||
             std::ranges::any_of(node.children(), [&](auto& child) { return self(self, *child); });
    };
    return top && search(search, *top);
  }

  std::string goDeeper(int number) {
    std::minstd_rand dice(std::uint32_t(number * 7919 + 1));
    dice.discard(10);
    std::string way = "Walk " + std::to_string(number), dead;
    std::map<std::string, int> used;
    for (int taps = 0; taps < depth && isOpen<MainMod>(); ++taps) {
      const auto target = choose(dice, used);
      if (!target) {
        stage().key(Key::Back);
        pass(0.5);
        continue;
      }
      const std::string words = labelOf(target);
      way += " > " + words;
      _witness.taps(*target, wordsOf(stage().root()));
      const bool answered = answers(*reachable(stage(), target));
      if (const auto problem = _witness.problem(); !problem.empty())
        dead += way + ": " + problem + "\n";
      if (!answered) {
        dead += way + "\n";
        std::string error;
        if (!given("PICTURES").empty())
          _program.guide()->play("picture walk" + std::to_string(number), error);
      }
      if (logCount(serverFault) > 0) return way + ": the server made nothing of it\n";
    }
    if (given("VERBOSE", 0)) std::fprintf(stderr, "%s\n", way.c_str());
    return dead;
  }

  // Whatever leads on; buttons most of all, and those that show a way more than others.
  NodeRef choose(std::minstd_rand& dice, std::map<std::string, int>& used) {
    std::vector<NodeRef> choice;
    for (const NodeRef& node : touchable(stage())) {
      if (node->name() == "guideSpot") return node;
      if (!leadsOn(*node) || used[labelOf(node)] == 2 || !reachable(stage(), node)) continue;
      static const std::set<std::string> ways{"Go", "Get more", "More", "Get", "Buy", "Details"};
      const std::string words = wordsOf(*node);
      if (words.starts_with("×")) continue;  // an item tells what it is
      const int weight = ways.contains(words)                      ? 16
                         : dynamic_cast<look::Button*>(node.get()) ? 4
                                                                   : 2;
      choice.insert(choice.end(), std::size_t(weight), node);
    }
    if (choice.empty()) return nullptr;
    NodeRef chosen = choice[dice() % choice.size()];
    ++used[labelOf(chosen)];
    return chosen;
  }
  // What is written on it, else its name, with the window or row around it where both are missing.
  static std::string labelOf(const NodeRef& node) {
    std::string words = wordsOf(*node);
    for (const Node* up = node.get(); up && words.empty(); up = up->parent())
      if (!up->name().empty()) words = '#' + up->name();
    std::ranges::replace(words, '\n', ' ');
    return words.substr(0, 60);
  }

  bool answers(Point at) {
    the<TipsWordManager>().clear();  // the same words once more would look as if nothing happened
    const Sight before = sight();
    pass(0.4);
    const Still still(before, sight());
    _clicked = _answered = false;
    stage().forgetClick();
    stage().press(0, at);
    pass(0.1);
    stage().release(0, at);
    pass(0.2);
    const bool changedSoon = still.isBrokenBy(sight());
    pass(0.8);
    return !_clicked || _answered || changedSoon || still.isBrokenBy(sight());
  }

  app::Program _program;
  app::TapWitness _witness;
  engine::Owner _owner;
  bool _clicked = false, _answered = false;
};

std::string storyOf(int level, const std::string& purse) {
  const std::string login = "wait START\ntap Account name\ntype falcon\ntap START\n";
  const std::string number = std::to_string(level);
  return login + "tap TAKE COMMAND\nwait Bag\ncheat populate\ncheat corps 1 9\ncheat setLevel " +
         number + "\ncheat ripe " + number + "\ncheat tongguan " + (level < 60 ? "615" : "1015") +
         "\n" + purse + "client restart\n" + login + "wait Bag\nwait 3\n";
}

TEST(Crawler, EveryButtonThatClicksDoesSomething) {
  const int walks = given("WALKS", 2), seed = given("SEED", 1);
  const char* rich = "cheat addItem 20000001 1000000\n";
  for (const auto& [level, purse] : {std::pair(30, "cheat poor\n"), {60, rich}, {80, rich}}) {
    Crawler crawler(storyOf(level, purse));
    for (int number = seed; number < seed + walks; ++number)
      EXPECT_EQ(crawler.walk(number), "") << "at level " << level;
  }
}

TEST(Crawler, EveryRedDotIsExplainedByItsWindow) {
  for (const int level : {5, 30, 60})
    EXPECT_EQ(Crawler(storyOf(level, "")).followDots(), "") << "at level " << level;
}

}  // namespace
}  // namespace kite
