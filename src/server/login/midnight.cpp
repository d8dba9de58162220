#include "server/login/midnight.h"

#include <ctime>

#include "kite/message/role/role.h"
#include "server/answer.h"
#include "server/days.h"
#include "server/servers.h"

// The hours and days that players hear of.
namespace server {
namespace {

std::tm localTime(double seconds) {
  const auto time = std::time_t(seconds);
  return *std::localtime(&time);
}

void awaitHour(Player& p) {
  const std::tm now = localTime(p.world.now);
  p.again(3600 - now.tm_min * 60 - now.tm_sec, "hour");
}

struct LatestDay {  // of a player, or of the world
  std::int32_t day = 0;
};

void awaitDay(Player& p) {
  p.get<LatestDay>().day = dayOf(p.world);
  p.later(timeOn(dayOf(p.world) + 1) - p.world.now, "midnight");
}

const Feature hoursAndDays([] {
  // Midnight is told by the day, which a phone that slept through it hears of as well.
  due("hour", [](Player& p, auto) {
    if (const auto hour = localTime(p.world.now).tm_hour; hour != 0)
      p.push(TimeTriggerNotify{hour});
    awaitHour(p);
  });
  // Features reset their daily counters here as well, be it late, when the server was stopped.
  // "dayOver" comes just before, with the number of the day that has ended.
  due("day", [](Player& p, auto) {
    p.push(TimeTriggerNotify{0});
    awaitDay(p);
  });
  // The clocks may have been changed since, so that this is no new day yet.
  due("midnight", [](Player& p, auto) {
    const auto last = p.read<LatestDay>().day;
    if (last >= dayOf(p.world)) return awaitDay(p);
    p.later(0, "dayOver", last);
    p.later(0, "day");
  });
});

}  // namespace

void startClock(Player& p) {
  awaitHour(p);
  awaitDay(p);
}

bool hasNewDay(const World& world) { return dayOf(world) > world.read<LatestDay>().day; }

void endDay(World& world) {
  world.shared.get<LatestDay>().day = dayOf(world);
  for (const RoleId id : humansIn(world)) {
    Player p(world, id);
    const auto midnight = world.deadlines.when(id, "midnight", 0);
    // It is missing if a mistake in a feature ended the day before too early.
    const bool isAhead = !midnight || *midnight > world.now;
    if (isAhead && p.read<LatestDay>().day < dayOf(world)) p.later(0, "midnight");
  }
}

}  // namespace server
