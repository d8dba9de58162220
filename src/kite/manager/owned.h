#pragma once
#include "kite/rule/need.h"

namespace kite {

// What the player has of anything that a step can ask for: missing(step.needs, ownedAmount).
std::int64_t ownedAmount(NeedKind kind, std::int32_t id);

}  // namespace kite
