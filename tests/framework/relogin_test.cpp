#include <gtest/gtest.h>

#include "client.h"
#include "kite/game/base_manager.h"
#include "kite/kit/screen/module_manager.h"
#include "made_up.h"

// Walks all managers and all messages that they hear, so that nobody has to test a relogin.
namespace kite {
namespace {

// The bytes of a manager that outlive logins and roles, but for those declared so.
// Its members may be managers of their own.
std::string lasting(const Game& game, const Game::Thing& thing) {
  const auto* first = static_cast<const char*>(thing.held.get());
  std::string bytes(first, thing.size);
  for (const auto* manager : game.managers()) {
    const auto* start = reinterpret_cast<const char*>(manager);
    if (std::less()(start, first) || !std::less()(start, first + thing.size)) continue;
    std::fill_n(bytes.begin() + (start - first), sizeof(BaseManager), 0);
    for (const auto* state : manager->states())
      std::fill_n(bytes.begin() + (reinterpret_cast<const char*>(state) - first), state->size(), 0);
  }
  return bytes;
}

std::vector<std::pair<std::string_view, std::string>> lasting(const Game& game) {
  std::vector<std::pair<std::string_view, std::string>> found;
  for (const auto& thing : game.things()) {
    for (const auto* manager : game.managers()) {
      if (manager == thing.held.get()) found.emplace_back(thing.name, lasting(game, thing));
    }
  }
  return found;
}

// Managers that still know something of role 1 when role 2 has logged in.
std::string forgetful(Client& client) {
  client.game.setRoleId(1);
  const auto before = lasting(client.game);
  hearEverything(the<EventManager>());
  client.play(1);
  the<ModuleManager>().disposeAllModules();
  client.game.reinitAll();
  client.game.setRoleId(2);
  std::string names;
  const auto after = lasting(client.game);
  for (std::size_t i = 0; i < after.size(); ++i) {
    if (after[i] != before[i]) names += std::string(after[i].first) + " ";
  }
  return names;
}

TEST(Relogin, NoManagerKeepsAnythingOfAnotherRole) {
  Client client;
  EXPECT_EQ(forgetful(client), "") << "Put what these keep into PerLogin, PerRole or Lasting";
}

struct CountNotify {
  std::int32_t count = 0;
  std::int64_t power = 0;
  std::vector<std::string> names;
};

template <class Count>
struct Counting : BaseManager {
  Count count{this};
  void registerAll() override {
    on<CountNotify>([this](auto& notify) {
      EXPECT_EQ(describe(notify), "CountNotify{count=1, power=7, names=[\"\"]}");
      *count += notify.count;
    });
  }
};
struct Plain {
  int value = 0;
  explicit Plain(BaseManager*) {}
  int& operator*() { return value; }
};

TEST(Relogin, APlainMemberThatMessagesChangeIsFound) {
  Client client;
  client.game.add<Counting<PerLogin<int>>>();
  client.game.add<Counting<PerRole<int>>>();
  client.game.add<Counting<Lasting<int>>>();
  client.game.start();
  EXPECT_EQ(forgetful(client), "");
  client.game.add<Counting<Plain>>();
  client.game.start();
  EXPECT_EQ(forgetful(client), "Counting ");
}

}  // namespace
}  // namespace kite
