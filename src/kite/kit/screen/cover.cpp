/*
 * Finds out whether something that takes touches lies above a window or the main screen. Nodes
 * that are only looked at, such as tips, don't count as a cover.
 */
#include "kite/kit/screen/cover.h"

#include <algorithm>
#include <span>

#include "kite/game/game.h"
#include "kite/kit/screen/layer_manager.h"

namespace kite {
namespace {

// One node that takes touches is enough, however deep it lies, but an invisible node rules out all
// below it.
bool takesTouches(const engine::Node& node) {
  return node.visible() && (node.touches() || std::ranges::any_of(node.children(), [](auto& child) {
                              return takesTouches(*child);
                            }));
}

bool anyCovers(std::span<const engine::NodeRef> nodes) {
  return std::ranges::any_of(nodes,
                             [](auto& node) { return node->order() >= 0 && takesTouches(*node); });
}

}  // namespace

bool isAlertLayerTaken() {
  return anyCovers(the<LayerManager>().getLayer(ALERT_LAYER)->children());
}

LAYER layerToOpenOn(LAYER own) {
  return own == FRAME_LAYER && isAlertLayerTaken() ? ALERT_LAYER : own;
}

bool isWindowOpen() {
  return anyCovers(the<LayerManager>().getLayer(FRAME_LAYER)->children()) || isAlertLayerTaken();
}

// The window has to be a direct child of one of the two layers; for others the answer is false.
// Only the children after it count, and for the frame layer also the alert layer.
bool isCovered(const engine::Node& window) {
  const auto& layers = the<LayerManager>();
  const engine::Node* const layer = window.parent();
  const bool isFrame = layer == layers.getLayer(FRAME_LAYER);
  if (!isFrame && layer != layers.getLayer(ALERT_LAYER)) return false;
  const std::span all(layer->children());
  const auto own = std::ranges::find(all, &window, &engine::NodeRef::get);
  return anyCovers({own + 1, all.end()}) || (isFrame && isAlertLayerTaken());
}

}  // namespace kite
