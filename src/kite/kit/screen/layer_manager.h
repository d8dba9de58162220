#pragma once
#include <map>

#include "engine/box.h"
#include "engine/stage.h"

namespace kite {

// The layers of the screen, each above the one before it in LayerManager's list.
enum LAYER : int {
  UNKNOW_LAYER = 0,
  HELL_LAYER = 1,
  MAGMA_LAYER = 2,
  ORE_LAYER = 3,
  GROUND_LAYER = 4,
  EFFECT_LAYER = 5,
  OBJECT_LAYER = 6,
  AIR_LAYER = 7,
  CLOUD_LAYER = 8,
  SKY_LAYER = 9,
  SCENE_LAYER = 10,  // the world, below all others
  MAIN_LAYER = 11,   // parts of the main screen
  FRAME_LAYER = 12,  // full-screen windows
  ALERT_LAYER = 13,  // alerts and pop-ups
  PLOT_LAYER = 14,   // masks, guides, the developer console
};

// Each layer is a stack as large as the screen; what is added lies in its middle, or fills it with
// engine::grow.
class LayerManager {
 public:
  LayerManager();
  engine::Box* getLayer(int layerId) const;  // none for those that are not in use
  // The world is not drawn for as long as the returned token is held.
  std::shared_ptr<void> hideScene();

 private:
  engine::Owner _owner;
  std::map<int, engine::BoxRef> _layers;
  int _covers = 0;
};

}  // namespace kite
