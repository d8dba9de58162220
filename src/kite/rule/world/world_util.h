#pragma once
#include <cmath>
#include <cstdint>

// Places on the tile maps. A tile travels, and stands in tables, as one number.
namespace kite::WorldUtil {

inline constexpr std::int32_t noTile = 999999;
inline constexpr int WORLD_MAX_TILE = 100;  // to a side of the world map

struct Tile {
  int x = 0, y = 0;
  friend bool operator==(Tile, Tile) = default;
};

constexpr std::int32_t tileToNum(int x, int y) { return x * 1000 + y; }
constexpr Tile numToTile(std::int32_t number) { return {number / 1000, number % 1000}; }

// In tiles, as ships sail: a straight line, rounded up.
inline int getTileDistance(Tile from, Tile to) {
  return int(std::ceil(std::hypot(to.x - from.x, to.y - from.y)));
}
inline int getTileDistance(std::int32_t from, std::int32_t to) {
  return getTileDistance(numToTile(from), numToTile(to));
}
// Orders tiles by their distance without rounding.
constexpr std::int64_t squaredDistance(std::int32_t from, std::int32_t to) {
  const std::int64_t x = numToTile(to).x - numToTile(from).x;
  const std::int64_t y = numToTile(to).y - numToTile(from).y;
  return x * x + y * y;
}

}  // namespace kite::WorldUtil
