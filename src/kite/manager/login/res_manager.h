#pragma once
#include "engine/picture.h"
#include "kite/game/base_manager.h"

namespace kite {

// Paints pictures and loads sounds ahead of their use, one at a time, so that the first screens
// come without a jerk. The pictures of the login fill the first 99 percent of the loading bar.
class ResManager final : public BaseManager {
 public:
  void beginLoadRes();
  void beginLoadAudio();
  void beginLoadNewbeeAudio();
  void beginLoadAfterEnterScene();
  void stop();
  void clearData() { _held->clear(); }  // lets the pictures go that no screen shows

 private:
  void registerAll() override;
  void paint(const engine::PictureRef& picture);
  void preloadSounds(std::int32_t preloadType, std::string_view timer, double pause);

  PerLogin<std::vector<engine::PictureRef>> _held{this};
  const engine::NodeRef _ground = engine::make<engine::Node>();  // below all other layers
};

}  // namespace kite
