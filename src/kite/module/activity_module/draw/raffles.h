#pragma once
#include "kite/module/activity_module/view.h"

namespace kite::activity {

// The prize that the entries have reached, the winner, the text of `note`, and the way to enter.
// Raffles with a row of all prizes have the other one.
OwnView raffleView(const std::string& note);
OwnView prizeLadderView();

}  // namespace kite::activity
