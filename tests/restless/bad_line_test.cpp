/*
 * Plays at random and checks that the client finds its way back. A round makes 150 moves, then
 * recover forces a new connection without faults and compares the client's role with the server's,
 * and goHome leaves by the back key. Client, line and server each have their own time, which
 * playOn moves on frame by frame. The test's choices come from one seeded generator, and the last
 * steps are printed on failure.
 */
#include <gtest/gtest.h>

#include <deque>
#include <random>

#include "kite/kit/screen/layer_manager.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/activity_module/host.h"
#include "kite/rule/activity/descriptor.h"
#include "look/widgets/tabs.h"
#include "road.h"
#include "server/command.h"
#include "server/days.h"
#include "server/dice.h"
#include "server/stand_in/belongings.h"
#include "server/stand_ins.h"
#include "touchable.h"

// The restless player on a bad line: answers come late and in bursts, or never; connections break,
// the server restarts, days and events end. Whenever the line is good again, the player is in the
// game, sees what the server says, and gets back to the main screen by the back key. Each event
// runs.
namespace kite {
namespace {

using namespace engine;

struct BadLine : testing::Test, Road {
  static constexpr double frameTime = 1.0 / 30;
  const int seed = given("SEED", 1);
  // Members are initialized in the order of their declaration, so the seed has to stand before the
  // generator. Seeds 0 and 1 give the same rolls, since this generator turns a 0 into 1, but they
  // play at different levels.
  std::minstd_rand roll{std::uint32_t(seed)};
  std::deque<std::string> steps;  // the last ones
  std::int64_t anna = 0;
  // The time that the line is still owed, and the moment from which it gets it.
  double held = 0, heldUntil = 0;

  // Gives 0 to sides - 1 and needs at least one side. The plain remainder yields the same rolls
  // with any standard library.
  int dice(int sides) { return int(roll() % std::uint32_t(sides)); }
  // The list must not be empty. The result refers into it, so what is picked from a temporary list
  // has to be copied in the same statement.
  template <class List>
  const auto& oneOf(const List& list) {
    return list[std::size_t(dice(int(std::size(list))))];
  }
  void note(std::string step) {
    steps.push_back(std::move(step));
    if (steps.size() > 40) steps.pop_front();
  }
  void TearDown() override {
    if (HasFailure())
      for (const auto& step : steps) std::printf("%s\n", step.c_str());
  }

  void change(const std::function<void(server::Player&)>& handler) {
    server->change([&](server::World& world) {
      server::Player player(world, anna);
      handler(player);
    });
  }
  void command(const std::string& line) {
    change([&](server::Player& player) { server::runCommand(player, line); });
  }
  void SetUp() override {
    // Seed 1 plays at level 40, and seeds 2, 3 and 4 at 70, 100 and 10.
    const int level = std::array{10, 40, 70, 100}[std::size_t(seed % 4)];
    std::printf("Seed %d, level %d\n", seed, level);
    stage.onKey([](Key key) {
      if (key == Key::Back) the<ModuleManager>().closeAllModule();
    });
    server->change([](server::World& world) { server::populate(world); });
    // The id has to be known first, because change and the commands below act on this player.
    anna = server::Phone(server, "anna").id;
    for (const char* line : {"corps 1 9", "tongguan 1015", "comeBack"}) command(line);
    command("setLevel " + std::to_string(level));
    change([](server::Player& player) {
      server::Dice dice(7);
      server::furnishBasics(player, dice);
    });
    for (const auto& [id, activity] : activity::allActivities())
      command("stage " + std::to_string(id));
    the<LoginManager>().login("anna");
    ASSERT_TRUE(until([&] { return inGame(); }));
  }

  // What arrives while the line holds it back comes all at once.
  void playOn(double seconds) {
    for (const double end = clock.seconds() + seconds; clock.seconds() < end;) {
      if (line.connecting()) {
        frame();
        continue;
      }
      server.pass(frameTime);
      held += frameTime;
      // While the line is held its time piles up: after one second of holding it gets that second
      // in a single step, and otherwise one frame at a time.
      if (clock.seconds() >= heldUntil) line.pass(std::exchange(held, 0));
      pass(frameTime);
    }
  }

  void touch(Point at) {
    stage.press(0, at);
    playOn(frameTime);
    stage.release(0, at);
    // Waits 0 to 13 frames, at most 0.43 seconds, so the next move can come before a window has
    // finished opening.
    playOn(frameTime * dice(14));
  }
  void tapSomething(bool isTab = false) {
    auto takers = touchable(stage);
    if (isTab)
      std::erase_if(takers, [](auto& taker) { return !dynamic_cast<look::Tab*>(&*taker); });
    for (int tries = 0; tries < 20 && !takers.empty(); ++tries) {
      const auto& taker = oneOf(takers);
      const auto middle = reachable(stage, taker);
      if (!middle) continue;
      // Noted before the touch, so that a tap that breaks something is already in the list.
      note("tap " + std::to_string(int(middle->x)) + " " + std::to_string(int(middle->y)) + " " +
           taker->name());
      return touch(*middle);
    }
  }
  std::int32_t someEvent() {
    std::vector<std::int32_t> running;
    for (const auto& [id, activity] : activity::allActivities())
      if (the<ActivityManager>().isRunning(id)) running.push_back(id);
    return running.empty() ? 0 : oneOf(running);
  }
  void act() {
    if (dice(60) == 0) disturb();
    if (dice(15) == 0) heldUntil = clock.seconds() + dice(15) / 10.0;
    if (isTold() || isOpen<LoginMod>()) return tryAgain();
    // Of 100 rolls 80 tap, 10 press back and 10 open a running event, if there is one. Outside the
    // game there are only taps.
    const int kind = dice(100);
    if (kind < 80 || !inGame()) return tapSomething();
    if (kind < 90) {
      note("back");
      stage.key(Key::Back);
    } else if (const auto event = someEvent(); event != 0) {
      note("event " + std::to_string(event));
      activity::openActivity(event);
      playOn(0.5);
      for (int tabs = dice(6); tabs > 0; --tabs) tapSomething(true);
    }
    playOn(frameTime * dice(14));
  }

  void cut() {
    note("the connection breaks");
    const auto bytes = std::size_t(dice(600'000));
    const double late = oneOf(std::array{0.02, 0.05, 0.1, 0.25, 0.5, 1.0, 1.5});
    line.faults = oneOf(std::array<Line::Faults, 4>{{{.late = late},
                                                     {.late = late, .lost = bytes / 1000},
                                                     {.late = late, .cutAfter = bytes},
                                                     {.late = late, .silentAfter = bytes}}});
    the<Net>().close();
    dispatchEvent(EventName::NET_CONNECT_CLOSED{"no reception"});
  }
  void disturb() {
    const int kind = dice(5);
    if (kind == 0) {
      note("the server restarts");
      server.restart(dice(5000));
      // A restart can change the port, and the client has to connect to the new one.
      settings.port = server->port();
    } else if (kind == 1) {
      note("midnight comes");
      const double now = server.clock.seconds();
      // Stops 0 to 9 seconds short of midnight, so the day can change while the game runs on. Both
      // clocks jump by the same amount and stay in step.
      const double seconds = server::timeOn(server::dayOf(now) + 1) - now - dice(10);
      server.clock.advance(seconds);
      clock.advance(seconds);
    } else if (const auto event = someEvent(); kind == 2 && event != 0) {
      note("the next stage of " + std::to_string(event));
      command("stage " + std::to_string(event) + " " + std::to_string(dice(3)));
    } else {
      cut();
    }
  }

  void tryAgain() {
    note("try again");
    if (isTold())
      tap(getLang("login_retry"));
    else if (!isWaiting())
      the<LoginManager>().login("anna");
    playOn(1);
  }
  bool isHome() const {
    const auto& layers = the<LayerManager>();
    return layers.getLayer(FRAME_LAYER)->children().empty() &&
           layers.getLayer(ALERT_LAYER)->children().empty();
  }
  void recover() {
    // Breaking the line here forces a new connection. The faults that cut rolls have to be cleared
    // afterwards, or the way back would suffer from them too.
    cut();
    heldUntil = 0;
    line.faults = {};
    for (int tries = 0; tries < 5 && !until([&] { return inGame(); }, 20); ++tries) tryAgain();
    ASSERT_TRUE(inGame());
    playOn(3);
    change([](server::Player& player) {
      EXPECT_EQ(role().jinBi, player.role.jinBi);
      EXPECT_EQ(role().baoShi, player.role.baoShi);
    });
  }
  void goHome() {
    for (int tries = 0; tries < 40 && !isHome(); ++tries) {
      stage.key(Key::Back);
      playOn(0.5);
      // Prizes wait for a tap.
      if (tries % 5 == 4 && the<LayerManager>().getLayer(ALERT_LAYER)->children().empty())
        touch({20, 200});
    }
    EXPECT_TRUE(isHome()) << "The back key closes nothing";
  }
};

TEST_F(BadLine, LeavesNothingBroken) {
  for (int minutes = given("MINUTES", 1); minutes > 0 && !HasFailure(); --minutes) {
    for (int acts = 0; acts < 150; ++acts) act();
    // A fatal assertion inside recover leaves just recover; the wrapper makes it end the test as
    // well.
    ASSERT_NO_FATAL_FAILURE(recover());
    for (int taps = 0; taps < 10; ++taps) tapSomething();
    goHome();
  }
}

}  // namespace
}  // namespace kite
