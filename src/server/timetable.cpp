/*
 * Turns real seconds into the calendar's clock seconds and back, and counts whole turns from an
 * event's first start to find its next run.
 */
#include "server/timetable.h"

#include "server/days.h"

namespace server {
using namespace kite;

double clockTime(double seconds) { return dayOf(seconds) * secondsOfDay + timeOfDay(seconds); }

double realTime(double clockSeconds) { return timeOn(0, clockSeconds); }

std::optional<double> nextRun(const CalendarCfg& event, double opening, double notBefore,
                              double now) {
  if (event.byHand) return {};
  auto firstDay = std::int32_t(opening / secondsOfDay);
  // Goes back to weekday 1, from which weekly events count their day.
  if (event.weekly) firstDay -= weekdayOf(firstDay) - 1;
  const double first = (firstDay + event.day) * secondsOfDay + double(event.start);
  const double turn = double(event.turn);
  // With first 0, turn 10, length 2, notBefore 1 and now 12 this is max(0, 1, 2) = 2: a run that
  // ends exactly at now is over.
  const double turns = std::max({0.0, std::ceil((notBefore - first) / turn),
                                 std::floor((now - first - double(event.length())) / turn) + 1});
  if (event.once && turns > 0) return {};
  return first + turns * turn;
}

}  // namespace server
