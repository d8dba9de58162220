#pragma once
#include "kite/message/arena/arena.h"
#include "server/arena/reports.h"
#include "server/board.h"

// The arena's ladder of robots, stand-ins and players. A player joins at the bottom, and whoever
// beats somebody above swaps ranks with them.
namespace server {

Board arenaLadder(const World& world);                    // its scores are 0
std::int32_t arenaRankOf(const World& world, RoleId id);  // 0: has not joined
void joinArena(Player& p);

// The one that the player has placed, or else the strongest, also while its units are away.
kite::WeaponFormation arenaLineUp(const State& role);
struct ArenaFormation {
  kite::WeaponFormation lineUp;
};

kite::ArenaRankEntry arenaEntry(const World& world, RoleId id);
// The player's own rank and those that may be challenged from there, the best first.
std::vector<std::int32_t> ranksInReach(std::int32_t own, std::int32_t lowest);

// Sends the ladder as it looks from the player's rank.
void tellLadder(World& world, RoleId id);

// Fights without checking or charging anything.
kite::FightResV2 fightForRank(World& world, RoleId challenger, RoleId defender);

}  // namespace server
