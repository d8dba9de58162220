/*
 * Paints a generated picture of one map and lays city marks and pins over it, in a view that can
 * be dragged and zoomed. Tile numbers become picture points in pointOf, which the ground, the
 * marks and the first look at the map share. show() throws the old marks away and builds new ones
 * from the present state of the city war; followZoom then scales them against the zoom, as it does
 * again whenever the view moves.
 */
#include "kite/module/city_module/map/overview_map.h"

#include "kite/manager/role/role_manager.h"
#include "kite/manager/world/world_manager.h"
#include "look/festive/banner.h"
#include "look/icons.h"
#include "look/scenery/realm.h"
#include "look/scenery/world.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

constexpr Size pictureSize{1760, 1320};
// The map opens at zoom 1. Names show from there on, and the names of corps a little closer.
constexpr float farthest = 1 / 3.0f, nearest = 3.5f / 3, namesFrom = 0.999f, corpsFrom = 3.2f / 3;

// Tiles are slanted as on the map itself, but less flat. The picture's y runs upward.
Point pointOf(std::int32_t mapId, std::int32_t pos) {
  // Tile x - y gives the way across and x + y the way down. On a map 100 tiles wide, tile (50, 50)
  // lands in the middle at (880, 660), tile (0, 0) at the top edge with y = 1320, and tile (99, 0)
  // at x = 1786, a little beyond the right edge.
  const auto [x, y] = WorldUtil::numToTile(pos);
  const auto side = float(tileMap(mapId).width());
  return {pictureSize.width * (0.5f + float(x - y) / side * 0.52f),
          pictureSize.height * (0.5f - (float(x + y) / side - 1) * 0.5f)};
}

NodeRef groundOf(std::int32_t mapId) {
  std::vector<Point> sites;
  for (const auto& city : config<ChengShiCfg>()) {
    if (city.kuafu != mapId) continue;
    const auto [x, y] = pointOf(mapId, tileOf(city));
    // The ground picture takes its sites with y counted downward, so the upward y is turned round
    // here.
    sites.push_back({x, pictureSize.height - y});
  }
  auto ground = make<Sprite>(
      look::realm(std::uint32_t(mapId), {0, 0, pictureSize.width, pictureSize.height}, sites));
  ground->setAnchor(0, 0);
  auto scene = make<Node>();
  scene->add(ground);
  return scene;
}

NodeRef sign(const char* icon, float size, Color color) {
  return make<Sprite>(look::icon(icon, size, {.shades = look::shades(color), .outline = 2}));
}

// The more attacks are on their way, the faster it blinks.
NodeRef warning(std::int32_t warStatus) {
  // Each fade lasts two thirds of a second at status 1, a third at 2 and a sixth at anything else;
  // cityMark leaves out status 0 beforehand.
  const double fade = warStatus == 1 ? 2 / 3.0 : warStatus == 2 ? 1 / 3.0 : 1 / 6.0;
  auto swords = sign("crossed-swords", 44, COLOR_6);
  swords->run(forever(sequence({fadeTo(fade, 60), fadeIn(fade)})));
  return swords;
}

}  // namespace

CityOverviewMap::CityOverviewMap(std::int32_t mapId, std::function<void(std::int32_t)> tapped)
    : CityOverviewMap(groundOf(mapId), mapId, std::move(tapped)) {}

// The scene is built before this constructor runs, because the base class needs it first and the
// marks are then hung into the same node.
CityOverviewMap::CityOverviewMap(NodeRef scene, std::int32_t mapId,
                                 std::function<void(std::int32_t)> tapped)
    : ZoomView(scene, {0, 0, pictureSize.width, pictureSize.height}, {farthest, nearest}),
      _mapId(mapId),
      _tapped(std::move(tapped)),
      _marks(make<Node>()) {
  scene->add(_marks, 1);
  onMove([this] { followZoom(); });
  lookAt(pointOf(mapId, the<WorldManager>().getLastPos(toClientSceneId(mapId))));
}

void CityOverviewMap::show(std::int32_t selectedId) {
  _marks->removeChildren();
  for (const auto& row : config<ChengShiCfg>()) {
    const auto* battle = cityWar().getCityStatusInfoByCityId(row.id);
    if (battle && row.kuafu == _mapId && row.showonmap != 0 && row.zhongli == 0)
      put(cityMark(CityView(row.id), *battle, row.id == selectedId), pointOf(_mapId, tileOf(row)));
  }
  const auto& world = the<WorldManager>();
  const auto pin = [&](std::int32_t pos, Color color, float height, float size = 42) {
    auto mark = make<Node>();
    auto arrow = sign("position-marker", size, color);
    arrow->setPosition(0, height);
    mark->add(arrow);
    // Tiles in the corners of the map lie at the edge of the picture, or a little beyond it.
    const auto [x, y] = pointOf(_mapId, pos);
    // A pin of size 42 keeps x between 21 and 1739, and its y low enough for the raised arrow to
    // fit under the top edge. The lift of 1320 gives it an order above 0, while cities have theirs
    // at 0 or below, so pins cover cities.
    put(mark,
        {std::clamp(x, size / 2, pictureSize.width - size / 2),
         std::min(y, pictureSize.height - height - size / 2)},
        int(pictureSize.height));
  };
  const int scene = toClientSceneId(_mapId);
  const auto home = world.getSelfPos(scene);
  // Newcomers live just below the capital, whose name must stay readable.
  if (world.hasBaseOn(scene)) pin(home, COLOR_2, 0, 32);
  if (selectedId != 0) {
    pin(CityView(selectedId).pos(), look::palette::gold, 72);
  } else if (world.getLastPos(scene) != home) {
    pin(world.getLastPos(scene), look::palette::gold, 18);
  }
  // New marks have neither the right scale nor the right names showing until this runs.
  followZoom();
}

NodeRef CityOverviewMap::cityMark(const CityView& city, const CityBattleStatus& battle,
                                  bool isSelected) {
  // Only in these two states does the city count as someone's. Otherwise corpsId is 0, which drops
  // the holder's name and, unless the city is selected, the ring.
  const bool showsHolder = battle.status == MapHeld || battle.status == MapTaken;
  const auto corpsId = showsHolder ? city.sideOf(battle.corpsId) : 0;
  auto mark = make<Node>();
  const auto add = [&](NodeRef part, float x, float y, const char* name = "") {
    part->setSize(part->wantedSize(Node::unlimited));
    part->setPosition(x, y)->setName(name);
    mark->add(std::move(part));
  };
  auto town = make<Sprite>(cityArt(city.cfg, corpsId).picture);
  const float width = 92 + 28 * float(city.cfg.showonmap), below = -width * 0.28f;
  town->setSize({width, width * town->size().height / town->size().width});
  if (isSelected) town->setFilter({1.3f, 1.3f, 1.3f});
  if (battle.status == MapClosed) town->setFilter({0.6f, 0.6f, 0.6f, true});
  auto name = look::pill(
      {make<Label>(city.nameAndLevel(),
                   look::bodyText(15, isSelected ? look::palette::gold : holderColor(corpsId)))},
      26);
  // Picture and name both answer taps. The id is copied into the handler, as the CityView passed
  // in by show() is gone by then, and a pinch does not count as a tap.
  for (const NodeRef& part : {NodeRef(town), NodeRef(name)})
    onTap(*part,
          [this, id = city.cfg.id] {
            if (!pinched()) _tapped(id);
          },
          {.through = true});
  if (corpsId != 0 || isSelected) {
    auto ring = make<Sprite>(
        look::worldRing(isSelected ? look::palette::gold : holderColor(corpsId)).picture);
    ring->setSize({width * 1.45f, width * 0.75f});
    add(ring, 0, 4);
  }
  add(town, 0, 8, ("city" + std::to_string(city.cfg.id)).c_str());
  if (battle.status == MapClosed) add(sign("padlock", 42, COLOR_1), 0, 12);
  if (battle.status == MapTaken) {
    add(look::festive::tag(getLang("cityBattle_1062"), corpsId == role().junTuanId
                                                           ? look::ButtonKind::Blue
                                                           : look::ButtonKind::Red),
        0, below + 24);
  }
  if (battle.warStatus != 0) add(warning(battle.warStatus), width * 0.36f, 44);
  add(name, 0, below - 2, "name");
  add(make<Label>(showsHolder ? city.heldBy(battle.corpsId, battle.corpsName).name : "",
                  look::outlinedText(15, holderColor(corpsId))),
      0, below - 26, "corps");
  return mark;
}

void CityOverviewMap::put(NodeRef mark, Point at, int lift) {
  mark->setPosition(at);
  // Marks lower on the picture get the higher order and overlap those behind: y = 300 gives -300,
  // which lies above the -900 of y = 900.
  _marks->add(std::move(mark), lift - int(at.y));
}

void CityOverviewMap::followZoom() {
  for (const auto& mark : _marks->children()) {
    // At zoom 0.5 a mark is scaled by 2 and so keeps its size on the screen. Pins have no child
    // called name or corps, hence the null checks below.
    mark->setScale(1 / zoom());
    if (auto* name = mark->child("name")) name->setVisible(zoom() >= namesFrom);
    if (auto* corps = mark->child("corps")) corps->setVisible(zoom() >= corpsFrom);
  }
}

}  // namespace kite
