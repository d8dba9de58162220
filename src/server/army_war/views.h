#pragma once
#include "server/army_war/battles.h"

// What players are shown of the battles.
namespace server {

void tellBattle(World& world, const Battle& battle);  // to whoever has it on view

}  // namespace server
