#pragma once
#include <functional>
#include <source_location>

#include "kite/rule/deed.h"
#include "server/days.h"
#include "server/player.h"

// Counts what players do. Features report with did(); tasks and activities ask with counted(), and
// tell their progress from afterChange(). Nobody subscribes.
namespace server {

using Tally = std::map<std::string, std::map<std::int32_t, std::int64_t>>;  // by deed and subject

struct Deeds {
  Tally totals;
  std::int32_t day = 0;  // of the last deed; earlier days are kept apart, since they never change
  Tally ofDay;
};

constexpr std::int32_t rememberedDays = 35;

// From the first to the last, both included, as dayOf() numbers them.
struct Days {
  std::int32_t first = 0, last = INT32_MAX;
};
constexpr Days ever;
inline Days today(const World& world) { return {dayOf(world), dayOf(world)}; }
inline Days since(double seconds) { return {dayOf(seconds)}; }

void did(Player& p, kite::DeedName deed, std::int64_t amount = 1, std::int32_t subject = 0);
// To count from some moment within a day, note the total of that moment and subtract it.
std::int64_t counted(const State& role, const kite::Measure& measure, Days days = ever);
std::int64_t counted(const State& role, kite::DeedName deed, Days days = ever);  // any subject

// For what is not reported but read from the state, such as a level.
using StateMeasure = std::function<std::int64_t(const State& role, std::int32_t subject)>;
void measures(kite::DeedName name, StateMeasure read,
              std::source_location where = std::source_location::current());
bool isReadFromState(kite::DeedName name);

}  // namespace server
