#pragma once
#include "kite/game/game.h"

namespace app {

// Every manager, in the order in which they are made and hear messages.
void addManagers(kite::Game& game);

}  // namespace app
