#include <gtest/gtest.h>

#include "client.h"
#include "kite/game/base_manager.h"
#include "kite/game/free_uses.h"

namespace kite {
namespace {

struct Ammo {
  std::int32_t index = 0, count = 0;
};
struct AmmoInfoReq {};
struct AmmoInfoRsp {
  std::vector<Ammo> list;
};
struct AmmoNotify {
  std::vector<Ammo> list;
};
struct AmmoUseReq {
  std::int32_t index = 0;
};
struct AmmoUseRsp {
  std::int32_t result = 0;
  Ammo unit;
};
struct AmmoNameNotify {
  std::string name;
};
struct ErrCodeNotify {
  std::int32_t code = 0;
};

class AmmoManager final : public BaseManager {
  struct Session {
    KeyedList<Ammo> pieces{
        {.key = &Ammo::index, .gone = [](auto& ammo) { return ammo.count <= 0; }}};
    std::set<std::int64_t> used;
    int notified = 0;
  };
  PerLogin<Session> _session{this};
  PerRole<std::string> _name{this};

 public:
  bool use(std::int32_t index) { return requestOnce<AmmoUseRsp>(AmmoUseReq{index}, index); }
  std::string state() {
    std::string text = *_name + ":";
    for (auto& [index, count] : _session->pieces.rows())
      text += " " + std::to_string(index) + "x" + std::to_string(count);
    return text + " " + std::to_string(_session->notified);
  }
  void onAmmoNotify() {
    ++_session->notified;
    addCaller(
        "again", [this] { ++_session->notified; }, 0, 1);
  }

 private:
  void registerAll() override {
    on<AmmoInfoRsp>(replace(_session->pieces, &AmmoInfoRsp::list));
    on<AmmoNotify>(apply(_session->pieces, &AmmoNotify::list), &AmmoManager::onAmmoNotify);
    on<AmmoUseRsp>(ifOk(&AmmoUseRsp::result, merge(_session->pieces, &AmmoUseRsp::unit)));
    on<AmmoNameNotify>(set(*_name, &AmmoNameNotify::name));
    askAt(When::Entry, AmmoInfoReq{});
  }
};

struct ManagerTest : testing::Test, Client {
  AmmoManager& ammo = game.add<AmmoManager>();
  ManagerTest() { game.start(); }
};

TEST_F(ManagerTest, MessagesChangeTheStateLineByLine) {
  receive(AmmoInfoRsp{{{1, 10}, {2, 20}}});
  EXPECT_EQ(ammo.state(), ": 1x10 2x20 0");
  receive(AmmoNotify{{{1, 0}, {3, 30}, {9, 0}}});
  EXPECT_EQ(ammo.state(), ": 2x20 3x30 1");
  receive(AmmoUseRsp{0, {2, 5}});
  receive(AmmoUseRsp{1, {3, 29}});
  EXPECT_EQ(ammo.state(), ": 2x20 3x29 1");
  game.reached(When::Entry);
  EXPECT_EQ(sent<AmmoInfoReq>().size(), 1u);
}

TEST_F(ManagerTest, AReloginLeavesNothingOfTheLastOneAndAnotherRoleNothingAtAll) {
  game.setRoleId(7);
  for (const auto role : {7, 8}) {
    receive(AmmoNameNotify{"seven"});
    receive(AmmoNotify{{{1, 1}}});
    EXPECT_EQ(ammo.state(), "seven: 1x1 1");
    game.reinitAll();
    game.setRoleId(role);
    pass(1);  // the timer of the last login has ended
    EXPECT_EQ(ammo.state(), role == 7 ? "seven: 0" : ": 0");
  }
}

TEST_F(ManagerTest, ARequestWaitsForItsAnswerARefusalOrFiveSeconds) {
  EXPECT_TRUE(ammo.use(1));
  EXPECT_FALSE(ammo.use(1));
  EXPECT_TRUE(ammo.use(2));
  receive(AmmoUseRsp{1, {1, 1}});
  EXPECT_TRUE(ammo.use(1));
  EXPECT_FALSE(ammo.use(2));
  receive(ErrCodeNotify{});
  EXPECT_TRUE(ammo.use(2));
  clock.advance(5.1);
  EXPECT_TRUE(ammo.use(2));
  EXPECT_EQ(sent<AmmoUseReq>().size(), 5u);
}

TEST(KeyedList, ChoosesAndOrdersCopies) {
  KeyedList<Ammo> list{{.key = &Ammo::index, .unknown = Unknown::Drop}};
  list.replace({{3, 5}, {1, 7}, {2, 5}});
  list.apply({{4, 1}, {1, 4}});
  const auto rows = list.view([](auto& ammo) { return ammo.count > 3; },
                              [](auto& ammo) { return std::tuple(-ammo.count, ammo.index); });
  EXPECT_EQ(describe(rows),
            "[Ammo{index=2, count=5}, Ammo{index=3, count=5}, Ammo{index=1, count=4}]");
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
  draws.counted(1);
  EXPECT_EQ(draws.left(), 1);
}

}  // namespace
}  // namespace kite
