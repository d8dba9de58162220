#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <random>

#include "app/program.h"
#include "app/tour.h"
#include "engine/log.h"
#include "engine/pen.h"
#include "kite/event/event_name.h"
#include "kite/event/main/main.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/rule/build/build.h"
#include "look/widgets/button.h"
#include "server/answer.h"
#include "server/build/base.h"
#include "server/command.h"
#include "server/dice.h"
#include "server/stand_in/belongings.h"
#include "touchable.h"

// Players who follow every button deeper into the game. Each button that clicks has to change
// something that the player sees, say something, or send something. scripts/crawl lets them walk
// longer.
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

int given(const char* name, int otherwise) {
  const char* value = std::getenv(name);
  return value ? std::atoi(value) : otherwise;
}

std::string wordsOf(const Node& node) {
  std::string words = node.text();
  for (const NodeRef& child : node.children())
    if (child->visible()) words += (words.empty() ? "" : " ") + wordsOf(*child);
  return words;
}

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
                  .pictures = std::getenv("PICTURES") ? std::getenv("PICTURES") : ""}) {
    EXPECT_EQ(_program.start(), "");
    std::string error;
    EXPECT_TRUE(_program.guide()->play(story, error)) << error;
    look::playClick = [this](int) { _clicked = true; };
    the<EventManager>().addEventListener<EventName::NET_SENT>(_owner, [this](auto& sent) {
      if (sent.message != "FetchServerTimeReq") _answered = true;
    });
    the<EventManager>().addEventListener<EventName::Modulable_Load>(_owner,
                                                                    [this] { _answered = true; });
    the<EventManager>().addEventListener<EventName::Modulable_Unload>(_owner,
                                                                      [this] { _answered = true; });
  }

  // Each walk is taken by a copy of the game, so that all begin where the story ended.
  void walk(int number) {
    const pid_t copy = fork();
    if (copy == 0) {
      alarm(120);
      _exit(goDeeper(number) ? 0 : 1);
    }
    int status = 0;
    waitpid(copy, &status, 0);
    EXPECT_EQ(status, 0) << "Walk " << number
                         << (WIFSIGNALED(status) ? " broke off" : " failed; its way stands above");
  }

 private:
  static constexpr int depth = 14;
  static constexpr auto serverFault = "The local server refuses a request";
  static Stage& stage() { return the<Stage>(); }
  static void pass(double seconds) {
    constexpr double step = 0.1;
    for (const double end = stage().clock().seconds() + seconds; stage().clock().seconds() < end;) {
      stage().clock().advance(step);
      stage().frame(step);
    }
  }
  static Sight sight() { return Sight(stage().root()); }

  // False after a button that did nothing. The way to it is printed.
  bool goDeeper(int number) {
    std::minstd_rand dice(std::uint32_t(number * 7919 + 1));
    dice.discard(10);
    std::string way = "Walk " + std::to_string(number);
    bool isAlive = true;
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
      if (!answers(*reachable(stage(), target))) {
        isAlive = false;
        std::fprintf(stderr, "Nothing happens: %s\n", way.c_str());
        std::string error;
        if (std::getenv("PICTURES"))
          _program.guide()->play("picture walk" + std::to_string(number), error);
      }
      if (logCount(serverFault) > 0) return std::fprintf(stderr, "%s\n", way.c_str()), false;
    }
    if (given("VERBOSE", 0)) std::fprintf(stderr, "%s\n", way.c_str());
    return isAlive;
  }

  // Whatever leads on; buttons most of all, and those that show a way more than others.
  NodeRef choose(std::minstd_rand& dice, std::map<std::string, int>& used) {
    std::vector<NodeRef> choice;
    for (const NodeRef& node : touchable(stage())) {
      if (node->name() == "guideSpot") return node;
      const auto* listener = node->touches();
      if (listener->drags || listener->capture || !listener->ended || node->size().height > 260 ||
          node->name() == "close" || used[labelOf(node)] == 2 || !reachable(stage(), node))
        continue;
      static const std::set<std::string> ways{"Go", "Get more", "More", "Get", "Buy", "Details"};
      static const std::set<std::string> back{"Log out", "Cancel", "Switch account"};
      const std::string words = wordsOf(*node);
      if (back.contains(words) || words.starts_with("×")) continue;  // an item tells what it is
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
  for (const auto& [level, purse] : {std::pair(30, "cheat poor\n"), {60, ""}, {80, ""}}) {
    SCOPED_TRACE("level " + std::to_string(level));
    Crawler crawler(storyOf(level, purse));
    for (int number = seed; number < seed + walks; ++number) crawler.walk(number);
  }
}

}  // namespace
}  // namespace kite
