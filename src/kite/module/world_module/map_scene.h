#pragma once
#include "kite/kit/screen/scene.h"
#include "kite/rule/world/world_util.h"

namespace kite {

// A tile map: sea and land without end, and the player's own base on it.
class MapScene final : public Scene {
 public:
  // Each map has a land of its own, and a tile to look at first.
  MapScene(std::uint32_t seed, WorldUtil::Tile first);
  struct Home {
    std::int32_t tile = WorldUtil::noTile;
    std::int64_t level = 1;
    std::string name;
    friend bool operator==(const Home&, const Home&) = default;
  };
  void show(const Home& home);
  void goTo(engine::Point tile, double seconds) override;

 private:
  void layGround();

  const std::uint32_t _seed;
  Home _home;
  std::map<std::pair<int, int>, engine::NodeRef> _ground;  // by column and row
  engine::Rect _laid;
};

}  // namespace kite
