#pragma once
#include <vector>

#include "engine/box.h"
#include "kite/manager/build/timed_work.h"

namespace kite {

// A row for something that takes time: how far it is, and what can be done about it.
struct TimedRow {
  Timer timer;
  std::string asker;             // name of the question before it is ended for gold
  std::string cancelAsker = {};  // and before it is canceled; none: not from here
  engine::NodeRef left = {};
  std::string title = {};                                                // with color codes
  std::vector<Offer> offers = {Offer::Free, Offer::Items, Offer::Gold};  // the first that holds
  bool waits = false;                                                    // behind another one
};
engine::NodeRef timedRow(TimedRow row);

// How far it is, with the time that is left before `suffix`. `tick` keeps buttons in step with it.
engine::NodeRef timerBar(const Timer& timer, std::function<void()> tick, std::string suffix = {},
                         float height = 22);

}  // namespace kite
