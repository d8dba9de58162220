#pragma once
#include "kite/message/corps/drill.h"
#include "kite/rule/corps/drill.h"
#include "server/corps/corps.h"
#include "server/duel.h"

// The corps drill: drill.cpp sets and settles it, drill_battle.cpp fights it on the map.
namespace server {

struct DrillDefender {
  Troop troop;
  std::int64_t units = 0;  // at full strength
  std::int32_t stage = 0;  // the side objective of an escort; 0: a guard of the boss
};

// The drill that a corps has set. Its id is that of the corps.
struct Drill {
  std::int64_t id = 0;
  std::int32_t bossId = 0, level = 1, pos = 0;
  double start = 0, end = 0;
  std::vector<DrillDefender> defenders;  // the next one first
  std::int64_t guards = 0;               // all that the boss has had
  std::vector<YanxiBranch> branches;     // `time` is the moment at which it fails
  std::int64_t piercing = 0;             // what escaped escorts have added, in percent
  std::map<RoleId, std::int32_t> marches;

  std::int64_t guardsLeft() const;
};

std::int32_t drillEnergy(const World& world, RoleId id);
void deployDrill(World& world, Drill& drill);  // puts the boss on the map
void endDrill(World& world, std::int64_t corpsId);
void clearDrillFromMap(World& world, const Drill& drill);

}  // namespace server
