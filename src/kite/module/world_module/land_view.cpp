/*
 * Draws a picture of the map around the given marks and routes, and adds the player's base when
 * the scene has one. landView gathers the tiles involved, tilesAround turns them into one
 * rectangle with the shape of the view, and positions are converted from tiles to view points
 * through that rectangle. The ground, the rings, the routes, the marks and the troops are then
 * added in that order.
 */
#include "kite/module/world_module/land_view.h"

#include <numbers>

#include "engine/sprite.h"
#include "kite/config/world/map.h"
#include "kite/manager/world/world_manager.h"
#include "kite/module/phone_height.h"
#include "kite/module/world_module/march_layer.h"
#include "look/icons.h"
#include "look/scenery/world.h"
#include "look/widgets/button.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

class Route final : public Node {
 public:
  Route(Point from, Point to, double covered, Color color)
      : _length(std::hypot(to.x - from.x, to.y - from.y)),
        _covered(_length * float(covered)),
        _color(color) {
    // The angle is turned from radians into degrees with its sign reversed. After that, draw only
    // has to work along a straight line from 0 to _length.
    const float angle = std::atan2(to.y - from.y, to.x - from.x);
    setPosition(from)->setRotation(-angle * 180 / std::numbers::pi_v<float>);
  }
  void draw(Pen& pen) const override { drawChevrons(pen, 0, _length, _covered, _color); }

 private:
  const float _length, _covered;
  const Color _color;
};

// The tiles that a view of this size shows.
Rect tilesAround(const std::vector<std::int32_t>& places, Size size) {
  constexpr float margin = 3, least = 18;
  Point low{WorldUtil::noTile, WorldUtil::noTile}, high{};
  for (const auto pos : places) {
    const auto [x, y] = WorldUtil::numToTile(pos);
    low = {std::min(low.x, float(x)), std::min(low.y, float(y))};
    high = {std::max(high.x, float(x + 1)), std::max(high.y, float(y + 1))};
  }
  const float shape = size.height / size.width;
  // The width must satisfy the minimum, the span across and the span down. A single tile at (10,
  // 10) in a view twice as wide as high asks for 18, 7 and 14, so the result is 18 by 9 tiles,
  // starting at (1.5, 6).
  const float width =
      std::max({least, high.x - low.x + 2 * margin, (high.y - low.y + 2 * margin) / shape});
  const Point middle = (low + high) * 0.5f;
  return {middle.x - width / 2, middle.y - width * shape / 2, width, width * shape};
}

PictureRef rings() {
  constexpr float side = 420;
  return painted("land/rings", {side, side}, [](Canvas& canvas) {
    for (const float radius : {60.f, 130.f, 200.f})
      canvas.circle({side / 2, side / 2}, radius, look::palette::ice.fade(0.05),
                    {look::palette::ice.fade(0.35), 1.5f});
  });
}

}  // namespace

NodeRef landView(int sceneId, std::vector<LandMark> marks, const std::vector<LandRoute>& routes) {
  const Size size{604, roomy(216, 330)};
  const auto home = the<WorldManager>().getHomePos(sceneId);
  const bool hasBase = the<WorldManager>().hasBaseOn(sceneId);
  if (hasBase) marks.push_back({home, "capitol", look::palette::brass3});
  std::vector<std::int32_t> places;
  for (const auto& mark : marks) places.push_back(mark.pos);
  for (const auto& route : routes) places.insert(places.end(), {route.from, route.to});
  // Keeps the list from being empty, since tilesAround has no bounds to work with otherwise.
  if (places.empty()) places.push_back(home);
  const Rect tiles = tilesAround(places, size);
  // Half a tile leads to the tile's middle, and the subtraction from the height turns the y axis
  // over. One step serves both axes because the rectangle has the view's shape.
  const auto at = [&](std::int32_t pos) {
    const auto [x, y] = WorldUtil::numToTile(pos);
    const float step = size.width / tiles.width;
    return Point{(float(x) + 0.5f - tiles.x) * step,
                 size.height - (float(y) + 0.5f - tiles.y) * step};
  };

  const auto* scene = config<ChangJingCfg>().find(sceneId);
  auto view = make<Node>(size);
  const auto put = [&](NodeRef node, Point place) { view->add(node->setPosition(place)); };
  put(make<Sprite>(look::worldOverview(scene ? scene->seed : 1, tiles, size)),
      {size.width / 2, size.height / 2});
  if (hasBase) put(make<Sprite>(rings()), at(home));
  for (const auto& [from, to, color, covered] : routes)
    view->add(make<Route>(at(from), at(to), covered.value_or(0), color));
  for (const auto& [pos, icon, color] : marks)
    put(make<Sprite>(look::icon(icon, 46, {look::shades(color), 2.5f, 2})), at(pos));
  // A share of 0.25 puts the troop a quarter of the way along. A share of 0 still shows one at the
  // start, while an empty share shows none.
  for (const auto& [from, to, color, covered] : routes)
    if (covered) {
      auto troop = look::roundButton("battle-tank", {}, look::ButtonKind::Green, 44);
      troop->ignoreTouches();
      put(troop, at(from) + (at(to) - at(from)) * float(*covered));
    }
  return row({.padding = {14, 12, 14, 0}},
             {look::inset({.padding = 4}, {stack({view})->setClipped(true)})});
}

}  // namespace kite
