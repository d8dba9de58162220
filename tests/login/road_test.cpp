/*
 * Plays a client through a login against a local server, over a line whose faults each test sets,
 * and checks where the player ends up. The tests start with login and then call ending, which runs
 * until the game or a told sentence appears. After a sentence, tryAgain clears the faults, taps
 * the retry text and expects the game. When a test restarts the server, it copies the new port
 * into settings before it tries again.
 */
#include "road.h"

#include <gtest/gtest.h>

#include "app/tour.h"
#include "kite/event/corps/corps.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/manager/world/world_manager.h"
#include "server/corps/corps.h"

// Declared by hand because only the memory test at the end calls it, and that test is built only
// with the address sanitizer; other builds never need the symbol.
extern "C" std::size_t __sanitizer_get_current_allocated_bytes();

// The whole road, against the local server: on a good line and on bad ones.
namespace kite {
namespace {

// Answered with a flood: every message that the client knows, over and over, but for the one that
// ends the game.
struct FloodReq {
  std::int32_t messages = 0;
};
const server::Feature flood([] {
  server::answer<FloodReq>([](server::World& world, server::Guest&, FloodReq& wish) {
    auto kinds = madeUpMessages();
    std::erase_if(kinds, [](auto& each) { return each.opcode == opcodeOf<ClientUpdateNotify>(); });
    std::string bytes;
    // Takes the kinds in turn: with 40 of them, i = 40 starts again at kind 0. All messages are
    // joined into one string and leave as a single letter.
    for (int i = 0; i < wish.messages; ++i) bytes += bytesOf(kinds[std::size_t(i) % kinds.size()]);
    world.letters.push_back({0, std::move(bytes)});
  });
});

struct RoadTest : testing::Test, Road {
  void login() { the<LoginManager>().login("anna"); }
  // What the player sees in the end.
  std::string ending() {
    // The result is dropped on purpose: if time runs out, the checks below fall through to a
    // description of the screen, which then shows up in the failed comparison.
    until([&] { return inGame() || isTold(); });
    if (inGame()) return "game";
    if (isTold()) return "sentence";
    std::string screen = "stuck before:";
    for (const auto& text : app::Tour({stage, {}, {}}).texts()) screen += '\n' + text;
    return screen;
  }
  void tryAgain() {
    // Has to come before the tap, or the new attempt would meet the same faults again.
    line.faults = {};
    tap(getLang("login_retry"));
    EXPECT_EQ(ending(), "game");
    EXPECT_FALSE(isOpen<LoginMod>() || isOpen<LoginLoadingMod>() || isOpen<NetErrorMod>());
    EXPECT_EQ(the<RoleManager>().getRoleName(), "Anna");
    EXPECT_NEAR(getServerTime(), server.clock.seconds(), 1);
  }
};

TEST_F(RoadTest, LeadsIntoTheGameOrToASentence) {
  const std::pair<Line::Faults, std::string> cases[] = {
      {{}, "game"},
      {{.piece = 1}, "game"},
      {{.late = 2, .copies = 2}, "game"},
      {{.late = 15}, "sentence"},
  };
  for (const auto& [faults, last] : cases) {
    line.faults = faults;
    login();
    EXPECT_EQ(ending(), last) << faults.late;
    if (isTold()) tryAgain();
    // The next case must start outside the game, or ending would be satisfied at once.
    the<LoginManager>().backToLogin(false);
  }
}

TEST_F(RoadTest, MayBreakOrFallSilentAnywhere) {
  login();
  ASSERT_EQ(ending(), "game");
  // A copy, since the loop logs in over the same line again while the byte offsets must stay those
  // of this good login.
  const auto messages = line.messages;
  // Tries the first four messages and then about sixteen more: 100 messages give a step of 6. The
  // added 1 keeps the step above zero when there are fewer than 20.
  const std::size_t step = messages.size() / 20 + 1;
  std::size_t end = 0;
  for (std::size_t i = 0; i < messages.size(); ++i) {
    // Summed before the skip, so that messages which are not tried still count towards the offset.
    end += messages[i].size();
    if (i > 3 && i % step != 0) continue;
    // Moves the break from the exact end of a message to as much as 8 bytes before it: i = 0
    // breaks at the end, i = 12 breaks 3 bytes earlier.
    const std::size_t within = end - i % 9;
    const std::pair<const char*, Line::Faults> cases[] = {
        {"cut", {.cutAfter = within}}, {"silent", {.silentAfter = within}}, {"lost", {.lost = i}}};
    for (const auto& [how, faults] : cases) {
      the<LoginManager>().backToLogin(false);
      line.faults = faults;
      login();
      const std::string last = ending();
      // The login may be able to do without a single lost message, so there the game is a good
      // ending too.
      EXPECT_TRUE(last == "sentence" || (faults.lost == i && last == "game"))
          << how << " at message " << i << ": " << last;
      if (isTold()) tryAgain();
    }
  }
}

TEST_F(RoadTest, WhoPlaysLearnsThatTheConnectionIsGoneAndGoesOnAtTheSamePlace) {
  const auto scene = [] { return the<SceneManager>().getSceneId(); };
  login();
  ASSERT_EQ(ending(), "game");
  // Leaves the scene where a login begins, so that the check after the retry can tell a return
  // from a new visit.
  the<WorldManager>().changeScene(WORLD_SCENE);
  server.restart();
  settings.port = server->port();
  EXPECT_TRUE(until([&] { return isTold(); }));
  tryAgain();
  EXPECT_EQ(scene(), WORLD_SCENE);
  the<LoginManager>().backToLogin(false);

  line.faults.silentAfter = 0;
  // Lets as many bytes through as the line has recorded so far, so that the login still reaches
  // the game and the silence meets a player who is already inside.
  for (const auto& message : line.messages) line.faults.silentAfter += message.size();
  login();
  ASSERT_EQ(ending(), "game");
  EXPECT_EQ(scene(), BASE_SCENE) << "a new visit";
  EXPECT_TRUE(until([&] { return isTold(); }));
  tryAgain();
}

TEST_F(RoadTest, AnInvitationOutlastsALostConnectionUntilItIsRead) {
  login();
  ASSERT_EQ(ending(), "game");
  server::Phone boris(server, "boris");
  server.change(boris.id, [](server::Player& p) { foundCorps(p, "Rivals"); });
  boris.ask(InviteMemberReq{the<RoleManager>().getRoleId(), "Join us"}).get<InviteMemberRsp>();
  // The first round leaves the invitation unread, so the second round must see it open again after
  // the restart. The second round closes it, and the last check waits 20 seconds to see that it
  // stays away.
  for (const bool isRead : {false, true}) {
    EXPECT_TRUE(until([] { return isOpen<TeamInvitedMod>(); }, 10));
    until([] { return false; }, 0.5);  // what has just opened by itself keeps taps away
    if (isRead) closeModule<TeamInvitedMod>();
    server.restart();
    settings.port = server->port();
    ASSERT_TRUE(until([&] { return isTold(); }));
    tryAgain();
  }
  EXPECT_FALSE(until([] { return isOpen<TeamInvitedMod>(); }, 20));
}

// The server tells whole seconds, and they arrive late.
TEST_F(RoadTest, TheClockNeverGoesBackAndIsRightAfterASleep) {
  line.faults.late = 0.3;
  login();
  ASSERT_EQ(ending(), "game");
  // Whole seconds hide up to 1 second and the line adds 0.3, so an error of 1.3 is normal.
  const auto isRight = [this] { return std::abs(getServerTime() - server.clock.seconds()) < 1.4; };
  for (int asked = 0; asked < 30; ++asked) {
    // Both clocks run equally fast, so this difference changes only when an answer sets the server
    // time; a smaller value means that it was set back. Rounds of 1.7 seconds let the requests
    // fall on different fractions of a second.
    const double ahead = getServerTime() - getTimerS();
    request(FetchServerTimeReq{});
    play(1.7);
    EXPECT_GE(getServerTime() - getTimerS(), ahead - 0.001) << "countdowns rise";
    EXPECT_TRUE(isRight());
  }
  // Server and client are moved on by the same two hours, the client in one jump.
  server.pass(7200);
  clock.advance(7200);
  play(1);
  EXPECT_TRUE(isRight());
  EXPECT_EQ(ending(), "game");
}

TEST_F(RoadTest, AFloodOfMessagesIsWorkedOff) {
  login();
  ASSERT_EQ(ending(), "game");
  request(FloodReq{50'000});
  play(1);
  until([&] { return !isWaiting(); });
  EXPECT_EQ(ending(), "game");
}

#ifdef __SANITIZE_ADDRESS__
TEST_F(RoadTest, FiftyLoginsTakeNoMoreMemoryThanFive) {
  std::size_t before = 0;
  for (int logins = 1; logins <= 50; ++logins) {
    login();
    ASSERT_EQ(ending(), "game");
    play(1);
    // Counting starts after the fifth login, so that what is allocated once and kept is not taken
    // for growth. The allowed 50,000 bytes over 45 logins come to about 1,100 for each.
    if (logins == 5) before = __sanitizer_get_current_allocated_bytes();
  }
  const std::size_t after = __sanitizer_get_current_allocated_bytes();
  RecordProperty("before", int(before));
  RecordProperty("after", int(after));
  std::printf("%zu bytes after 5 logins, %zu after 50\n", before, after);
  EXPECT_LT(after, before + 50'000);
}
#endif

}  // namespace
}  // namespace kite
