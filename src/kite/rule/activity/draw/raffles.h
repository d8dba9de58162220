#pragma once
#include "kite/rule/activity/descriptor.h"

// Raffles: goals pay a ticket, a ticket is good for one entry, and the prize grows with the entries
// of all players. Another one takes these parts, raffleView() for its page and raffleRules() for
// the server:
//
//   const ActivityRow harvest({.id = 12186, .period = Period::Whole,
//                              .parts = raffleParts("activity_2000", {.counts = ...})});
namespace kite::activity {

constexpr std::int32_t raffleRow = 99;  // its claim is the entry; `value1` names the winner
constexpr int enteredIn = 1, raffleGoldIn = 2, entriesIn = 3;

std::vector<Part> raffleParts(const std::string& tab, Goals goals);
bool isRaffle(const Activity& activity);

// The prize that so many entries have reached, from 1; 0: there are too few for the first.
int prizeReached(const ActivityState& state, std::int64_t entries);
ItemCount rafflePrize(const ActivityState& state, int number);
// How far a bar with a fifth for each prize is filled. The last one fills it whole.
double raffleProgress(const ActivityState& state, std::int64_t entries);
bool canEnter(const ActivityState& state);
// The best box of the box raffle that so much gold has earned; 0: none yet.
int boxReached(const ActivityState& state, std::int64_t gold);
// Whether the player can enter the box raffle, which costs nothing.
bool canEnterForBox(const ActivityState& state);

}  // namespace kite::activity
