/*
 * Builds the stack of screen layers and keeps them as large as the stage. The order of the list
 * decides what lies above what, not the enum's numbers: SCENE_LAYER is 10 but lies lowest.
 */
#include "kite/kit/screen/layer_manager.h"

#include "kite/game/game.h"

namespace kite {

LayerManager::LayerManager() {
  auto& stage = the<engine::Stage>();
  for (const int layer :
       {SCENE_LAYER, HELL_LAYER, GROUND_LAYER, EFFECT_LAYER, OBJECT_LAYER, CLOUD_LAYER, SKY_LAYER,
        MAIN_LAYER, FRAME_LAYER, ALERT_LAYER, PLOT_LAYER}) {
    auto box = engine::stack({});
    box->setAnchor(0, 0);
    stage.root().add(box);
    _layers[layer] = box;
  }
  const auto fit = [this, &stage] {
    for (auto& [id, layer] : _layers) layer->setSize(stage.size());
  };
  fit();
  stage.onResize(_owner, fit);
}

// Counts the tokens: with two held, releasing one leaves the world hidden. The deleter uses this
// manager, which must therefore outlive the tokens.
std::shared_ptr<void> LayerManager::hideScene() {
  getLayer(SCENE_LAYER)->setVisible(++_covers == 0);
  return {this, [this](void*) { getLayer(SCENE_LAYER)->setVisible(--_covers == 0); }};
}

engine::Box* LayerManager::getLayer(int layerId) const {
  const auto found = _layers.find(layerId);
  return found == _layers.end() ? nullptr : found->second.get();
}

}  // namespace kite
