/*
 * Compares pairs of timings instead of setting limits in seconds. Three pairs do the same work in
 * a world of one role and in one of 2,000; another sets the list of events against a purchase, and
 * the last sets the second after midnight against a minute at noon. The worlds are filled before
 * the timed loops, so only the work itself is measured.
 */
#include <gtest/gtest.h>

#include <ctime>

#include "bars.h"
#include "kite/message/activity/activity.h"
#include "kite/message/service/cheat.h"
#include "kite/rule/bag/item.h"
#include "server/bag/bag.h"
#include "server/login/beginner.h"
#include "server/phone.h"
#include "server/stand_ins.h"

// A request pays only for what it touches, however large the world is.
namespace {

using namespace server;

// A record type of this benchmark's own, so the world holds exactly as many of them as the crowd
// adds.
struct Convoy {
  std::int64_t id = 0;
  std::int64_t tile = 0;
  std::vector<WeaponRecord> units = {{1, 100}, {2, 100}, {3, 100}};
};

// So many roles, each with a deadline and a record. The first is Anna.
struct Crowd {
  // Must stay above anna, who is built from it and has to be destroyed before it.
  LocalServer server;
  Phone anna{server, "anna"};

  explicit Crowd(std::int64_t roles) {
    server->change([&](World& world) {
      // The ids run on from Anna's, so the count includes her: with roles = 1 the loop runs for
      // her alone. She keeps the role she has, while the others start from a copy of beginner.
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
// Real time, because the processor time of this thread would leave out what it spends waiting for
// an answer.
BENCHMARK_CAPTURE(worldRequest, 1, 1)->UseRealTime();
BENCHMARK_CAPTURE(worldRequest, 2000, 2000)->UseRealTime();
const NoSlower request("A request among 2,000 roles", "worldRequest/2000", "1 role",
                       "worldRequest/1", 2);

void worldSave(benchmark::State& state, std::int64_t roles) {
  Crowd crowd(roles);
  // Counts up, so every round leaves a role that differs from the one before.
  for (auto _ : state) crowd.server.change(crowd.anna.id, [](Player& p) { ++p.role.tie; });
}
BENCHMARK_CAPTURE(worldSave, 1, 1)->UseRealTime();
BENCHMARK_CAPTURE(worldSave, 2000, 2000)->UseRealTime();
const NoSlower save("A save among 2,000 roles", "worldSave/2000", "1 role", "worldSave/1", 2);

void worldRecord(benchmark::State& state, std::int64_t roles) {
  Crowd crowd(roles);
  // The same record at either size; only the number of its neighbours differs.
  for (auto _ : state)
    crowd.server->change([](World& world) { ++world.all<Convoy>().change(1).tile; });
}
BENCHMARK_CAPTURE(worldRecord, 1, 1)->UseRealTime();
BENCHMARK_CAPTURE(worldRecord, 2000, 2000)->UseRealTime();
const NoSlower record("A change of one record of 2,000", "worldRecord/2000", "1 record",
                      "worldRecord/1", 2);

// What every client asks for at each login, among all stand-ins, against a purchase.
template <class Request>
void askInTown(benchmark::State& state, const Request& request) {
  LocalServer server;
  Phone anna(server, "anna");
  server->change(populate);
  server.change(anna.id, [](Player& p) { p.role.dengJi = 60; });
  for (auto _ : state) anna.ask(request);
}
BENCHMARK_CAPTURE(askInTown, events, ActStateListReq{})->UseRealTime();
BENCHMARK_CAPTURE(askInTown, purchase, CheatReq{"chongZhi 6"})->UseRealTime();
const NoSlower events("The list of all events", "askInTown/events", "a purchase",
                      "askInTown/purchase", 5);

// A minute of the server's work among all stand-ins, from this second of the day on.
enum class Measured { WholeMinute, LongestSecond };
// Each round moves on to the given second of the next day and then times sixty steps of one
// second. The work is taken as processor time of the whole process, so waiting doesn't count.
void worldMinute(benchmark::State& state, double begins, Measured measured) {
  LocalServer server;
  const Phone anna(server, "anna");
  server->change(populate);
  const auto workOfSecond = [&] {
    const auto before = std::clock();
    server.pass(1);
    return double(std::clock() - before) / CLOCKS_PER_SEC;
  };
  server.change(anna.id, [](Player& p) { p.role.dengJi = 80; });
  for (auto _ : state) {
    server.change(anna.id, [](Player& p) { ++p.role.dengJi; });  // the stand-ins keep up
    // Goes to 100 seconds before the moment, and the 99 steps below end one second before it. For
    // midnight that is 23:58:20, then 23:59:59, so the first measured second is the one in which
    // the day changes.
    server.pass(timeOn(dayOf(server.clock.seconds()) + 1, begins - 100) - server.clock.seconds());
    for (int second = 1; second < 100; ++second) server.pass(1);  // what the day before has left
    double whole = 0, longest = 0;
    for (int second = 0; second < 60; ++second) {
      const double work = workOfSecond();
      whole += work;
      longest = std::max(longest, work);
    }
    // Only the sixty measured seconds are reported; the jump and the 99 steps before them are left
    // out.
    state.SetIterationTime(measured == Measured::WholeMinute ? whole : longest);
  }
}
BENCHMARK_CAPTURE(worldMinute, afterMidnight, 0, Measured::LongestSecond)
    ->UseManualTime()
    ->Iterations(5);
BENCHMARK_CAPTURE(worldMinute, atNoon, secondsOfDay / 2, Measured::WholeMinute)
    ->UseManualTime()
    ->Iterations(5);
// One single second is held against a whole minute here, so the work of a new day may be far
// heavier than that of a usual second.
const NoSlower midnight("The longest second after midnight", "worldMinute/afterMidnight",
                        "a minute at noon", "worldMinute/atNoon", 3);

}  // namespace
