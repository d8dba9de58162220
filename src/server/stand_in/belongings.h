#pragma once
#include "server/dice.h"
#include "server/player.h"

namespace server {

// Gives a stand-in the base and the forces that go with its level, also after that has risen.
void furnishBasics(Player& standIn, Dice& dice);
// Notes what it has now, which it gets back each midnight.
void noteBelongings(Player& standIn);
// Raises its level if it has fallen behind the strongest player.
void growUp(Player& standIn);

}  // namespace server
