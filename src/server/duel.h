#pragma once
#include "kite/rule/campaign/fight.h"
#include "server/shares.h"

// Fights between two troops, whoever leads them. decideFight() is the one rule.
namespace server {

// A snapshot with all bonuses. It can be stored, and does not change with its owner.
struct Troop {
  RoleId owner = 0;       // or the id of a monster
  std::string name;       // of a player, or a text key
  std::int64_t head = 0;  // 0: it is no player
  kite::Army army;
  std::vector<kite::GeneralUnit> officers;
  std::int32_t shipIndex = 0;

  std::int64_t power() const { return kite::powerOf(army); }
  std::vector<kite::WeaponUnit> units() const;  // without the places that are wiped out
  bool stands() const { return !units().empty(); }
};

// These check nothing: a line-up that a client sent goes through checkLineUp() first.
Troop troopOf(const State& role, const kite::WeaponFormation& lineUp);
Troop strongestTroopOf(const State& role);
Troop defenceOf(const State& role, std::int32_t mapId = 0);
Troop monsterTroop(std::int64_t id, std::string name, const std::vector<kite::WeaponUnit>& lineUp);

std::int64_t unitsIn(const kite::Army& army);

struct DuelTerms {
  std::int32_t purpose = 0;  // the subject of Deed::DuelFought and DuelWon, which the attacker gets
  std::int32_t event = 0;    // keeps the report as well, at most until its next run begins
};

struct Duel {
  std::int64_t reportId = 0;
  std::int32_t stars = 0;    // 0: the attacker has lost
  Troop attacker, defender;  // what is left of them, place by place

  bool attackerWon() const { return stars > 0; }
};

// Stores one report. It takes nothing from anybody: the caller books losses with bookLosses().
Duel duel(World& world, const Troop& attacker, const Troop& defender, DuelTerms terms = {});

// Both troops and the seed, from which the salvos are worked out again. It is kept while it is
// among the last 50 of a human player, and for the run of its event.
struct DuelReport {
  std::int64_t id = 0;
  double time = 0;
  std::int32_t purpose = 0;
  std::int32_t stars = 0;
  std::uint32_t seed = 0;
  Troop attacker, defender;
  std::int32_t keepers = 0;
  Audiences readers = {};  // besides the two owners
};
const DuelReport* findReport(const World& world, std::int64_t id);  // null: it is gone
// A report that is held stays until it is released again, however old it is.
void holdReport(World& world, std::int64_t id);
void releaseReport(World& world, std::int64_t id);
// From now on these may watch it too. A report that an event keeps is open to everybody.
void openReport(World& world, std::int64_t id, const Audience& readers);
bool mayWatch(const World& world, RoleId reader, const DuelReport& report);
kite::FightRecord replay(const DuelReport& report);  // for the fight screen

}  // namespace server
