/*
 * Builds two overview windows, for the cities of the world map and of the cross-server map, and
 * the entries that lead to them. The shared base class asks for the battle state on opening and
 * again at intervals, and redraws when an answer comes. A tap on the map stores the selected city
 * and redraws, which fills the panel at the bottom. The two modules supply their main button and
 * their row of links, and the world map adds a guide. On the cross-server map the selection also
 * decides where the player's base goes.
 */
#include "kite/kit/screen/main_icon.h"
#include "kite/manager/role/role_manager.h"
#include "kite/manager/war/kf_warlord_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/message/main/main.h"
#include "kite/module/base_window.h"
#include "kite/module/city_module/map/overview_map.h"
#include "kite/module/war_module/war_center.h"
#include "kite/module/world_module/map_kinds.h"
#include "look/widgets/panel.h"

// The overview of the world map's cities, and that of the cross-server map.
namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

template <class Mod>
Ref<look::Button> wayButton(const char* key, const char* icon, Mod window) {
  // The handler keeps its own copy of the window data, so callers can pass a temporary.
  return look::button(getLang(key), [=] { open(window); },
                      {.kind = ButtonKind::Blue, .icon = icon, .textSize = 18});
}

// A war outranks the map status in the first part of the text, but the holder is added for MapHeld
// and MapTaken in either case. A city held in peace thus shows the holder alone, a taken one the
// text of cityBattle_1062, three spaces and the holder, and an open one no holder.
std::string statusText(const CityBattleStatus& battle) {
  const bool isHeld = battle.status == MapHeld || battle.status == MapTaken;
  const char* state = battle.warStatus != 0       ? "cityBattle_1022"
                      : battle.status == MapOpen  ? "cityBattle_1068"
                      : battle.status == MapTaken ? "cityBattle_1062"
                      : isHeld                    ? ""
                                                  : "cityWarMap_3";
  const auto holder = CityView(battle.cityId).heldBy(battle.corpsId, battle.corpsName);
  // MapHeld has no text of its own, so the lookup and the spacing are skipped for it.
  const auto text = *state ? getLang(state) + "   " : "";
  return text + (isHeld ? getLang("cityWarMap_4", holder.name) : "");
}

class CityOverview : public BaseWindow {
 protected:
  CityOverview(std::int32_t mapId, const char* titleKey) : _mapId(mapId) {
    setTitle(getLang(titleKey));
  }
  // This is called at every redraw and may return null, while ways is called from initUI; only the
  // main button can therefore appear or vanish while the window is open.
  virtual NodeRef mainButton() = 0;
  virtual Nodes ways() = 0;
  std::int32_t selected() const { return _selected; }
  // The player has yet to choose where on this map their base will stand.
  bool isMovingIn() const {
    // Needs the cross-server map, no base there yet, and at least one of the two ways to join.
    return _mapId == CrossServerMap && !the<WorldManager>().hasBaseOn(KUAF_SCENE) &&
           (KfWarlordManager::canJoin() || cityWar().isMoveInOpen());
  }

  // Null unless ways assigns it, which the cross-server module does not do; doRefresh tests it for
  // that reason.
  Ref<look::Button> _cities;  // it counts the tax that waits

  void doLoad() override {
    constexpr double askEvery = 60;
    const auto askServer = [this] { cityWar().reqCityBattleInfoReq(_mapId); };
    // The first request is made directly, and the caller added below repeats it. The caller's name
    // must stay the one that doUnLoad removes, or the requests would go on after the window is
    // closed.
    askServer();
    cityWar().askIfOutdated(_mapId);
    addCaller("battleInfo", askServer, 0, askEvery, askEvery);
    BaseWindow::doLoad();
  }

 private:
  void registerAll() override {
    refreshOn<CityBattleInfoRsp, RewardReminderDrawRsp, RewardReminderDrawNotify,
              ModuleRewardsAddNotify, CrsCityPosNotity, HkfActInfoNotity>();
    // The notice draws nothing itself: it leads to a new request, and the answer to that causes
    // the redraw.
    on<CityWarStateNotify>([this] { cityWar().reqCityBattleInfoReq(_mapId); });
  }

  void doUnLoad(Reopen reopen) override {
    removeCaller("battleInfo");
    // Cleared so that the next opening does not start with the city chosen last time.
    _selected = 0;
    BaseWindow::doUnLoad(reopen);
  }

  // When isReviewServer holds, the lower bar is left out and ways is not even called, so _cities
  // stays null then.
  NodeRef initUI() override {
    _map = make<CityOverviewMap>(_mapId, [this](std::int32_t cityId) {
      // Set before the refresh, because doRefresh reads it for both the map and the panel.
      _selected = cityId;
      refresh();
    });
    auto over = column({.padding = {10, 12}, .across = Align::Fill}, {_top, space(), _cityBar});
    return grow(column({.across = Align::Fill}, {grow(stack({grow(_map), grow(over)})),
                                                 isReviewServer() ? nullptr : cityBar(ways())}));
  }

  // initUI has placed _top and _cityBar in the window, so they are emptied and filled again rather
  // than replaced.
  void doRefresh() override {
    _map->show(_selected);
    for (const auto& room : {_top, _cityBar}) room->removeChildren();
    const CityBattleRewardMod settlement{_mapId};
    _top->add(
        row({.gap = 8}, {look::pill({warClock(_mapId)}, 40), space(),
                         CityWarResults::isRewardWaiting(_mapId)
                             ? smallButton(
                                   "common_10014", [=] { open(settlement); }, ButtonKind::Green)
                             : nullptr,
                         mainButton()}));
    // A selected city outranks the hint, so a player who is moving in sees the hint only until
    // they choose one.
    if (_selected != 0) {
      _cityBar->add(informationOn(CityView(_selected)));
    } else if (isMovingIn()) {
      _cityBar->add(look::panel({.padding = {18, 16}}, {note(getLang("city_move_in_where"))},
                                look::picture::PanelKind::Brackets));
    }
    if (_cities) _cities->setBadge(waitingTax());
  }

  // battle is null for a city without a battle record, and the status line is then left out, as it
  // is during the move-in. The color of that line follows the corps in the battle record, to agree
  // with the holder named in the text.
  NodeRef informationOn(const CityView& city) const {
    const auto id = city.cfg.id;
    const auto* battle = cityWar().getCityStatusInfoByCityId(id);
    auto words =
        column({.gap = 6, .across = Align::Start},
               {plainLabel(city.nameAndLevel() + "  " + tileText(city.pos()),
                           look::bodyText(21, COLOR_5), 330),
                battle && !isMovingIn()
                    ? plainLabel(statusText(*battle),
                                 look::bodyText(18, holderColor(city.sideOf(battle->corpsId))), 330)
                    : nullptr});
    auto bar = look::panel(
        {.padding = {18, 16}, .across = Align::Fill},
        {row({.gap = 8},
             {grow(words), smallButton("world_detail", [=] { open(CityWarProPertyMod{id}); }),
              smallButton(
                  "cityWarMap_2", [=] { CityView(id).goTo(); }, ButtonKind::Blue)})},
        look::picture::PanelKind::Brackets);
    bar->listen({});  // the map below takes no touch through it
    return bar;
  }

  const std::int32_t _mapId;
  std::int32_t _selected = 0;
  Ref<CityOverviewMap> _map;
  const BoxRef _top = column({.across = Align::Fill}, {}),
               _cityBar = column({.across = Align::Fill}, {});
};

// The button on the world overview and the row in the war center both come through here, so the
// same check guards both.
void openCrossServerOverview() {
  if (crossServerWars.check()) open(KuafCityWarMapMod{});
}

class CityWarMapModule final : public CityOverview {
 public:
  CityWarMapModule() : CityOverview(WorldMap, "cityWarMap_1") {}

 private:
  void doLoad() override {
    // The base class loads first, so that the guide opens after the overview.
    CityOverview::doLoad();
    if (cityWar().isGuideDue()) open(CityWarGraphicMod{});
  }
  NodeRef mainButton() override {
    return look::button(getLang("warCenter_1049"), openCrossServerOverview,
                        {.kind = ButtonKind::Blue});
  }
  // The assignment inside the list keeps hold of the third button, so that doRefresh can put the
  // waiting tax on it as a badge.
  Nodes ways() override {
    return {wayButton("city_merit", "trophy", CityDetailMod{}),
            wayButton("activity_1098", "present", KuaFuCityWarRankGiftMod{WorldMap}),
            _cities = wayButton("warCenter_1009", "modern-city", TeamCityMod{4}),
            wayButton("cityBattle_1092", "open-book", CityDetailMod{2})};
  }
};
const ModuleRow<CityWarMapModule, CityWarMapMod> worldOverview{{.number = 1221}};
// A waiting reward counts as one on top of the tax: with a reward and a waitingTax of 3 the badge
// is 4.
const MainEntry<CityWarMapMod> entry{
    {.name = "cityWarMap_1", .icon = "modern-city", .order = 70, .badge = [] {
       return int(CityWarResults::isRewardWaiting(WorldMap)) + waitingTax();
     }}};

class KuafCityWarMapModule final : public CityOverview {
 public:
  KuafCityWarMapModule() : CityOverview(CrossServerMap, "warCenter_1047") {}

 private:
  // The base is set up beside the city that is selected, for the war that runs on this map.
  NodeRef mainButton() override {
    if (!isMovingIn()) return nullptr;
    // canJoin is asked again at the press, as it may have changed since the drawing. Where it
    // holds, only a selected city is needed. Otherwise the opening day, the group and the
    // selection are checked in that order, so a player who lacks both a group and a selection is
    // told of the group first.
    return look::button(getLang("city_move_in"), [this] {
      if (KfWarlordManager::canJoin()) {
        if (selected() == 0) return showTip("city_move_in_where");
        return the<KfWarlordManager>().reqWarlordJoinMap(CityView(selected()).pos());
      }
      if (!cityWar().checkKuaFuCityOpenDay()) return;
      if (!the<RoleManager>().isInGroup()) return showTip("teamBattle_1085");
      if (selected() == 0) return showTip("city_move_in_where");
      cityWar().reqCityJoinInterReq(CityView(selected()).pos());
    });
  }
  Nodes ways() override {
    return {wayButton("city_merit", "trophy", KuaFuCityMod{2}),
            wayButton("activity_1098", "present", KuaFuCityWarRankGiftMod{CrossServerMap}),
            wayButton("warCenter_1009", "modern-city", KuaFuCityMod{1}),
            wayButton("cityBattle_1092", "open-book", KuaFuCityMod{4})};
  }
};
const ModuleRow<KuafCityWarMapModule, KuafCityWarMapMod> crossServerOverview;

const WarCenterRow<CityWarMapMod> homeRow{{.name = "city",
                                           .title = "cityWarMap_1",
                                           .text = "city_war_text",
                                           .picture = "ocean city modern-city",
                                           .order = 10,
                                           .event = cityWarEvent}};
// The badge is 1 or 0, for the reward of this map alone; unlike the main entry's badge it has no
// tax in it.
const WarCenterRow<KuafCityWarMapMod> crossServerRow{
    {.name = "crossCity",
     .title = "warCenter_1047",
     .text = "city_cross_war_text",
     .picture = "royal city modern-city",
     .order = 60,
     .event = crossCityWarEvent,
     .go = openCrossServerOverview,
     .stageName = [](std::int32_t state) -> std::string {
       // State 1 gives the moving-in stage, and any other value counts as war.
       return state == 1 ? "city_moving_in" : "city_at_war";
     },
     .badge = [] { return int(CityWarResults::isRewardWaiting(CrossServerMap)); }}};

}  // namespace
}  // namespace kite
