#include "kite/manager/campaign/fight_office_manager.h"
#include "kite/manager/world/manor_manager.h"
#include "kite/manager/world/pirate_manager.h"
#include "kite/manager/world/prisoner_camp_manager.h"
#include "kite/manager/world/trade_manager.h"
#include "kite/manager/world/world_boss_manager.h"
#include "kite/module/sheet_window.h"
#include "kite/module/world_module/events/event_window.h"
#include "look/festive/banner.h"

namespace kite {
namespace {

using namespace engine;
using namespace GameDef;

NodeRef way(const char* name, const char* recipe, std::function<void()> go, bool waits = false) {
  auto entry =
      look::festive::wayEntry(look::festive::recipeOf(recipe, 1), {172, 132}, getLang(name));
  onTap(*entry, [go] {
    closeModule<MapOperationsMod>();
    go();
  });
  return withDot(entry, waits);
}

template <class Mod>
void openPlain() {
  open(Mod{});
}

NodeRef ways(const MapOperationsMod&) {
  const Nodes all{
      way("office_title", "jade radar officer", openPlain<FightOfficeMod>,
          the<FightOfficeManager>().getWaitingRewards() > 0),
      way("pirate_hunt", "ember sea pirate-flag", openPlain<PirateHuntMod>,
          the<PirateManager>().getWaitingTasks() > 0),
      way(
          "act1210_name", "crimson rays military-fort", [] { WorldBossManager::gotoWorldBoss(); },
          isEventRunning(ACTIVITY_WORLDBOSS_ID)),
      way("trade_title", "ocean sea cargo-ship", openPlain<TradeMod>,
          the<TradeManager>().getCanTaskTaxCount() > 0),
      way("treasure_title", "gold peaks treasure-map", openPlain<TreasureMod>),
      way("build_prison", "frost city imprisoned", openPlain<PrisonerCampMod>,
          the<PrisonerCampManager>().hasNewLosers()),
      way("act12145_name", "royal radar watchtower", openPlain<ManorActMod>,
          the<ManorManager>().getRewardNum() > 0),
      way("act1212_name", "jade peaks mining", openPlain<SafeMineMod>),
      way("act1211_name", "ember peaks mining", openPlain<NoManLandMod>)};
  return sheet({inColumns(all, 3)});
}

const auto window = sheetWindow<MapOperationsMod>({.title = "map_operations", .content = ways});

}  // namespace
}  // namespace kite
