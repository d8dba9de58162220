#include "kite/kit/screen/ui_manager.h"

#include "engine/sprite.h"
#include "kite/game/game.h"
#include "kite/kit/screen/layer_manager.h"
#include "look/widgets/window.h"

namespace kite {
namespace {

constexpr double fadeSeconds = 0.05;
constexpr int aboveMasks = 100000;

}  // namespace

void addUIShowEffect(engine::Box& node, std::function<void()> clickHandler) {
  constexpr auto name = "layerColorBg";
  if (auto* former = node.find(name)) former->remove();
  auto backdrop = engine::grow(engine::make<look::Backdrop>(std::move(clickHandler)));
  backdrop->setName(name)->setOpacity(0)->run(engine::fadeIn(fadeSeconds));
  node.add(backdrop, -1);
}

void swichWithBackMask() {
  auto flash = engine::grow(engine::make<engine::Fill>(engine::Size{}, engine::Color::hex(0)));
  flash->setOpacity(0);
  flash->run(engine::sequence({engine::fadeIn(0.2), engine::fadeOut(0.2), engine::removeSelf()}));
  the<LayerManager>().getLayer(PLOT_LAYER)->add(flash, aboveMasks);
}

void addMaskTouch(double duration) {
  auto mask = engine::grow(engine::make<engine::Node>());
  mask->listen({});
  mask->run(engine::sequence({engine::wait(duration), engine::removeSelf()}));
  the<LayerManager>().getLayer(PLOT_LAYER)->add(mask, aboveMasks);
}

}  // namespace kite
