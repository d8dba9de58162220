#include "server/days.h"

#include <cmath>
#include <ctime>

namespace server {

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
  const double exact = wanted - (onClocks(guess) - guess);
  // The hour that is skipped when the clocks go forward never comes: take the time after it.
  return onClocks(exact) < wanted ? guess : exact;
}

}  // namespace server
