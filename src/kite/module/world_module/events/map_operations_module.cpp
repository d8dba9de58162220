/*
 * Builds a sheet of entries, three to a row, that lead to the windows of the map's operations. One
 * table drives it all: the type name in a row both opens the window and finds the count of what
 * waits there, so the dot on an entry and the sheet's own count come from the same source.
 */
#include "kite/event/world/map_events.h"
#include "kite/kit/screen/badges.h"
#include "kite/manager/world/world_boss_manager.h"
#include "kite/module/sheet_window.h"
#include "look/festive/banner.h"

namespace kite {
namespace {

using namespace engine;

struct Operation {
  const char *name, *picture;
  std::string_view window;
};
constexpr Operation operations[] = {
    {"office_title", "jade radar officer", typeName<FightOfficeMod>()},
    {"pirate_hunt", "ember sea pirate-flag", typeName<PirateHuntMod>()},
    {"act1210_name", "crimson rays military-fort", typeName<WorldBossMod>()},
    {"trade_title", "ocean sea cargo-ship", typeName<TradeMod>()},
    {"treasure_title", "gold peaks treasure-map", typeName<TreasureMod>()},
    {"build_prison", "frost city imprisoned", typeName<PrisonerCampMod>()},
    {"act12145_name", "royal radar watchtower", typeName<ManorActMod>()},
    {"act1212_name", "jade peaks mining", typeName<SafeMineMod>()},
    {"act1211_name", "ember peaks mining", typeName<NoManLandMod>()}};

NodeRef way(const Operation& operation) {
  auto entry = look::festive::wayEntry(look::festive::recipeOf(operation.picture, 1), {172, 132},
                                       getLang(operation.name));
  // The sheet closes before the next window opens. The world boss is the one exception to opening
  // by name, as its manager leads the player there.
  onTap(*entry, [window = operation.window] {
    closeModule<MapOperationsMod>();
    window == typeName<WorldBossMod>() ? WorldBossManager::gotoWorldBoss()
                                       : the<ModuleManager>().open(window);
  });
  return withDot(entry, the<Badges>().waitingIn(operation.window) > 0);
}

NodeRef ways(const MapOperationsMod&) {
  Nodes all;
  for (const auto& operation : operations) all.push_back(way(operation));
  return sheet({inColumns(all, 3)});
}

const auto window = sheetWindow<MapOperationsMod>({.title = "map_operations", .content = ways});
const Waits<MapOperationsMod> waits{[] {
  int sum = 0;
  // Counts of 2, 0 and 1 give 3 for the sheet as a whole.
  for (const auto& operation : operations) sum += the<Badges>().waitingIn(operation.window);
  return sum;
}};

}  // namespace
}  // namespace kite
