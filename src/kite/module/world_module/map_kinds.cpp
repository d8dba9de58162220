/*
 * Keeps the tables of map things and ring actions, filled by row objects that features define in
 * their own files, and looks entries up by type or operate id. An unregistered id still gets an
 * answer: a marked tile for a kind, a tip for an action. Players are also sorted and coloured here
 * by how they stand to the one who plays.
 */
#include "kite/module/world_module/map_kinds.h"

#include "kite/core/clashes.h"
#include "kite/kit/colors.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/world_manager.h"
#include "look/scenery/world.h"

namespace kite {
namespace {

std::map<std::int32_t, MapKind>& kinds() {
  // Made on first use, as rows in other files may be constructed before this file's globals.
  static std::map<std::int32_t, MapKind> all;
  return all;
}

std::map<std::int32_t, MapAction>& actions() {
  static std::map<std::int32_t, MapAction> all;
  return all;
}

}  // namespace

MapKindRow::MapKindRow(MapKind kind, Rank rank, std::source_location where) {
  claimName("look of map thing " + std::to_string(kind.type) + (rank == Full ? "" : ", plain"),
            placeText(where));
  // A full row replaces what is there and a plain one just fills a gap, so the full row wins in
  // whichever order the two are constructed.
  if (rank == Full || !kinds().contains(kind.type)) kinds()[kind.type] = kind;
}

const MapKind& mapKind(std::int32_t type) {
  static const MapKind unknown{.look = [](const MapObject& object) {
    return MapLook{.art = [] { return look::worldRing(look::palette::steel3); },
                   .name = object.name};
  }};
  const auto found = kinds().find(type);
  return found == kinds().end() ? unknown : found->second;
}

MapActionRow::MapActionRow(std::int32_t operate, MapAction action, std::source_location where) {
  claimName("map action " + std::to_string(operate), placeText(where));
  actions()[operate] = std::move(action);
}

void runMapAction(std::int32_t operate, const MapCircleMod& target) {
  const auto found = actions().find(operate);
  if (found == actions().end()) return showTip("common_not_open");
  found->second(target);
}

Relation relationTo(std::int64_t playerId, std::int64_t corpsId) {
  if (playerId == the<RoleManager>().getRoleId()) return Relation::Own;
  // Corps 0 is none, so two players without a corps are not allies.
  if (corpsId != 0 && corpsId == role().junTuanId) return Relation::Ally;
  for (const auto mapId : {WorldMap, CrossServerMap}) {
    const auto& alarms = the<WorldManager>().garrisons.getAlarmList(mapId);
    if (std::ranges::count(alarms, playerId, &AlarmInfo::atkerId) > 0) return Relation::Hostile;
  }
  return Relation::Other;
}

Color colorOf(Relation relation) {
  using namespace look::palette;
  // In the order of Relation, whose value is the index.
  constexpr Color colors[] = {brass3, cyan, COLOR_6, ice};
  return colors[std::size_t(relation)];
}

}  // namespace kite
