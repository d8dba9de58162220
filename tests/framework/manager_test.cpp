/*
 * Tries BaseManager with a small manager whose messages the tests inject. They pass through the
 * handlers set up in registerAll, which change a keyed list and a name, and state() prints both
 * with a counter, so one comparison covers the whole state. List and counter live as long as a
 * login, the name as long as a role, and a relogin as the same or another role tells them apart.
 * KeyedList and FreeUses are also tested on their own, without a client.
 */
#include <gtest/gtest.h>

#include "client.h"
#include "kite/data/layout.h"
#include "kite/game/base_manager.h"
#include "kite/game/free_uses.h"

namespace kite {
namespace {

struct Shell {
  std::int32_t index = 0, count = 0;
};
struct ShellInfoReq {};
struct ShellInfoRsp {
  std::vector<Shell> list;
};
struct ShellNotify {
  std::vector<Shell> list;
};
struct ShellUseReq {
  std::int32_t index = 0;
};
struct ShellUseRsp {
  std::int32_t result = 0;
  Shell unit;
};
struct ShellNameNotify {
  std::string name;
};
struct ErrCodeNotify {
  std::int32_t code = 0;
};

class ShellManager final : public BaseManager {
  struct Session {
    // A row whose count falls to 0 or below leaves the list, and an unknown one that arrives like
    // that is not added.
    KeyedList<Shell> pieces{
        {.key = &Shell::index, .gone = [](auto& shells) { return shells.count <= 0; }}};
    std::set<std::int64_t> used;
    int notified = 0;
  };
  PerLogin<Session> _session{this};
  PerRole<std::string> _name{this};

 public:
  // The index is the key of the wait: while use(1) is pending, use(2) may still go out. False
  // means that nothing was sent.
  bool use(std::int32_t index) { return requestOnce<ShellUseRsp>(ShellUseReq{index}, index); }
  std::string state() {
    std::string text = *_name + ":";
    for (auto& [index, count] : _session->pieces.rows())
      text += " " + std::to_string(index) + "x" + std::to_string(count);
    return text + " " + std::to_string(_session->notified);
  }
  void onShellNotify() {
    ++_session->notified;
    // Counts once more, but later. The timer has to end with the login, or it would raise the
    // counter of the next session.
    addCaller("again", [this] { ++_session->notified; }, 0, 1);
  }

 private:
  void registerAll() override {
    on<ShellInfoRsp>(replace(_session->pieces, &ShellInfoRsp::list));
    on<ShellNotify>(apply(_session->pieces, &ShellNotify::list), &ShellManager::onShellNotify);
    // Result 1 is the success here: {0, {2, 5}} leaves row 2 at 20, while {1, {3, 29}} sets row 3
    // to 29.
    on<ShellUseRsp>(ifOk(&ShellUseRsp::result, merge(_session->pieces, &ShellUseRsp::unit)));
    on<ShellNameNotify>(set(*_name, &ShellNameNotify::name));
    askAt(When::Entry, ShellInfoReq{});
  }
};

struct ManagerTest : testing::Test, Client {
  // Client is a base and therefore built first, so game exists here; the manager is added before
  // the constructor body starts the game.
  ShellManager& shells = game.add<ShellManager>();
  ManagerTest() { game.start(); }
};

TEST_F(ManagerTest, MessagesChangeTheStateLineByLine) {
  receive(ShellInfoRsp{{{1, 10}, {2, 20}}});
  EXPECT_EQ(shells.state(), ": 1x10 2x20 0");
  receive(ShellNotify{{{1, 0}, {3, 30}, {9, 0}}});
  EXPECT_EQ(shells.state(), ": 2x20 3x30 1");
  receive(ShellUseRsp{0, {2, 5}});
  receive(ShellUseRsp{1, {3, 29}});
  EXPECT_EQ(shells.state(), ": 2x20 3x29 1");
  game.reached(When::Entry);
  EXPECT_EQ(sent<ShellInfoReq>().size(), 1u);
}

TEST_F(ManagerTest, AReloginLeavesNothingOfTheLastOneAndAnotherRoleNothingAtAll) {
  game.setRoleId(7);
  // The first round comes back as the same role 7, so the name survives and the session alone is
  // emptied. The second comes back as 8 and finds no name either.
  for (const auto role : {7, 8}) {
    receive(ShellNameNotify{"seven"});
    receive(ShellNotify{{{1, 1}}});
    EXPECT_EQ(shells.state(), "seven: 1x1 1");
    game.reinitAll();
    game.setRoleId(role);
    pass(1);  // the timer of the last login has ended
    EXPECT_EQ(shells.state(), role == 7 ? "seven: 0" : ": 0");
  }
}

TEST_F(ManagerTest, ARequestWaitsForItsAnswerARefusalOrTwentySeconds) {
  EXPECT_TRUE(shells.use(1));
  EXPECT_FALSE(shells.use(1));
  EXPECT_TRUE(shells.use(2));
  // This answer ends the wait for 1 but not the one for 2. For a moment after it a repeat is still
  // turned down; 0.4 seconds later it goes through.
  receive(ShellUseRsp{1, {1, 1}});
  EXPECT_FALSE(shells.use(1));  // a double tap
  clock.advance(0.4);
  EXPECT_TRUE(shells.use(1));
  EXPECT_FALSE(shells.use(2));
  // The notice names no request, yet it ends the wait for 2.
  receive(ErrCodeNotify{});
  EXPECT_TRUE(shells.use(2));
  // 19.9 seconds still lie within the wait; 19.9 + 0.2 = 20.1 are past it.
  clock.advance(19.9);
  EXPECT_FALSE(shells.use(2));
  clock.advance(0.2);
  EXPECT_TRUE(shells.use(2));
  EXPECT_EQ(sent<ShellUseReq>().size(), 5u);
}

TEST(KeyedList, ChoosesAndOrdersCopies) {
  KeyedList<Shell> list{{.key = &Shell::index, .unknown = Unknown::Drop}};
  list.replace({{3, 5}, {1, 7}, {2, 5}});
  // Key 4 is unknown and dropped, while row 1 goes from 7 to 4 and still passes the filter below.
  list.apply({{4, 1}, {1, 4}});
  // Rows are sorted by the tuple in rising order, so the negated count puts the largest first and
  // the index decides between 2 and 3, which both have 5.
  const auto rows = list.view([](auto& shells) { return shells.count > 3; },
                              [](auto& shells) { return std::tuple(-shells.count, shells.index); });
  EXPECT_EQ(describe(rows),
            "[Shell{index=2, count=5}, Shell{index=3, count=5}, Shell{index=1, count=4}]");
  EXPECT_TRUE(list.erase(3));
  EXPECT_EQ(list.find(2)->count, 5);
  EXPECT_EQ(list.find(3), nullptr);
}

TEST(FreeUses, CountsWhatWasSentSinceTheServerSaidSo) {
  FreeUses draws;
  EXPECT_FALSE(draws.take());
  draws.counted(2);
  EXPECT_TRUE(draws.take());
  EXPECT_TRUE(draws.take());
  EXPECT_FALSE(draws.take());
  // A new count replaces the old reckoning: the two uses taken before are not subtracted from it.
  draws.counted(1);
  EXPECT_EQ(draws.left(), 1);
}

}  // namespace
}  // namespace kite
