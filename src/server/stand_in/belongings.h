#pragma once
#include "server/dice.h"
#include "server/player.h"

namespace server {

// Gives a new stand-in the base and the forces that go with its level.
void furnishBasics(Player& standIn, Dice& dice);
// Notes what it has now, which it gets back each midnight.
void noteBelongings(Player& standIn);

}  // namespace server
