#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "kite/config/table_check.h"

namespace kite {

// When a war, a season or an activity runs on the local server. All times are seconds, counted from
// the midnight before the server first started. Each feature has a file in res/config/CalendarCfg.
struct CalendarCfg {
  struct Step {
    std::int32_t state = 1;  // from 1; the feature says what it means
    std::int64_t seconds = 0;
    std::int32_t sub = 0;
  };
  std::int32_t id = 0;       // an activity has its own id; wars and seasons have one below 1000
  std::string name;          // for the command "stage"
  std::vector<Step> stages;  // of one run; none: it is always on, in state 1
  // The events of a lane take turns, by rising id. A lane that would need more than five weeks for
  // one round runs several events side by side. Without a lane, an event repeats after each turn.
  std::string lane;
  std::int64_t turn = 0;    // how long its turn takes; 0: until its last stage ends
  std::int64_t start = 0;   // from the beginning of its turn to its first stage
  std::int32_t weekly = 0;  // 1: times count from the Monday of the server's first week
  std::int32_t once = 0;    // 1: it has only its first run

  std::int64_t length() const {
    std::int64_t sum = 0;
    for (const Step& step : stages) sum += step.seconds;
    return sum;
  }
  std::int64_t turnLength() const { return turn > 0 ? turn : start + length(); }

  void check(TableCheck& check) const {
    for (const Step& step : stages)
      check.that(step.state > 0 && step.seconds > 0, "a stage has no state or no length");
    check.that(start >= 0 && length() <= turnLength(), "a run is longer than its turn");
    check.that(lane.empty() || (!stages.empty() && !once && !weekly), "it can't take turns");
    check.that(lane.empty() || start + length() <= turnLength(), "it runs into the next turn");
  }
};

}  // namespace kite
