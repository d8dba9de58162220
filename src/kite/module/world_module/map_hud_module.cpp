/*
 * Lays the map controls over the main screen: a small overview map, the viewed coordinates, the
 * shield's countdown, tool buttons with badges, and bars that warn of the next attack and the next
 * missile. initUI builds the nodes; after that doRefresh, run on the events listed in registerAll,
 * reads the managers anew and updates them. The scene and the viewed tile are asked for at each
 * use. The tile, alarm and missile shown last are remembered, so that unchanged parts are left
 * alone.
 */
#include "engine/sprite.h"
#include "kite/event/event_name.h"
#include "kite/event/main/main.h"
#include "kite/event/service/mail.h"
#include "kite/event/world/map_events.h"
#include "kite/kit/screen/badges.h"
#include "kite/kit/world_pixels.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/corps/super_weapon_manager.h"
#include "kite/manager/service/mail_manager.h"
#include "kite/manager/world/scene_manager.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/main_module/fade.h"
#include "kite/module/showcase.h"
#include "kite/module/world_module/map_kinds.h"
#include "look/hud.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

int shownScene() { return the<SceneManager>().getSceneId(); }

WorldUtil::Tile viewedTile() {
  const auto scene = the<SceneManager>().getScene();
  if (!scene) return {};
  // The focus can lie outside the map, so it is brought to the nearest tile on it.
  return tilesOf(shownScene()).nearestOnMap(WorldUtil::pixToTile(scene->view().focus()));
}

// The land from above, with its bases: all of a small map, and of a large one what lies around the
// viewed tile. A tap goes to that place.
class MiniMap final : public Node {
 public:
  static constexpr float side = 144;
  MiniMap() : Node({side, side}) {
    listen({.ended = [this](const Touch& touch) {
      // The inverse of what draw does: the distance from the corner of tile 0, 0 divided by the
      // points a tile takes. Rows count downwards while y grows upwards, hence the minus.
      const Point at = fromScreen(touch.at), way = at - corner();
      if (hit(at))
        the<WorldManager>().changeScene(shownScene(), Point{way.x / _step, -way.y / _step});
    }});
  }
  void show() {
    const auto* scene = config<ChangJingCfg>().find(shownScene());
    const int tiles = tilesOf(shownScene()).width();
    if (std::exchange(_sceneId, shownScene()) != shownScene()) {
      // A map of 20 tiles gets 144 / 20 = 7.2 points a tile and just fills the square. One of 100
      // tiles would get 1.44, so 4 is used, and corner() shifts its 400 points of land behind the
      // square.
      _step = std::max(4.f, side / float(tiles));
      _land = look::worldOverview(scene ? scene->seed : 1, {0, 0, float(tiles), float(tiles)},
                                  {float(tiles) * _step, float(tiles) * _step});
    }
    _bases.clear();
    for (const auto& [pos, base] : the<WorldManager>().view.getViewPlayers(shownScene()))
      _bases.push_back({pos, relationTo(base.playerId, base.junTuanID)});
  }
  void draw(Pen& pen) const override {
    if (!_land) return;
    const Point origin = corner();
    const Size land = _land->size;
    // Centres a square on the middle of a tile: half a tile in from the tile's corner, then back
    // by half the square's size, since fill starts at the lower left.
    const auto dot = [&](WorldUtil::Tile tile, float size, Color color) {
      pen.fill({origin.x + (float(tile.x) + 0.5f) * _step - size / 2,
                origin.y - (float(tile.y) + 0.5f) * _step - size / 2, size, size},
               color);
    };
    pen.picture(_land, {origin.x, origin.y - land.height, land.width, land.height});
    dot(viewedTile(), 9 * _step, look::palette::white.fade(0.22));
    for (const auto& [pos, relation] : _bases) {
      // The dark square below is 2 larger, which leaves a rim of 1 point around the coloured one.
      const float size = relation == Relation::Own ? 7 : 4;
      dot(WorldUtil::numToTile(pos), size + 2, look::palette::abyss);
      dot(WorldUtil::numToTile(pos), size, colorOf(relation));
    }
  }

 private:
  // Where the corner of tile 0, 0 lies.
  Point corner() const {
    const auto [x, y] = viewedTile();
    // Brings the middle of the viewed tile to 72, the middle of the square, unless that would
    // uncover ground beyond the land. With 100 tiles of 4 points, beyond is 256: tile 50 gives 72
    // - 202 = -130, tile 5 gives 50 and is held at 0, tile 95 gives -310 and is held at -256.
    const auto start = [this](int tile) {
      const float beyond = _land ? _land->size.width - side : 0;
      return std::clamp(side / 2 - (float(tile) + 0.5f) * _step, -beyond, 0.f);
    };
    return {start(x), side - start(y)};
  }

  int _sceneId = 0;
  float _step = 4;  // points a tile
  PictureRef _land;
  std::vector<std::pair<std::int32_t, Relation>> _bases;
};

// What the main screen shows on a map: where the player looks, the ways to search and to the
// reports, and, in the base too, the next attack on the player.
class MapHudModule final : public UIModule {
  void registerAll() override {
    using namespace EventName;
    refreshOn<SCENE_MOVE_COMPLETE, MAP_OBJECTS_CHANGE, AtkAlarmRsp, AtkAlarmNotify,
              TeamInviteNotify, TeamInviteInfoRsp, TeamInviteDelNotify, TeamInviteClearRsp,
              TeamInviteLookRsp, TAB_MODULE_SET_UNREAD, PlayerBuffAddNotify, PlayerBuffRemoveNotify,
              MissileTargetNotify, TaskTroopRsp, TaskTroopNotify>();
    on<LAUNCH_MISSILE>(tip("super_launched"));
    on<MAIN_SHOW_OR_HIDE_ALL>([this](auto& all) { fade(getRoot(), all.isShow); });
    // What waits there is counted with messages of many names.
    addCaller(
        "operations",
        [this] { _operations->setBadge(the<Badges>().waitingIn(typeName<MapOperationsMod>())); }, 0,
        1);
  }

  static Ref<look::Button> tool(const char* icon, const char* name, std::function<void()> pressed,
                                look::ButtonKind kind = look::ButtonKind::Blue) {
    auto button = look::roundButton(icon, std::move(pressed), kind, 56);
    button->setName(name);
    return button;
  }

  NodeRef initUI() override {
    auto place = look::inset(
        {}, {row({.gap = 8, .padding = {10, 0}, .width = MiniMap::side + 8, .height = 48},
                 {grow(_place), brassIcon("magnifying-glass", 22)})});
    onTap(*place, [] { open(MapSearchMod{.index = 3}); });
    place->setName("coordinates");
    // A repeating action asks for the place, so the coordinates follow the view between two
    // refreshes as well.
    _place->run(forever(call([this] { showPlace(); })));

    _radar = tool("radar-sweep", "radar", [this] { open(MapRadarMod{_radarTab}); });
    _reports = tool("envelope", "reports", [] { open(MailMod{}); });
    _operations = tool("flying-flag", "operations", [] { open(MapOperationsMod{}); });
    _tools = column(
        {.gap = 6, .padding = {0, 106, 8, 0}, .across = Align::End},
        {look::inset({.padding = 4}, {stack({_miniMap})->setClipped(true)}),
         row({.gap = 6}, {_shield, place}), buttonOverMap(_operations, "map_operations"),
         buttonOverMap(_radar, "world_radar"), buttonOverMap(_reports, "mail_reports"),
         buttonOverMap(tool("bookmarklet", "bookmarks", [] { open(CollectedMod{}); }),
                       "world_bookmarks"),
         buttonOverMap(tool("return-arrow", "home",
                            [] {
                              const int shown = shownScene();
                              auto& world = the<WorldManager>();
                              world.gotoSelfPos(world.hasBaseOn(shown) ? shown : WORLD_SCENE);
                            }),
                       "world_home"),
         buttonOverMap(
             tool(
                 "binoculars", "search", [] { open(MapSearchMod{}); }, look::ButtonKind::Yellow),
             "world_search")});
    // The alarm bars lie outside _tools, which doRefresh hides in the base, so the warnings can
    // still be seen there.
    return grow(column({.padding = {0, 0, 0, 240}, .across = Align::Fill},
                       {row({space(), _tools}), space(), _missileAlarm, _alarm}));
  }

  void showPlace() {
    // The scene is tested first, so in the base _shownTile keeps its value. exchange stores the
    // new tile while the old one is compared; the initial -1, -1 is no tile of a map, so the first
    // call on a map writes the text.
    if (shownScene() == BASE_SCENE || std::exchange(_shownTile, viewedTile()) == viewedTile())
      return;
    _place->setText(getLang("world_place", _shownTile.x, _shownTile.y));
  }

  void doRefresh() override {
    const auto& world = the<WorldManager>();
    const auto alarms = world.garrisons.getPendingAlarms();
    showAlarm(alarms.empty() ? nullptr : &alarms.front());
    showMissileAlarm();
    _tools->setVisible(shownScene() != BASE_SCENE);
    if (shownScene() == BASE_SCENE) return;

    const auto invites = world.joint.getInviteList().size();
    // Invitations alone open tab 3; an alarm takes precedence and opens tab 1. One alarm and two
    // invitations give tab 1 and a badge of 3.
    _radarTab = alarms.empty() && invites > 0 ? 3 : 1;
    _radar->setBadge(int(alarms.size() + invites));
    _reports->setBadge(the<MailManager>().getEMailWDtotal());
    _miniMap->show();
    showPlace();
    showShield();
  }

  static const PlayerBuff* baseShield() {
    return the<CommanderManager>().buffs.getBuffInfoByType(CommanderBuffs::baseShield);
  }

  void showShield() {
    const auto* shield = baseShield();
    _shield->removeChildren();
    _shield->setVisible(shield && shownScene() == WORLD_SCENE);
    if (!shield) return;
    // buffLeft is a remaining time, so the server time is added to get the moment the countdown
    // runs to.
    auto time = countdownTo(getServerTime() + CommanderBuffs::buffLeft(*shield));
    _shield->add(look::inset({}, {row({.gap = 8, .padding = {10, 0}, .height = 48},
                                      {brassIcon("checked-shield", 22), time})}));
  }

  void showAlarm(const AlarmInfo* alarm) {
    // The bar is kept while troop and time stamp are those remembered, as building it anew would
    // restart its blinking. No alarm counts as troop 0. The stamp is compared too, so that a
    // changed time for the same troop reaches the countdown.
    if (std::exchange(_alarmTroop, alarm ? alarm->troopId : 0) == (alarm ? alarm->troopId : 0) &&
        (!alarm || std::exchange(_alarmStamp, alarm->timeLeft.at) == alarm->timeLeft.at))
      return;
    _alarm->removeChildren();
    if (!alarm) return;
    _alarm->add(alarmBar(alarmText(*alarm), alarm->timeLeft, [] { open(MapRadarMod{}); }));
  }

  // Missiles miss a base that is shielded or has moved away. An own attack ends the shield.
  static bool willHit(const MissileInfo& missile) {
    const auto& world = the<WorldManager>();
    // An own march against a player on WorldMap that has less time left than the missile counts as
    // ending the shield. With 40 left for the march and 60 for the missile the shield is ignored;
    // with 90 for the march it still protects.
    const bool staysShielded =
        baseShield() && std::ranges::none_of(world.marches.getTaskTroopList(), [&](auto& each) {
          return each.second.type == GameDef::TROOP_PLAYER && each.second.mapId == WorldMap &&
                 getTroopValue(each.second).left < double(missile.leftTime.left());
        });
    return missile.defId == Game::current().roleId() && !staysShielded &&
           missile.pos == world.getSelfPos();
  }

  void showMissileAlarm() {
    const MissileInfo* next = nullptr;
    for (const auto& missile : the<SuperWeaponManager>().getMissileTargetList()) {
      const bool isSooner = !next || missile.leftTime.left() < next->leftTime.left();
      if (willHit(missile) && isSooner) next = &missile;
    }
    if (std::exchange(_alarmMissile, next ? next->id : 0) == (next ? next->id : 0)) return;
    _missileAlarm->removeChildren();
    if (!next) return;
    // The tap handler keeps the id and not the pointer, which leads into a list that may have
    // changed by the time of the tap.
    _missileAlarm->add(
        alarmBar(getLang("super_alarm_bar", colored(next->atkName, COLOR_6)), next->leftTime,
                 [id = next->id] { the<SuperWeaponManager>().reqMissileTargetInfo(id); }));
  }

  static NodeRef alarmBar(const std::string& text, const Countdown& left,
                          std::function<void()> tapped) {
    auto sign = make<Sprite>(look::icon("hazard-sign", 30, {look::shades(COLOR_6), 1.5f, 2}));
    sign->run(forever(sequence({fadeTo(0.4, 90), fadeIn(0.4)})));
    auto time = countdownLabel(left);
    time->setStyle(look::bodyText(20, look::palette::amber));
    auto bar = look::panel({}, {row({.gap = 10, .padding = {14, 8}},
                                    {sign, grow(richText(text, look::bodyText())), time})});
    onTap(*bar, std::move(tapped));
    return bar;
  }

  BoxRef _tools;
  const Ref<MiniMap> _miniMap = make<MiniMap>();
  const Ref<Label> _place = make<Label>("", look::bodyText());
  const BoxRef _shield = stack({}), _alarm = row({.padding = {8, 0}, .along = Align::Start}, {});
  const BoxRef _missileAlarm = row({.padding = {8, 4}, .along = Align::Start}, {});
  Ref<look::Button> _operations, _radar, _reports;
  WorldUtil::Tile _shownTile{-1, -1};
  std::int32_t _radarTab = 1;
  std::int64_t _alarmTroop = 0, _alarmMissile = 0;
  double _alarmStamp = 0;
};
const ModuleRow<MapHudModule, MapHudMod> table{{.onLayer = MAIN_LAYER, .exitClose = false}};

}  // namespace
}  // namespace kite
