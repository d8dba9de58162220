/*
 * Covers the screen for pop-ups, transitions and pauses. The backdrop belongs to the node it is
 * given, while the flash and the touch mask go to the plot layer and remove themselves, so callers
 * have nothing to clean up.
 */
#include "kite/kit/ui_manager.h"

#include "engine/sprite.h"
#include "kite/game/game.h"
#include "kite/kit/layer_manager.h"
#include "look/theme.h"

namespace kite {
namespace {

constexpr double fadeSeconds = 0.05;
constexpr int aboveMasks = 100000;

engine::NodeRef cover(engine::Color color) {
  return engine::grow(engine::make<engine::Fill>(engine::Size{}, color));
}

}  // namespace

void addUIShowEffect(engine::Box& node, std::function<void()> clickHandler, int opacity) {
  constexpr auto name = "layerColorBg";
  if (auto* former = node.find(name)) former->remove();
  auto color = look::palette::dimmer;
  // `opacity` has to lie between 0 and 255: the cast keeps eight bits, so 256 would become 0.
  color.a = std::uint8_t(opacity);
  auto backdrop = cover(color);
  backdrop->setName(name)->setOpacity(0);
  // Without a handler an empty one is set, so the backdrop still takes the taps.
  engine::onTap(*backdrop, clickHandler ? std::move(clickHandler) : [] {},
                {.look = engine::TapStyle::Look::None});
  backdrop->run(engine::fadeIn(fadeSeconds));
  // The negative order puts it behind the content of the node.
  node.add(backdrop, -1);
}

void swichWithBackMask() {
  auto flash = cover(engine::Color::hex(0x000000));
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
