#pragma once
#include "kite/event/world/scene.h"
#include "kite/game/base_manager.h"

namespace kite {

// Leads from the base to the maps and back.
class WorldManager final : public BaseManager {
 public:
  enum class Move : std::uint8_t { Jump, Glide };
  // Shows a scene, at a place of it if one is given.
  void changeScene(int id, std::optional<engine::Point> place = {}, Move move = Move::Jump,
                   double moveTime = 0.3);

 private:
  void registerAll() override;
};

}  // namespace kite
