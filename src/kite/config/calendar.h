#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/config/table_check.h"

namespace kite {

// When a war, a season or an activity runs on the local server. Each feature has a file in
// res/config/CalendarCfg. Every row stands by itself: one more event moves no other.
struct CalendarCfg {
  struct Step {
    std::int32_t state = 1;  // from 1; the feature says what it means
    std::int64_t seconds = 0;
    std::int32_t sub = 0;
  };
  std::int32_t id = 0;          // an activity has its own id; wars and seasons have one below 1000
  std::string name;             // for the command "stage"
  std::vector<Step> stages;     // of one run; none: it is always on, in state 1
  std::int32_t day = 0;         // of its first run; the day on which the server first started is 0
  std::int64_t start = 0;       // when that run begins, in seconds after midnight
  std::int64_t turn = 3024000;  // seconds from the start of one run to the next: five weeks
  std::int32_t weekly = 0;      // 1: day 0 is the Monday of the server's first week
  std::int32_t once = 0;        // 1: it has only its first run
  std::int32_t byHand = 0;      // 1: it begins only by the command "stage"

  std::int64_t length() const {
    std::int64_t sum = 0;
    for (const Step& step : stages) sum += step.seconds;
    return sum;
  }

  void check(TableCheck& check) const {
    for (const Step& step : stages)
      check.that(step.state > 0 && step.seconds > 0, "a stage has no state or no length");
    check.that(day >= 0 && start >= 0 && start < 86400, "its first run begins at no time of a day");
    check.that(length() <= turn, "the next run begins before this one has ended");
  }
};

}  // namespace kite
