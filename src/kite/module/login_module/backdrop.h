#pragma once
#include "engine/box.h"

namespace kite {

// The fleet at evening, behind the screens before the game: login, loading, the first name.
engine::NodeRef fleetAtEvening();

}  // namespace kite
