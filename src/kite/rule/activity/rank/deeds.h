#pragma once
#include "kite/rule/deed.h"

namespace kite::Deed {

constexpr DeedName CorpsWarFought = "CorpsWarFought";  // wars in which the player took part
constexpr DeedName BuildingLevels = "BuildingLevels";  // read from the state: of all together

}  // namespace kite::Deed
