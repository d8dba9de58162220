#include "kite/module/world_module/map_scene.h"

#include "kite/kit/world_pixels.h"
#include "look/scenery/buildings.h"
#include "look/scenery/motion.h"
#include "look/widgets/name_plate.h"

namespace kite {

using namespace engine;

namespace {

// Around all tiles of the largest map.
Rect wholeMap() {
  constexpr int last = WorldUtil::WORLD_MAX_TILE - 1;
  const float left = look::worldPoint(0, last).x, right = look::worldPoint(last, 0).x;
  const float bottom = look::worldPoint(last, last).y;
  return {left, bottom, right - left, look::worldPoint(0, 0).y - bottom};
}

}  // namespace

MapScene::MapScene(std::uint32_t seed, WorldUtil::Tile first)
    : Scene(wholeMap(), {0.6f, 1.25f}), _seed(seed) {
  view().onMove([this] { layGround(); });
  goTo({float(first.x), float(first.y)}, 0);
}

void MapScene::goTo(Point tile, double seconds) {
  view().lookAt(look::worldPoint(tile.x, tile.y), seconds);
}

// Only what is seen has ground, and what may be seen next.
void MapScene::layGround() {
  constexpr float side = look::worldGroundSide, around = side / 2;
  const Rect seen = view().seen();
  const auto cell = [](float at) { return int(std::floor(at / side)); };
  const int left = cell(seen.x - around), right = cell(seen.x + seen.width + around);
  const int bottom = cell(seen.y - around), top = cell(seen.y + seen.height + around);
  const Rect cells{float(left), float(bottom), float(right), float(top)};
  if (cells == _laid) return;
  _laid = cells;
  std::erase_if(_ground, [&](auto& each) {
    const auto [column, row] = each.first;
    if (column >= left && column <= right && row >= bottom && row <= top) return false;
    each.second->remove();
    return true;
  });
  for (int column = left; column <= right; ++column) {
    for (int row = bottom; row <= top; ++row) {
      auto& ground = _ground[{column, row}];
      if (ground) continue;
      ground = make<Sprite>(look::worldGround(_seed, column, row));
      ground->setAnchor(0, 0)->setPosition(float(column) * side, float(row) * side);
      objects().add(ground, -aboveObjects);
    }
  }
}

void MapScene::show(const Home& home) {
  if (home == _home) return;
  take(_home.tile);
  _home = home;
  const auto art = look::worldBase(look::palette::cyan, int(look::grandeur(int(home.level))));
  auto base = look::standing(art);
  base->setPosition(WorldUtil::numToPix(home.tile));
  auto plate = make<look::NamePlate>();
  plate->setName(int(home.level), home.name);
  plate->setPosition(base->size().width * art.anchor.x, 4);
  base->add(plate, 1);
  put(home.tile, base);
}

}  // namespace kite
