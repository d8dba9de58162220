#pragma once
#include "kite/rule/activity/state.h"

namespace kite::activity {

constexpr std::int32_t refitCards = 12077, supplyCards = 12105;

// Cards 1 to 20 have a detail row each once they are turned: `status` is the item and `value` the
// amount. In the detail that follows a draw, `value1` marks those that it has turned.
constexpr int flopCards = 20;

}  // namespace kite::activity
