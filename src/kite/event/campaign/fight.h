#pragma once
#include <cstdint>
#include <vector>

#include "kite/message/campaign/fight.h"
#include "kite/message/troop/formation.h"

namespace kite {

// Plays a fight, then tells what came of it.
struct FightMod {
  std::int32_t chapterId = 0;
  std::int32_t zhanyiId = 0;
  FightResV2 data;
  bool isReport = false;      // a replay of an earlier fight
  std::int32_t fromType = 0;  // 1: the arena
  bool isFairPlay = false;    // all players have the same units and officers
  std::int32_t ownSide = AttackingSide;
};

// Lies over FightMod, and closes with it.
struct FightResultMod {
  FightResV2 data;
  bool isReport = false;
  bool missedTerms = false;  // won in the fog, but not so that it gives its star
  bool isFairPlay = false;
  std::int32_t ownSide = AttackingSide;
};

// Fights a battle that was won before again and again, without showing it.
struct SweepMod {
  std::int32_t zyId = 0;
  std::int32_t chapterId = 0;
  std::int32_t id = 0;
  bool isJinbiReapir = false;
  WeaponFormation troop;
};

namespace EventName {

// When the player has seen the result. The channel is the battle.
struct BATTLE_PASS {
  std::int32_t starNum;
};
struct UPDATE_BATTLE_FOGGYSTAR {
  std::int32_t starNum;
};

struct SKILL_XINPIAN_TIPS {
  std::int32_t index;  // the chip for skills that a fight has brought
};

struct CLOSE_FIGHT_RESULT {
  std::int32_t result;
};

}  // namespace EventName
}  // namespace kite
