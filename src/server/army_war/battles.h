#pragma once
#include "server/army_war/squads.h"
#include "server/tournament.h"

// The battles of the army war. They are fought one after the other while their stage lasts.
namespace server {

struct BattleNote {
  double time = 0;                          // of the battle, or when it is expected
  std::vector<std::int32_t> first, second;  // the numbers of the troops, by slot
};
// One table of battles: a server's in the selection, a segment's in the score rounds and finals.
struct ArmyWarCup {
  std::int64_t id = 0;
  std::int32_t segment = 0;
  Tournament cup;
  std::map<std::int32_t, BattleNote> notes;  // by match
};

// The number of a cup begins with its ArmyWarBattleType, and that of a battle with its cup.
constexpr std::int64_t cupId(std::int32_t type, std::int32_t part) {
  return (type + 1) * 100LL + part;
}
const ArmyWarCup* cupOf(const World& world, std::int32_t type, std::int32_t part);

struct Battle {
  static constexpr std::int64_t ofOneCup = 1000;
  const ArmyWarCup* cup = nullptr;
  const Match* match = nullptr;

  std::int64_t id() const { return cup->id * ofOneCup + match->id; }
  std::int32_t type() const { return std::int32_t(cup->id / 100 - 1); }
  bool isDecided() const { return match->winner != 0; }
  // When a bet can be placed on it.
  bool isOpenForBets() const {
    return type() == FinalsBattle && !isDecided() && match->second != 0;
  }
};
Battle battleWith(const World& world, std::int64_t id);  // refuses an unknown one
const Match* findMatch(const Tournament& cup, std::int32_t id);

// Squads, the best first, as far as it is known by now.
std::vector<std::int64_t> serverOrder(const World& world, std::int32_t server);
std::vector<std::int64_t> segmentOrder(const World& world, std::int32_t segment);
std::vector<std::int64_t> finalsOrder(const World& world, std::int32_t segment);

}  // namespace server
