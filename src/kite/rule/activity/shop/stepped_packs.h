#pragma once
#include "kite/rule/activity/descriptor.h"

namespace kite::activity {

// Packs that hold more and cost more with each purchase. The `value` of their rows is the present
// step, counted from 1; on the server, showPackSteps() writes it.
Offers steppedPacks(Offers offers);

}  // namespace kite::activity
