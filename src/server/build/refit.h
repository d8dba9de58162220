#pragma once
#include "kite/rule/build/refit.h"
#include "server/player.h"

namespace server {

struct RemodelSkills {
  kite::RemodelLevels levels;
};

// Refuses unless the player may activate the unit in the refit plant or its remodel hall.
void checkRefitActivation(Player& p, std::int32_t building, std::int32_t unit);

}  // namespace server
