/*
 * Lays one invisible node over the plot layer and takes it off again, at once or after a delay.
 * Both calls go by whether `_mask` is empty, so repeated shows or hides change nothing.
 */
#include "kite/kit/screen/full_mask_manager.h"

#include "engine/log.h"

namespace kite {
namespace {

constexpr auto hideTimer = "FullMaskManager:hideMask";
constexpr int maskOrder = 11111;

}  // namespace

void FullMaskManager::showMask(std::string_view reason) {
  // Comes before the early return, so that a delayed hide from earlier cannot end this newer show.
  removeCaller(hideTimer);
  if (*_mask) return;
  engine::logRoutine("FullMaskManager:showMask, reason = " + std::string(reason));
  const auto& node = (*_mask = std::make_unique<Mask>())->node;
  node->setName("layerColorBg")->listen({});
  the<LayerManager>().getLayer(PLOT_LAYER)->add(engine::grow(node), maskOrder);
}

void FullMaskManager::hideMask(std::string_view reason, std::optional<double> hideDelayTime) {
  if (!*_mask) return;
  if (hideDelayTime)
    return addCaller(
        hideTimer, [this, why = std::string(reason)] { hideMask(why); }, 1, *hideDelayTime);
  engine::logRoutine("FullMaskManager:hideMask, reason = " + std::string(reason));
  removeCaller(hideTimer);
  _mask->reset();
}

}  // namespace kite
