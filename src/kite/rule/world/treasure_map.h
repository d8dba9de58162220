#pragma once
#include "kite/rule/deed.h"

namespace kite::Deed {
constexpr DeedName TreasureFound = "TreasureFound";  // by a treasure map
}  // namespace kite::Deed
