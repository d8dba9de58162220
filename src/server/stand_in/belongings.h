#pragma once
#include "server/dice.h"
#include "server/player.h"

namespace server {

// Gives a stand-in the base and the forces that go with its level, also after that has risen.
void furnishBasics(Player& standIn, Dice& dice);
// Notes what it has now, which it gets back each midnight.
void noteBelongings(Player& standIn);
// Raises the levels of those among the next `count` who have fallen behind the strongest player.
// Returns whether others come after them.
bool growUp(World& world, int first, int count);

}  // namespace server
