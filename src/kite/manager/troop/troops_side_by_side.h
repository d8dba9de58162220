#pragma once
#include <span>

#include "kite/manager/troop/troop_manager.h"
#include "kite/message/corps/war.h"

namespace kite {

// What all troops but the one of this number hold, where a player sets several for the same war.
// Numbers count from 1.
Committed committedBeside(std::span<const CorpsWarTroop> troops, int number);

}  // namespace kite
