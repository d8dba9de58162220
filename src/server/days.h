#pragma once
#include <cstdint>

// Days and hours in the machine's local time.
namespace server {

constexpr double secondsOfHour = 3600, secondsOfDay = 86400;

// The number of the day of a time; day 0 is 1 January 1970.
std::int32_t dayOf(double seconds);
// When the clocks show this time on that day: timeOn(dayOf(now) + 1) is the next midnight.
double timeOn(std::int32_t day, double secondsAfterMidnight = 0);
// What the clocks show at a time, in seconds after midnight.
double timeOfDay(double seconds);
constexpr std::int32_t weekdayOf(std::int32_t day) { return (day + 3) % 7 + 1; }  // 1: Monday
// The day of this week's Monday.
inline std::int32_t weekOf(double seconds) {
  return dayOf(seconds) - weekdayOf(dayOf(seconds)) + 1;
}

}  // namespace server
