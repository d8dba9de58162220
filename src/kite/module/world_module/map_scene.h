#pragma once
#include "kite/kit/scene.h"

namespace kite {

// A tile map: sea and land without end, and the player's own base on it.
class MapScene final : public Scene {
 public:
  // Each map has a land of its own.
  explicit MapScene(int sceneId);
  void showHome(std::int32_t tile, std::int64_t level, const std::string& name);
  void goTo(engine::Point tile, double seconds) override;

 private:
  void layGround();

  const std::uint32_t _seed;
  std::map<std::pair<int, int>, engine::NodeRef> _ground;  // by column and row
  engine::Rect _laid;
};

}  // namespace kite
