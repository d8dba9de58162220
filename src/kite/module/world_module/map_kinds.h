#pragma once
#include <source_location>

#include "kite/event/world/map.h"
#include "kite/kit/names.h"
#include "kite/kit/parts/page_parts.h"
#include "kite/message/service/report.h"
#include "look/scenery/iso.h"

// The kinds of things on the maps, and the actions of the ring around them. A feature adds its own
// in its own file:
//   const MapKindRow pirates{{.type = TROOP_PIRATE, .look = campLook, .buttons = campButtons}};
//   const MapActionRow plunder{43, [](const MapCircleMod& target) { ... }};
namespace kite {

// Buttons of the ring; JianZhuOperateCfg says how they look.
enum MapOperate : std::int32_t {
  OperateAttack = 23,
  OperateOwnTroops,
  OperateGuard,
  OperatePirate,
  OperateScout,
  OperateTileInfo,
  OperateRelocate,
  OperatePortTrade = 32,
  OperateCorpsRelocate,
  OperateConvoyInfo,
  OperateCrossRelocate,
  OperateRescue = 39,
  OperateDefense,
  OperateSuperWeapon = 42,
};
struct MapButton {
  std::int32_t operate = 0;
  double angle = 0;
};

// How an object is drawn. It is drawn anew only when one of the plain fields changes; after
// anything else that changes them, raise MAP_OBJECTS_CHANGE.
struct MapLook {
  std::function<look::Art()> art;
  std::int32_t variant = 0;                  // tells apart the pictures of one object
  std::string name = {};                     // on its plate; without one only its level shows
  engine::Color color = look::palette::ice;  // of that name
  int tiles = 0;                             // the side of a frame in that color around it
  std::string sign = {};                     // an icon beside it
  engine::Color signColor = look::palette::ice;
  bool isShielded = false;
  std::string status = {};   // a line below the plate
  std::int32_t titleId = 0;  // shown above it
};

struct MapKind {
  std::int32_t type = 0;  // TroopType
  std::function<MapLook(const MapObject&)> look;
  std::function<std::vector<MapButton>(const MapObject&)> buttons = {};
  std::function<void(const MapObject&)> tapped = {};  // in place of the ring
  std::function<Nodes(const MapObject&)> facts = {};  // for the tile sheet
  bool isScouted = true;  // its `mapObjectKind` on the server has a `scout`
};
// An unknown kind is a marked tile with its name and an empty ring.
const MapKind& mapKind(std::int32_t type);

struct MapKindRow {
  // A plain row gives way to any other of its type.
  enum Rank : bool { Plain, Full };
  explicit MapKindRow(MapKind kind, Rank rank = Full,
                      std::source_location where = std::source_location::current());
};

using MapAction = std::function<void(const MapCircleMod&)>;
struct MapActionRow {
  MapActionRow(std::int32_t operate, MapAction action,
               std::source_location where = std::source_location::current());
};
void runMapAction(std::int32_t operate, const MapCircleMod& target);
// Goes there, and attacks as soon as the map shows how things stand by now.
void attackScouted(const ScoutReportDetail& report);

// How a player stands to the one who plays.
enum class Relation : std::uint8_t { Own, Ally, Hostile, Other };
Relation relationTo(std::int64_t playerId, std::int64_t corpsId);
engine::Color colorOf(Relation relation);

}  // namespace kite
