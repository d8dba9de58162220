#pragma once
#include "server/activity/run.h"

namespace server {

// For ActivityRules::update. Puts the monsters of the activity's table near the player's base, anew
// at each full hour. The run counts those that were beaten as own("kills").
void bringWave(Run& run);

}  // namespace server
