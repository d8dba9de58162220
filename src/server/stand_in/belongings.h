#pragma once
#include "server/dice.h"
#include "server/player.h"

namespace server {

// Gives a stand-in the base and the forces that go with its level, also after that has risen.
void furnishBasics(Player& standIn, Dice& dice);
// Notes what it has now, which it gets back each midnight.
void noteBelongings(Player& standIn);
// The power of the best troop, and that of all together, with the injured.
struct Strength {
  double troop = 0, power = 0;
};
Strength strengthOf(const State& role);
// Gives it the units of a new week, in good or bad form, and about so much strength at least.
void rearm(Player& standIn, const Strength& least, Dice& dice);
// Notes how far the players have come, for growUp().
void followPlayers(World& world, std::int64_t nights);
// Each night it goes with the weeks and with the best players, but loses nothing when they do.
void growUp(Player& standIn);

}  // namespace server
