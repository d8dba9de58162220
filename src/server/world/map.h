#pragma once
#include <functional>
#include <source_location>

#include "kite/message/service/report.h"
#include "kite/message/world/map.h"
#include "kite/rule/world/tile_map.h"
#include "server/player.h"

// The bases on the maps, and what players are shown around the tile that they look at.
namespace server {

// A role's base on a map. At home it is the role's `zuoBiao`.
std::optional<std::int32_t> basePos(const State& role, std::int32_t mapId);
RoleId baseAt(const World& world, std::int32_t mapId, std::int32_t pos);  // 0: nobody's
// Moves the player's base there, or with `noTile` takes it off a cross-server map, and tells those
// who look.
void placeBase(Player& p, std::int32_t mapId, std::int32_t pos);
// After a change: shows the base to those who look, and renews the alarms for it.
void showBase(Player& p, std::int32_t mapId);
bool isShielded(const State& role, std::int32_t mapId);
constexpr std::int32_t shieldBuff = 20401;
void raiseShield(Player& p);
void dropShield(Player& p, std::int32_t mapId = kite::WorldMap);  // or what the war there has of it
// When the player's next attack from that map is fought, which ends a shield; infinite: none will
// be.
double nextOwnAttack(const World& world, RoleId id, std::int32_t mapId);
// Before a player uses a shield: refuses if an own attack is on its way, which would end it before
// anybody else's arrives.
void checkOwnAttacks(const Player& p, std::int32_t mapId);

bool isFreeTile(const World& world, std::int32_t mapId, std::int32_t pos);
// These keep a tile between bases, and refuse when the map is full.
std::int32_t freeTileNear(const World& world, std::int32_t mapId, std::int32_t pos);
std::int32_t randomFreeTile(const World& world, std::int32_t mapId = kite::WorldMap);
std::int32_t freeTileByCorps(const Player& p);  // beside the highest of the other members

// The highest level of mines that may be attacked on this day of the server.
std::int32_t openMineLevel(const World& world);

// A kind of thing on the maps, by its TroopType. Each part may be absent.
struct MapObjectKind {
  // Adds those of its things that no table places. The map shows the ones that are in view, and
  // builds nothing on their tiles. Changes go out by tellAround(..., MapViewPlayerNotify{...}).
  std::function<void(const World&, std::int32_t mapId, std::vector<kite::MapViewData>&)> list = {};
  // A player's view has come to rest: add to the answer, or push what is to be seen there.
  std::function<void(Player&, std::int32_t pos, kite::MapViewPlayerRsp&)> viewed = {};
  // Completes the report on one of them, which has its place, id and level, or refuses.
  std::function<void(Player&, kite::ScoutReportDetail&)> scout = {};
};
void mapObjectKind(std::int32_t type, MapObjectKind kind,
                   std::source_location where = std::source_location::current());

// What stands on a tile: a base, a listed thing, or an object of the tables, whose name is a key.
std::optional<kite::MapViewData> objectAt(const World& world, std::int32_t mapId, std::int32_t pos);
bool isInView(std::int32_t viewed, std::int32_t pos);

}  // namespace server
