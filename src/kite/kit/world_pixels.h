#pragma once
#include "kite/rule/world/world_util.h"
#include "look/scenery/world.h"

// Where tiles lie in the map scenes.
namespace kite::WorldUtil {

inline engine::Point numToPix(std::int32_t number) {
  const Tile tile = numToTile(number);
  return look::worldPoint(tile.x, tile.y);
}
inline Tile pixToTile(engine::Point point) {
  const engine::Point tile = look::worldTile(point);
  return {int(tile.x), int(tile.y)};
}

}  // namespace kite::WorldUtil
