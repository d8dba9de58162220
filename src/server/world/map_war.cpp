/*
 * Holds the wars of the cross-server maps, one for each id that mapOf gives. Registering, looking
 * up and asking for an obstacle all go through mapOf, so ids that it maps to one another share a
 * single war.
 */
#include "server/world/map_war.h"

#include "kite/core/clashes.h"
#include "kite/rule/world/tile_map.h"
#include "server/world/map.h"

namespace server {

using namespace kite;

// A static inside the function exists by the first call, even if that call comes from the
// initializer of a global in another file.
static std::map<std::int32_t, MapWar>& mapWars() {
  static std::map<std::int32_t, MapWar> all;
  return all;
}

void mapWar(std::int32_t mapId, MapWar war, std::source_location where) {
  claimName("war on map " + std::to_string(mapOf(mapId)), placeText(where));
  mapWars()[mapOf(mapId)] = std::move(war);
}

const MapWar& mapWarOn(std::int32_t mapId) {
  static const MapWar none;
  const auto found = mapWars().find(mapOf(mapId));
  return found == mapWars().end() ? none : found->second;
}

std::int32_t obstacleOnMap(const World& world, std::int32_t mapId, RoleId base) {
  const auto& obstacle = mapWarOn(mapId).obstacle;
  return obstacle ? obstacle(world, base) : 0;
}

void leaveMap(Player& p, std::int32_t mapId) {
  if (!basePos(p.state(), mapId)) return;
  bringHome(p, mapId);
  placeBase(p, mapId, WorldUtil::noTile);
}

}  // namespace server
