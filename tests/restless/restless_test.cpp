#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <random>

#include "app/program.h"
#include "app/tour.h"
#include "engine/full_disk.h"
#include "engine/temporary_folder.h"
#include "kite/config/bag/item.h"
#include "kite/core/random.h"
#include "kite/event/event_name.h"
#include "kite/event/main/main.h"
#include "kite/kit/screen/layer_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/manager/activity/greetings.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/service/cheat.h"
#include "look/widgets/check_box.h"
#include "touchable.h"

// A player who taps, drags and types at random, on the whole program. scripts/restless plays
// longer, or repeats the game of a seed.
namespace kite {
namespace {

using namespace engine;

constexpr double frameTime = 1.0 / 30;

// What the player did, to see whether all screens are reached.
struct Diary {
  std::set<std::string_view> screens;
  std::set<std::string> requests;
  int acts = 0;

  void report() const {
    std::printf("%d taps and the like, %zu of %zu screens, %zu kinds of requests\n", acts,
                screens.size(), moduleTable().size(), requests.size());
    std::string unseen;
    for (const auto& [name, row] : moduleTable())
      if (!screens.contains(name)) unseen += ' ' + std::string(name);
    if (!unseen.empty()) std::printf("Not seen:%s\n", unseen.c_str());
  }
};

class Restless {
 public:
  Restless(Diary& diary, std::uint32_t seed, const std::string& folder = "")
      : _diary(diary),
        _program({.settings = {.writable = folder.empty() ? _folder.path : folder},
                  .headless = true,
                  .tour = "restless"}),
        _dice(seed) {
    EXPECT_EQ(_program.start(), "");
    // Equal seeds play equal games, whenever that is.
    stage().clock().advance(2e9 - stage().clock().seconds());
    seedRandom(seed);
  }

  void play(double seconds) {
    keepDiary();
    goHome();
    getRich();
    the<Greetings>().enable();
    for (const double end = now() + seconds; now() - _slept < end && !testing::Test::HasFailure();)
      fidget(50);
  }
  // Many screens open only after steps that chance never finds. The player follows a tour up to the
  // first one that is still unknown, and goes on from there at random. False: the tour has none.
  bool takeOver(const std::filesystem::path& tour) {
    const auto guide = _program.guide();
    guide->addStep("picture", [](auto&) { return true; });
    std::ifstream script(tour);
    for (std::string step, error; std::getline(script, step) && guide->play(step, error);) {
      if (!isOpen<MainMod>() || !the<Net>().isConnected()) continue;
      const auto known = _diary.screens.size();
      for (const auto& [name, row] : moduleTable())
        if (the<ModuleManager>().isOpen(name)) _diary.screens.insert(name);
      if (_diary.screens.size() == known) continue;
      SCOPED_TRACE(tour.string() + ", after: " + step);
      keepDiary();
      _answered = now();  // the last step may have been a yes
      pass(0.5);
      fidget(20);
      return true;
    }
    return false;
  }

 private:
  static Stage& stage() { return the<Stage>(); }
  static double now() { return stage().clock().seconds(); }
  int dice(int sides) { return int(_dice() % std::uint32_t(sides)); }

  void keepDiary() {
    the<EventManager>().addEventListener<EventName::NET_SENT>(_owner, [this](auto& sent) {
      _diary.requests.emplace(sent.message);
      if (sent.message != "FetchServerTimeReq") _lastRequest = sent.message;
    });
    the<EventManager>().addEventListener<EventName::Modulable_Loaded>(
        _owner, [this](auto& opened) { _diary.screens.insert(opened.moduleName); });
  }
  void fidget(int acts) {
    while (acts-- > 0) act();
    goHome();
  }

  void pass(double seconds) {
    for (const double end = now() + seconds; now() < end;) {
      stage().clock().advance(frameTime);
      // Few frames are drawn: that takes far longer than all else.
      ++_frames % 60 == 0 ? _program.frame(frameTime) : stage().frame(frameTime);
      watchGold();
    }
  }

  // Nothing costs gold that the player was not asked about.
  void watchGold() {
    const bool isPlaying = isOpen<MainMod>() && the<Net>().isConnected();
    const std::int64_t gold = isPlaying ? the<RoleManager>().getJinBi() : 0;
    EXPECT_TRUE(!isPlaying || gold >= _gold || now() < _answered + 1)
        << _gold - gold << " gold spent without a question, last by " << _lastRequest;
    _gold = gold;
  }

  // One of each item there is, and all that it takes to use them.
  void getRich() {
    request(CheatReq{"setLevel 60"});
    for (const DaoJbiaoCfg& item : config<DaoJbiaoCfg>())
      request(CheatReq{"addItem " + std::to_string(item.id) + " 20"});
    pass(1);
  }

  Point somewhere() {
    const Size size = stage().size();
    return {float(dice(int(size.width))), float(dice(int(size.height)))};
  }
  // The middle of something that takes touches and is not covered.
  Point something() {
    const auto takers = touchable(stage());
    for (int tries = 0; tries < 20 && !takers.empty(); ++tries)
      if (const auto middle = reachable(stage(), takers[_dice() % takers.size()])) return *middle;
    return somewhere();
  }

  void touch(Point from, Point to, double seconds) {
    const auto under = stage().under(from);
    const bool isAnswer =
        !under.empty() && the<LayerManager>().getLayer(ALERT_LAYER)->holds(*under.front());
    // Whoever does not want to be asked today is not asked.
    if (isAnswer && dynamic_cast<look::CheckBox*>(under.front().get())) return;
    stage().press(0, from);
    pass(seconds);
    stage().move(0, to);
    pass(frameTime);
    if (isAnswer) _answered = now();  // a button is pressed when the finger leaves it
    stage().release(0, to);
  }

  void tapSomething() {
    const Point at = something();
    touch(at, at, 0);
    pass(frameTime);
    if (stage().focused()) type();
  }
  void type() {
    static const std::string texts[] = {"Anna", "999999999999", "\"%s%d%n\" #FF0000 <p>1#2</p>",
                                        "\xE4\xB8\xAD\xE6\x96\x87\xF0\x9F\x9A\xA2\xFF",
                                        std::string(400, 'W')};
    // Sometimes the field is cleared first, or a name that the server refuses would stay for ever.
    if (dice(2) == 0)
      for (int letters = 0; letters < 1000; ++letters) stage().key(Key::Erase);
    stage().type(texts[dice(std::size(texts))]);
  }

  // The phone lies in a pocket, or has no reception.
  void putAway() {
    const int seconds = dice(2) == 0 ? dice(4000) : dice(200'000);
    stage().clock().advance(seconds);
    _slept += seconds;
    if (dice(2) == 0 || !the<Net>().isConnected()) return;
    the<Net>().close();
    dispatchEvent(EventName::NET_CONNECT_CLOSED{"no reception"});
  }

  void act() {
    ++_diary.acts;
    if (dice(150) == 0) return putAway();
    const int kind = dice(100);
    if (kind < 70) {
      tapSomething();
    } else if (kind < 78) {
      touch(something(), somewhere(), 0.1);
    } else if (kind < 82) {
      const Point at = somewhere();
      touch(at, at, dice(3));
    } else if (kind < 85) {
      stage().key(std::array{Key::Enter, Key::Erase, Key::Left}[std::size_t(dice(3))]);
    } else if (kind < 87) {
      stage().wheel(somewhere(), {0, float(dice(400) - 200)});
    } else if (kind < 92) {
      stage().key(Key::Back);
    } else {
      openAny();
    }
    pass(frameTime * dice(12));
  }

  // Also screens that no way leads to yet. Each has its turn before any has a second. A forced
  // guide leaves the player nothing else to open, and gives the back key to the phone.
  void openAny() {
    if (!isOpen<MainMod>() || the<GuideManager>().isInStrengthGuide()) return;
    if (_untried.empty()) {
      for (const auto& [name, row] : moduleTable())
        if (row.exitClose) _untried.push_back(name);
    }
    std::swap(_untried[_dice() % _untried.size()], _untried.back());
    the<ModuleManager>().open(_untried.back());
    _untried.pop_back();
  }

  bool isHome() const {
    const auto& layers = the<LayerManager>();
    return isOpen<MainMod>() && layers.getLayer(FRAME_LAYER)->children().empty() &&
           layers.getLayer(ALERT_LAYER)->children().empty();
  }
  // Back to the main screen from wherever this is: by the back key, or by what can be tapped.
  void goHome() {
    for (int tries = 0; !isHome(); ++tries) {
      if (tries == 300) {
        std::string screen;
        for (const auto& text : app::Tour({stage(), {}, {}}).texts()) screen += '\n' + text;
        FAIL() << "No way out of:" << screen;
      }
      stage().key(Key::Back);
      pass(0.5);
      if (isHome()) return;
      // A window full of things that open another one takes the key twice in a row.
      if (tries % 5 != 4) tapSomething();
      pass(0.5);
    }
  }

  Diary& _diary;
  TemporaryFolder _folder;
  app::Program _program;
  std::minstd_rand _dice;
  engine::Owner _owner;
  std::vector<std::string_view> _untried;
  int _frames = 0;
  std::int64_t _gold = 0;
  double _answered = 0, _slept = 0;
  std::string _lastRequest;
};

TEST(Restless, FindsNothingThatBreaksOrLocksHimIn) {
  const int seed = given("SEED", 1), minutes = given("MINUTES", 1);
  std::printf("Seed %d, %d minutes\n", seed, minutes);
  Diary diary;
  std::minstd_rand dice(seed);
  Restless(diary, dice()).play(minutes * 60);

  std::vector<std::filesystem::path> tours{std::filesystem::directory_iterator("tests/tours"), {}};
  std::ranges::sort(tours);
  for (int turns = 5 * minutes; turns > 0 && !tours.empty() && !HasFailure(); --turns) {
    const auto tour = tours.begin() + std::ptrdiff_t(dice() % tours.size());
    if (!Restless(diary, dice()).takeOver(*tour)) tours.erase(tour);
  }
  diary.report();
}

TEST(Restless, PlaysOnWhereNothingCanBeKept) {
  Diary diary;
  Restless(diary, 1, "/dev/null/folder").play(10);
  Restless player(diary, 2);
  FullDisk full;
  player.play(10);
}

}  // namespace
}  // namespace kite
