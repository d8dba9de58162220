/*
 * Draws a window in the shape of an envelope around what a subclass supplies: height() sets its
 * size, onFlap() fills the top and below() the rest. initUI hands out one lasting box, and
 * doRefresh empties it and builds the content again, so a subclass changes what is seen by calling
 * refresh().
 */
#include "kite/module/bag_module/red_packet/envelope_module.h"

#include "look/chat.h"

namespace kite {

using namespace engine;

NodeRef EnvelopeModule::initUI() {
  look::popIn(*_window);
  return look::dimmed(_window);
}

void EnvelopeModule::doRefresh() {
  constexpr float width = 500, flapHeight = 230, sealSide = 64;
  // The column ends half a seal above the edge of the flap, at 230 - 64 / 2 = 198, so the seal
  // that follows lies across the edge.
  auto flap =
      column({.gap = 8, .padding = {30, 14, 30, 0}, .height = flapHeight - sealSide / 2}, onFlap());
  auto body = column({.gap = 12, .padding = {26, 10, 26, 26}, .across = Align::Fill}, below());
  auto content = column({.across = Align::Fill},
                        {flap, row({make<Sprite>(look::chat::seal(sealSide))}), grow(body)});
  auto corner = column({.padding = 14, .along = Align::Start, .across = Align::End},
                       {look::closeButton([this] { close(); })});
  _window->removeChildren();
  _window->add(stack({.width = width, .height = height()},
                     {make<Sprite>(look::chat::envelope({width, height()}, flapHeight)),
                      grow(content), grow(corner)}));
}

}  // namespace kite
