#pragma once
#include "kite/game/game.h"

namespace app {

// Creates the services of the kit, then every manager that has a ManagerRow.
void addManagers(kite::Game& game);

}  // namespace app
