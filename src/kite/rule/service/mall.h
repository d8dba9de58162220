#pragma once
#include "kite/rule/need.h"

namespace kite {

// The gold for which the mall sells all that is short; none when it lacks one of them.
std::optional<std::int64_t> mallPrice(const Needs& missing);

}  // namespace kite
