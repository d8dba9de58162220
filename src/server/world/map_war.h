#pragma once
#include <source_location>

#include "kite/message/commander/commander.h"
#include "kite/message/world/map.h"
#include "server/world/marches.h"

// A war between the bases on a cross-server map. It says in a row what holds there while it runs;
// each part may be absent, and does nothing at other times:
//
//   mapWar(CrossServerMap, {.describe = describeBase, .obstacle = obstacleTo});
//
// The fights themselves are ordinary marches; raidWatchers() tells how they end.
namespace server {

struct MapWar {
  // Writes what the war makes of a base into what others see of it.
  std::function<void(const World&, kite::MapViewData& base)> describe = {};
  // The code that tells why nobody can attack or scout a base, or 0. It is asked once more when the
  // troop arrives.
  std::function<std::int32_t(const World&, RoleId base)> obstacle = {};
  // Refuses a march from a base on this map, whose target is known.
  std::function<void(Player&, const MarchingTroop&)> check = {};
  // Ends the protection of the player's base, since they attack another one.
  std::function<void(Player&)> dropShield = {};
  // Changes the pace of a march there.
  std::function<void(const World&, kite::March&)> hasten = {};
  // Takes the war's own price for moving the base, or refuses. False: the usual price is due.
  std::function<bool(Player&)> payForMove = {};
  // Sells the prosperity that the player's base has lost.
  std::function<void(Player&, const kite::ProsperRecoverReq&)> repair = {};
};
// The peak war's map stands for those of all its battles.
void mapWar(std::int32_t mapId, MapWar war,
            std::source_location where = std::source_location::current());
const MapWar& mapWarOn(std::int32_t mapId);  // blank where there is none
std::int32_t obstacleOnMap(const World& world, std::int32_t mapId, RoleId base);

// Takes the player's base off a cross-server map. All troops that it has there are home at once.
void leaveMap(Player& p, std::int32_t mapId);

}  // namespace server
