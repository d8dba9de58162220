#pragma once
#include <optional>

#include "kite/config/calendar.h"

namespace server {

// The calendar counts seconds as the local clocks show them, so that 20:00 stays 20:00 all year.
double clockTime(double seconds);
double realTime(double clockSeconds);

// When the first regular run of an event begins that starts at or after `notBefore` and has not
// ended by `now`. All times are clock times. Nothing when no run is to come.
std::optional<double> nextRun(const kite::CalendarCfg& event, double opening, double notBefore,
                              double now);

}  // namespace server
