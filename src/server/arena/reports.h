#pragma once
#include "kite/message/arena/arena.h"
#include "server/duel.h"

// The battles of the arena and of fair play, and their reports. Neither costs units or ammunition.
namespace server {

// One side of such a battle. Officers and carrier are looked up in `role`; a robot has none.
struct Contestant {
  Troop troop;
  const State* role = nullptr;
  kite::KeyInt64 ammo = {};
  std::int32_t robotLevel = 0;
};
// A stored troop keeps its units even if they are lost elsewhere, but not its ammunition.
Contestant contestantOf(const State& role, const kite::WeaponFormation& lineUp);

struct BoutTerms {
  kite::ArenaReadType readType = kite::ArenaReport;
  bool isPublic = false;                    // it goes on the top-ten list
  std::vector<kite::ItemCount> prize = {};  // the attacker's, for a win
};
// Fights, gives the prize, files a report for each human side and sends them their lists. The
// result is the attacker's.
kite::FightResV2 fightBout(World& world, const Contestant& attacker, const Contestant& defender,
                           const BoutTerms& terms);

}  // namespace server
