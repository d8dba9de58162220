/*
 * Runs the scene behind the windows and switches between the base and the maps. WorldModule turns
 * events into calls on the current scene: some move its view, some redraw the map on the screen,
 * and others refresh the base. changeScene makes a scene at its first visit and keeps it in
 * _scenes, so coming back finds it as it was left. doLoad must show the base before anything else,
 * because scene() and the handlers that use _base do not check for null.
 */
#include "engine/sprite.h"
#include "kite/event/build/build.h"
#include "kite/event/main/main.h"
#include "kite/event/role/settings.h"
#include "kite/event/ship/ship.h"
#include "kite/event/troop/army.h"
#include "kite/event/war/event_state.h"
#include "kite/event/war/warlord.h"
#include "kite/kit/screen/ui_module.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/things.h"
#include "kite/manager/armory/shown_weapons.h"
#include "kite/manager/login/login_manager.h"
#include "kite/manager/ship/ship_manager.h"
#include "kite/manager/war/kf_warlord_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/message/armory/armory.h"
#include "kite/message/role/role.h"
#include "kite/message/world/world.h"
#include "kite/module/world_module/base_scene.h"
#include "kite/module/world_module/map_scene.h"
#include "look/scenery/base.h"

namespace kite {
namespace {

// A selectData other than 0 asks to open the target as well as show it. For the base the target is
// a building id, and an id that matches no building changes nothing.
void findWay(const EventName::MAP_FIND_WAY_TO_OBJ& way) {
  auto& world = the<WorldManager>();
  if (way.worldId != BASE_SCENE) {
    world.showTile(way.worldId, way.worldPt);
    // This comes after showTile because the event is handled by whichever map is on the screen.
    if (way.selectData != 0) dispatchEvent(EventName::OPEN_CIRCLE_MOD{way.worldPt});
    return;
  }
  for (const auto& building : the<SceneManager>().getBuildings()) {
    if (building.id != way.toObjId) continue;
    world.changeScene(BASE_SCENE, building.at);
    if (way.selectData != 0) dispatchEvent(EventName::SCENE_BUILDING_TAPPED{building.id});
  }
}

// The display of the warlord war lies over the map on which it is fought.
void showWarDisplay() {
  // Called after every scene move and every change of an event's state, so it must bear
  // repetition: it opens the display only if it is not open yet. The comparison relies on the
  // order of the war's states.
  const bool isWanted = the<SceneManager>().getSceneId() == KUAF_SCENE &&
                        KfWarlordManager::getActState().state >= WarlordMovingIn;
  if (!isWanted) return closeModule<KfWarlordInfoMod>();
  if (!isOpen<KfWarlordInfoMod>()) open(KfWarlordInfoMod{});
}

// The scene behind all windows: the base, or one of the maps.
class WorldModule final : public UIModule {
  void registerAll() override {
    using namespace EventName;
    on<CHANGE_SCENE>([this](auto& change) { changeScene(change.id, change.pos); });
    on<SCENE_FOCUS_TO>([this](auto& to) { scene().view().lookAt(to.target, to.time); });
    on<SCENE_FOCUS_AND_SCALE_TO>(
        [this](auto& to) { scene().view().lookAt(to.target, to.scale, to.time); });
    on<TO_VIEW_WILD_POS>([this](auto& to) { scene().goTo(to.pos, to.moveTime); });
    // Building id 0 stands for none and clears the highlight.
    on<OPEN_BUILD_CIRCLE>([this](auto& ring) { _base->highlight(ring.isOpen ? ring.buildId : 0); });
    on<OPEN_CIRCLE_MOD>([this](auto& ring) { shownMap(&MapScene::openTile, ring.pos); });
    on<MAP_OBJECTS_CHANGE>([this] { shownMap(&MapScene::showObjects); });
    on<MAP_FIND_WAY_TO_OBJ>(findWay);
    on<SCENE_MOVE_COMPLETE>(showWarDisplay);
    on<EVENT_STATE_CHANGED>(showWarDisplay);
    on<BUILDING_NAME_VISIBLE_CHANGE>([this] { _base->highlight(0); });
    // These events change what the map shows of marches and players, and are ignored while the
    // base is on the screen.
    redrawMapOn<SHOW_GARRISON_TROOP, MapViewPlayerRsp, XingJunNotify, DELETE_XING_JUN,
                WORLD_BOSS_TROOP_CHANGE, WORLD_BOSS_DELETE_XING_JUN, AtkAlarmNotify,
                PlayerAttrNotify>();
    refreshOn<SCENE_BUILDINGS_CHANGE, REFRESH_ALL_WEAPON, WeaponInfoNotify, UPDATE_SHIP_BUILDING,
              ShipInfoRsp, ShipDataNotify, ShipInfoNotify, ShipDismantleRsp>();
    on<NEW_SHIP_MOVE>([this](auto& ship) {
      // The arrival is played only in front of the player. The refresh comes first so that the new
      // carrier is in its berth, and newOrder counts from 1 while berths count from 0.
      if (the<SceneManager>().getSceneId() != BASE_SCENE) return;
      refresh();
      _base->welcomeCarrier(std::size_t(ship.newOrder - 1));
    });
  }
  void doLoad() override {
    UIModule::doLoad();
    // Must be read before the base is shown, since showing a scene changes what the manager
    // remembers.
    const int last = the<SceneManager>().getLastSceneId();
    changeScene(BASE_SCENE, {});
    auto& view = scene().view();
    view.lookAt(view.focus(), 0.85f, 0);
    view.lookAt(view.focus(), 1, 0.6);  // the player arrives
    // After a lost connection they go on where they were. The peak war has an entrance of its own.
    if (!the<LoginManager>().isRelogin()) return;
    auto& world = the<WorldManager>();
    if (last == WORLD_SCENE || last == KUAF_SCENE) world.showTile(last, world.getLastPos(last));
  }
  void doRefresh() override {
    // A refresh may come before the first changeScene has made the base.
    if (!_base) return;
    _base->show(buildings());
    _base->showUnits(shownUnits());
    _base->showCarriers(carriersInPort());
  }
  // The units that the player has chosen for the base, if they are still there.
  static std::vector<engine::PictureRef> shownUnits() {
    std::vector<engine::PictureRef> figures;
    // Keeps the player's order and drops units that have no figure or are no longer owned.
    for (const auto id : the<ShownWeapons>().getShowWeaponListByOrder())
      if (const Thing unit = the<Things>().find(NeedKind::Weapon, id);
          unit.figure && unit.owned > 0)
        figures.push_back(unit.figure(64));
    return figures;
  }
  // Each has a berth of its own, which is empty while it leads a march.
  static std::vector<int> carriersInPort() {
    std::vector<int> qualities;
    for (const auto& ship : the<ShipManager>().getShipDatasInOrder(ShipManager::Order::Power)) {
      // The position in the list is the berth, so a ship that is away adds a 0 instead of being
      // skipped. Three ships of colors 4, 3 and 2 with the second away give 4, 0, 2. Ships beyond
      // the last berth are left out.
      if (qualities.size() == look::carrierBerths().size()) break;
      const auto* row = ShipManager::getShipCfgById(ship.id);
      qualities.push_back(row && ship.status == 0 ? row->color : 0);
    }
    return qualities;
  }
  template <class... Events>
  void redrawMapOn() {
    (on<Events>([this] { shownMap(&MapScene::redraw); }), ...);
  }
  // Calls the map that is on the screen, if one is.
  template <class Method, class... Args>
  void shownMap(Method method, Args... args) {
    // The cast yields null for the base, and also when there is no scene yet, so the call is then
    // dropped.
    if (auto* map = dynamic_cast<MapScene*>(the<SceneManager>().getScene().get()))
      (map->*method)(args...);
  }

  void changeScene(int id, std::optional<engine::Point> place);
  std::shared_ptr<Scene> make(int id);
  Scene& scene() { return *the<SceneManager>().getScene(); }
  static std::vector<SceneBuilding> buildings();

  // The same object as the base's entry in _scenes, kept with its own type for the calls that only
  // the base has.
  std::shared_ptr<BaseScene> _base;
  std::map<int, std::shared_ptr<Scene>> _scenes;  // all that were seen; each keeps its place
};

void WorldModule::changeScene(int id, std::optional<engine::Point> place) {
  // Relies on the scene ids lying between these two; any other id is ignored.
  if (id < BASE_SCENE || id > DFDJ_SCENE) return;
  const auto before = the<SceneManager>().getScene();
  auto& next = _scenes[id];
  if (!next) next = make(id);
  // Asking for the scene that is already shown skips the swap and the veil, but still refreshes,
  // moves to the place and enters.
  if (next != before) {
    // The old view only leaves the screen; its scene lives on in _scenes.
    if (before) before->view().detach();
    the<SceneManager>().show(id, next);
    getRoot().add(&next->view());
    // The veil lies above the new view, fades out within 0.35 seconds and then removes itself.
    auto veil = engine::grow(engine::make<engine::Fill>(engine::Size{}, look::palette::abyss));
    veil->run(engine::sequence({engine::fadeOut(0.35), engine::removeSelf()}));
    getRoot().add(veil, 1);
  }
  refresh();
  if (place) next->goTo(*place, 0);
  // Comes last, so that a map is entered when it already looks at its place. The base has no such
  // step.
  shownMap(&MapScene::enter);
}

std::shared_ptr<Scene> WorldModule::make(int id) {
  // The only place where _base is set, together with the entry that changeScene stores.
  if (id == BASE_SCENE) return _base = std::make_shared<BaseScene>();
  return std::make_shared<MapScene>(id);
}

// Until buildings are known the command center stands alone.
std::vector<SceneBuilding> WorldModule::buildings() {
  auto known = the<SceneManager>().getBuildings();
  // The fallback has the shape of a real building, so the base can draw and highlight it like any
  // other.
  if (!known.empty()) return known;
  return {{.id = 101,
           .at = look::basePlots().front().at,
           .kind = "command",
           .name = getLang("main_command_center")}};
}

const ModuleRow<WorldModule, World> row{{.onLayer = SCENE_LAYER, .exitClose = false}};

}  // namespace

}  // namespace kite
