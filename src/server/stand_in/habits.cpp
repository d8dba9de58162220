#include "kite/core/random.h"
#include "server/answer.h"
#include "server/rows.h"
#include "server/stand_ins.h"

namespace server {
namespace {

constexpr double longestFirstWait = 300;

struct Habit {
  double seconds;
  std::function<void(Player&)> handler;
};
std::map<std::string, Habit>& habits() {
  static std::map<std::string, Habit> all;
  return all;
}

std::string deadlineOf(const std::string& name) { return "habit " + name; }

// A deadline that is still ahead stays, so that logging in again brings nothing sooner. The others
// are spread, or everything would happen in the same second.
void awaitHabits(Player& p) {
  double share = 0.5;
  for (const auto& [name, habit] : habits()) {
    share += 0.5 / double(habits().size());
    if (!p.world.deadlines.when(p.id, deadlineOf(name), 0))
      p.later(std::min(habit.seconds, longestFirstWait) * share, deadlineOf(name));
  }
}

const Feature habitsOfStandIns([] {
  atLogin([](Player& p, auto&) {
    if (isPopulated(p.world)) awaitHabits(p);
  });
  populates([](World& world, Dice&) {
    for (const auto& [id, presence] : world.online) {
      Player human(world, id);
      awaitHabits(human);
    }
  });
  command("habit",
          [](Player& p, const Words& words) { required(habits(), words.text(0)).handler(p); });
});

// Every human has a deadline for the habit, which does nothing unless `isMeant` accepts the player.
void addHabit(const std::string& name, double seconds, std::function<void(Player&)> handler,
              bool (*isMeant)(const Player& human)) {
  if (!habits().emplace(name, Habit{seconds, handler}).second)
    throw std::logic_error("there are two habits called " + name);
  // Two handlers, so that the habit goes on after a refusal.
  due(deadlineOf(name), [name, seconds](Player& p, auto) {
    if (isOnline(p.world, p.id)) p.again(seconds, deadlineOf(name));
  });
  due(deadlineOf(name), [handler, isMeant](Player& p, auto) {
    if (isOnline(p.world, p.id) && isMeant(p)) handler(p);
  });
}

}  // namespace

void habit(const std::string& name, double seconds, std::function<void(Player&)> handler) {
  addHabit(name, seconds, std::move(handler), [](const Player&) { return true; });
}

void serverHabit(const std::string& name, double seconds, std::function<void(World&)> handler) {
  const auto isFirst = [](const Player& p) { return p.world.online.begin()->first == p.id; };
  addHabit(name, seconds, [handler](Player& human) { handler(human.world); }, isFirst);
}

double replyDelay() { return double(random(3, 10)); }

}  // namespace server
