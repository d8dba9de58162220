#include "server/timetable.h"

#include "server/days.h"

namespace server {
namespace {

using namespace kite;

constexpr double longestRound = 35 * secondsOfDay;

struct Wheel {
  double round = 0;   // how long it takes to come round
  double offset = 0;  // where on it the event's turn begins
};

// Deals the events of the lane to as few tracks as let each of them come round in time.
Wheel wheelOf(const CalendarCfg& event) {
  if (event.lane.empty()) return {double(event.turnLength())};
  std::vector<const CalendarCfg*> lane;
  for (const auto& row : config<CalendarCfg>())
    if (row.lane == event.lane) lane.push_back(&row);
  std::ranges::sort(lane, {}, &CalendarCfg::id);
  for (std::size_t count = 1;; ++count) {
    std::vector<double> tracks(count);
    const double* own = nullptr;
    double offset = 0;
    for (const auto* row : lane) {
      double& shortest = *std::ranges::min_element(tracks);
      if (row->id == event.id) own = &shortest, offset = shortest;
      shortest += double(row->turnLength());
    }
    if (std::ranges::max(tracks) <= longestRound || count >= lane.size())
      return {own ? *own : 0, offset};
  }
}

}  // namespace

double clockTime(double seconds) { return dayOf(seconds) * secondsOfDay + timeOfDay(seconds); }

double realTime(double clockSeconds) { return timeOn(0, clockSeconds); }

std::optional<double> nextRun(const CalendarCfg& event, double opening, double notBefore,
                              double now) {
  auto firstDay = std::int32_t(opening / secondsOfDay);
  if (event.weekly) firstDay -= weekdayOf(firstDay) - 1;
  const auto [round, offset] = wheelOf(event);
  if (round <= 0) return {};
  const double first = firstDay * secondsOfDay + offset + double(event.start);
  const double rounds = std::max({0.0, std::ceil((notBefore - first) / round),
                                  std::floor((now - first - double(event.length())) / round) + 1});
  if (event.once && rounds > 0) return {};
  return first + rounds * round;
}

}  // namespace server
