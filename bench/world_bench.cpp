#include <gtest/gtest.h>

#include "bars.h"
#include "kite/message/service/cheat.h"
#include "kite/rule/bag/item.h"
#include "server/bag/bag.h"
#include "server/login/beginner.h"
#include "server/phone.h"
#include "server/stand_ins.h"

// A request pays only for what it touches, however large the world is.
namespace {

using namespace server;

struct Convoy {
  std::int64_t id = 0;
  std::int64_t tile = 0;
  std::vector<WeaponRecord> units = {{1, 100}, {2, 100}, {3, 100}};
};

// So many roles, each with a deadline and a record. The first is Anna.
struct Crowd {
  LocalServer server;
  Phone anna{server, "anna"};

  explicit Crowd(std::int64_t roles) {
    server->change([&](World& world) {
      for (RoleId id = anna.id; id < anna.id + roles; ++id) {
        world.addRole(id);
        Player p(world, id);
        if (id != anna.id) p.role = beginner;
        give(p, 24000001, 1);
        p.later(1e6, "crowd");
        world.all<Convoy>().add();
      }
    });
  }
};

// Over the socket, with a change that is saved.
void worldRequest(benchmark::State& state, std::int64_t roles) {
  Crowd crowd(roles);
  for (auto _ : state) crowd.anna.ask(CheatReq{"chongZhi 6"});
}
BENCHMARK_CAPTURE(worldRequest, 1, 1)->UseRealTime();
BENCHMARK_CAPTURE(worldRequest, 2000, 2000)->UseRealTime();
const NoSlower request("A request among 2,000 roles", "worldRequest/2000", "1 role",
                       "worldRequest/1", 2);

void worldSave(benchmark::State& state, std::int64_t roles) {
  Crowd crowd(roles);
  for (auto _ : state) crowd.server.change(crowd.anna.id, [](Player& p) { ++p.role.tie; });
}
BENCHMARK_CAPTURE(worldSave, 1, 1)->UseRealTime();
BENCHMARK_CAPTURE(worldSave, 2000, 2000)->UseRealTime();
const NoSlower save("A save among 2,000 roles", "worldSave/2000", "1 role", "worldSave/1", 2);

void worldRecord(benchmark::State& state, std::int64_t roles) {
  Crowd crowd(roles);
  for (auto _ : state)
    crowd.server->change([](World& world) { ++world.all<Convoy>().change(1).tile; });
}
BENCHMARK_CAPTURE(worldRecord, 1, 1)->UseRealTime();
BENCHMARK_CAPTURE(worldRecord, 2000, 2000)->UseRealTime();
const NoSlower record("A change of one record of 2,000", "worldRecord/2000", "1 record",
                      "worldRecord/1", 2);

// A minute of the server that begins at this second of the day, among all stand-ins.
void worldMinute(benchmark::State& state, double begins) {
  LocalServer server;
  const Phone anna(server, "anna");
  server->change(populate);
  const auto passSeconds = [&](int count) {
    for (; count > 0; --count) server.pass(1);
  };
  for (auto _ : state) {
    state.PauseTiming();
    server.pass(timeOn(dayOf(server.clock.seconds()) + 1, begins - 100) - server.clock.seconds());
    passSeconds(99);  // what the day before has left to do
    state.ResumeTiming();
    passSeconds(60);
  }
}
BENCHMARK_CAPTURE(worldMinute, atMidnight, 0)->UseRealTime();
BENCHMARK_CAPTURE(worldMinute, atNoon, secondsOfDay / 2)->UseRealTime();
const NoSlower midnight("The minute after midnight with 240 stand-ins", "worldMinute/atMidnight",
                        "a minute at noon", "worldMinute/atNoon", 2);

}  // namespace
