#pragma once
#include "engine/picture.h"
#include "kite/game/base_manager.h"

namespace kite {

// Paints the large pictures of the first screens while the player looks at the loading bar, one a
// frame, so that the main screen comes without a jerk.
class ResManager final : public BaseManager {
 public:
  void beginLoadRes();
  void stop();

 private:
  bool loadNext();

  PerLogin<std::vector<engine::PictureRef>> _waiting{this};
  const engine::NodeRef _ground = engine::make<engine::Node>();  // below all other layers
};

}  // namespace kite
