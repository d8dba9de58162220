#pragma once
#include <cstdint>

// Days and hours in the machine's local time.
namespace server {

class World;

constexpr double secondsOfHour = 3600, secondsOfDay = 86400;

// The number of the day of a time; day 0 is 1 January 1970.
std::int32_t dayOf(double seconds);
// When the clocks show this time on that day: timeOn(dayOf(now) + 1) is the next midnight.
double timeOn(std::int32_t day, double secondsAfterMidnight = 0);
// What the clocks show at a time, in seconds after midnight.
double timeOfDay(double seconds);
constexpr std::int32_t weekdayOf(std::int32_t day) { return (day + 3) % 7 + 1; }  // 1: Monday
constexpr std::int32_t mondayBefore(std::int32_t day) { return day - weekdayOf(day) + 1; }
// The day of this week's Monday.
inline std::int32_t weekOf(double seconds) { return mondayBefore(dayOf(seconds)); }

// What day it is for everything that is new each day or week, and the hour, counted since 1970.
// Unlike the clocks these never go back, so that a journey west, or a change of the device's time
// zone, brings no day a second time.
std::int64_t hourOf(const World& world);
inline std::int32_t dayOf(const World& world) { return std::int32_t(hourOf(world) / 24); }
inline std::int32_t weekOf(const World& world) { return mondayBefore(dayOf(world)); }
void noteHour(World& world);  // for the server, before each request

}  // namespace server
