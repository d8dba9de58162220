#pragma once
#include "server/army_war/battles.h"

// What the army war pays.
namespace server {

void beginBets(World& world, const Battle& battle);  // the stand-ins place theirs
void payBattle(World& world, const Battle& battle);
void paySelection(World& world);
void settleArmyWar(World& world);
void payUnclaimed(World& world);  // the run has ended

}  // namespace server
