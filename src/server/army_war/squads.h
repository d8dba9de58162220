#pragma once
#include "kite/message/army_war/army_war.h"
#include "kite/rule/army_war/army_war.h"
#include "server/answer.h"
#include "server/calendar.h"
#include "server/duel.h"
#include "server/servers.h"

// The squads of the present army war. They stay until the next one begins.
namespace server {

struct WarSquad {
  std::int64_t id = 0;
  std::int32_t server = homeServer;
  std::string name;
  std::vector<RoleId> members;  // the leader first
  std::vector<RoleId> applicants, invited, removed;
  bool joinsAtOnce = false;  // whoever meets the limits needs no approval
  std::int32_t leastLevel = 0;
  std::int64_t leastPower = 0;
  std::vector<std::int64_t> order;  // of slots, as far as the leader has set it
  std::int32_t segment = 0;         // 0: not decided yet

  RoleId leader() const { return members.front(); }
  bool has(RoleId id) const { return std::ranges::count(members, id) > 0; }
  bool isFull() const { return members.size() >= squadSize; }
};

inline Stage armyWarStage(const World& world) { return stageOf(world, armyWarEvent); }
const WarSquad* squadOf(const World& world, RoleId id);
std::int64_t squadPower(const World& world, const WarSquad& squad);

void tellSquad(World& world, const WarSquad& squad);  // its members, how it stands now
void makeStandInSquads(World& world, std::int32_t run);

// A troop of one member. Members without any have an empty slot.
struct SquadSlot {
  std::int64_t key = 0;
  RoleId member = 0;
  std::int32_t number = 0;  // of the member's troops; 0: none
  Troop troop;
};
// In the order in which they fight.
std::vector<SquadSlot> slotsOf(const World& world, const WarSquad& squad);

}  // namespace server
