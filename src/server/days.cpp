/*
 * Turns moments into local days and hours and back, by way of onClocks, which adds the zone's
 * offset at that moment. For a World the hour is the larger of the clock's and the stored
 * LatestHour, which noteHour raises. An AsOf replaces both the time and that hour while it lives,
 * then restores them.
 */
#include "server/days.h"

#include <cmath>
#include <ctime>

#include "server/as_of.h"

namespace server {

struct LatestHour {
  std::int64_t number = 0;
};

// Seconds since 1970 as the local clocks count them.
static double onClocks(double seconds) {
  const auto time = std::time_t(seconds);
  std::tm local{};
  localtime_r(&time, &local);
  return seconds + double(local.tm_gmtoff);
}

std::int32_t dayOf(double seconds) {
  return std::int32_t(std::floor(onClocks(seconds) / secondsOfDay));
}

double timeOfDay(double seconds) { return onClocks(seconds) - dayOf(seconds) * secondsOfDay; }

double timeOn(std::int32_t day, double secondsAfterMidnight) {
  const double wanted = day * secondsOfDay + secondsAfterMidnight;
  const double guess = wanted - (onClocks(wanted) - wanted);
  // The first offset was read at the wrong moment, so it is read again at the guess. At a steady
  // UTC+1, midnight of day 1 is wanted as 86400, and both steps give 82800.
  const double exact = wanted - (onClocks(guess) - guess);
  // The hour that is skipped when the clocks go forward never comes: take the time after it.
  return onClocks(exact) < wanted ? guess : exact;
}

static std::int64_t hourOnClocks(double seconds) {
  return std::int64_t(std::floor(onClocks(seconds) / secondsOfHour));
}

std::int64_t hourOf(const World& world) {
  return std::max(world.read<LatestHour>().number, hourOnClocks(world.now));
}

void noteHour(World& world) {
  if (const auto hour = hourOf(world); hour > world.read<LatestHour>().number)
    world.shared.get<LatestHour>().number = hour;
}

AsOf::AsOf(World& world, double time)
    : _world(world), _now(world.now), _hour(world.read<LatestHour>().number) {
  world.now = time;
  // Set directly, since noteHour would never lower it for an earlier time.
  world.shared.get<LatestHour>().number = hourOnClocks(time);
}

AsOf::~AsOf() {
  _world.now = _now;
  _world.shared.get<LatestHour>().number = _hour;
}

}  // namespace server
