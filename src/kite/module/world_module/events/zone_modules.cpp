/*
 * Shows an event window for each of two map zones, with a player ranking, a corps ranking and a
 * page of prizes. A ZoneEvent carries what differs between the zones, and ZoneModule turns it into
 * tabs, a header and a handler for ranking answers. Those answers fill two rankings, which the
 * tabs, the prizes and the header all read.
 */
#include "kite/manager/service/vip_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/manager/world/zone_managers.h"
#include "kite/module/world_module/events/event_window.h"

namespace kite {
namespace {

using namespace engine;
using namespace GameDef;

struct ZoneEvent {
  // Filled by position below. Neighbouring fields share a type, so a swapped pair would still
  // compile.
  std::int32_t wzzd, actId;
  void (WorldManager::*go)();
  const char *title, *daysText;
  void (*askPlayers)();
  void (*askCorps)();
};

class ZoneModule : public EventWindow {
 protected:
  // The base is built before _zone and the rankings, so the lambdas may only capture this here and
  // must not run until construction is over.
  explicit ZoneModule(ZoneEvent zone)
      : EventWindow(
            zone.title,
            {rankingTab(
                 RankedAs::Players, "zone_gathered", [this] { return _players; }, zone.askPlayers),
             rankingTab(
                 RankedAs::Corps, "zone_gathered", [this] { return _corps; }, zone.askCorps),
             {"map_event_rewards", scrollPage([this] {
                return prizeRows(zonePrizes(_zone.wzzd), _players.selfRank.rank,
                                 _corps.selfRank.rank);
              })}}),
        _zone(zone) {}

 private:
  void registerAll() override {
    on<MapZoneRankRsp>([this](auto& answer) {
      // Both rankings arrive as the same message: isCorps picks the one to replace, and an answer
      // for another zone is not stored.
      if (answer.wzzd == _zone.wzzd) (answer.isCorps ? _corps : _players) = answer.ranking;
      refresh();
    });
    followActivity(_zone.actId);
  }
  NodeRef header() override {
    // If the zone opens on day 10 and 7 days have passed, days is 3: the header gets 0 instead of
    // opensAt() and the note appears. At 0 or below there is no note.
    const auto days = answerTo(EventName::MAP_ZONE_FACTS{_zone.wzzd}).opensOnDay -
                      the<VipManager>().getOpenDays();
    return column(
        {.gap = 6, .across = Align::Fill},
        {withFigures(activityHeader(_zone.actId, days > 0 ? 0 : opensAt()),
                     {{"zone_gathered", formatNumber(double(_players.selfRank.value))},
                      {"rank_rank", rankText(_players.selfRank.rank)}},
                     rowButton(
                         "kit_go", [go = _zone.go] { visit(go); }, look::ButtonKind::Blue)),
         days > 0 ? note(getLang(_zone.daysText, days)) : nullptr});
  }

  // Static, and given a copy of the pointer, so that a tap reads nothing from this module while
  // windows are being closed.
  static void visit(void (WorldManager::*go)()) {
    (the<WorldManager>().*go)();
    the<ModuleManager>().closeAllModuleOnLayers({FRAME_LAYER});
  }

  const ZoneEvent _zone;
  EventRanking _players, _corps;
};

struct NoManLandModule final : ZoneModule {
  NoManLandModule()
      : ZoneModule({NoMansLand, ACTIVITY_NO_MAN_LAND_ID, &WorldManager::goToNoMansLand,
                    "act1211_name", "noManLand_005", NoManLandManager::reqLordlessLandPlayerRank,
                    NoManLandManager::reqLordlessLandCorpsRank}) {}
};

const ModuleRow<NoManLandModule, NoManLandMod> noMansLand;

struct SafeMineModule final : ZoneModule {
  SafeMineModule()
      : ZoneModule({SafeMineZone, ACT_SAFE_MINE_ID, &WorldManager::goToSafeMine, "act1212_name",
                    "safeMine_2", SafeMineManager::reqSafeMinePlayerRankReq,
                    SafeMineManager::reqSafeMineCorpsRankReq}) {}
};

const ModuleRow<SafeMineModule, SafeMineMod> safeMine;

}  // namespace
}  // namespace kite
