#include "kite/module/bag_module/red_packet/envelope_module.h"

#include "look/chat.h"

namespace kite {

using namespace engine;

NodeRef EnvelopeModule::initUI() {
  constexpr float width = 500, flapHeight = 230, sealSide = 64;
  _flap = column({.gap = 8, .padding = {30, 14, 30, 0}, .height = flapHeight - sealSide / 2}, {});
  _body = column({.gap = 12, .padding = {26, 10, 26, 26}, .across = Lie::Fill}, {});
  auto content = column({.across = Lie::Fill},
                        {_flap, row({make<Sprite>(look::chat::seal(sealSide))}), grow(_body)});
  auto corner = column({.padding = 14, .along = Lie::Start, .across = Lie::End},
                       {look::closeButton([this] { close(); })});
  auto window = stack({.width = width, .height = height()},
                      {make<Sprite>(look::chat::envelope({width, height()}, flapHeight)),
                       grow(content), grow(corner)});
  look::popIn(*window);
  return look::dimmed(window);
}

void EnvelopeModule::doRefresh() {
  for (const auto& [room, parts] : {std::pair{_flap, onFlap()}, {_body, below()}}) {
    room->removeChildren();
    for (const auto& part : parts)
      if (part) room->add(part);
  }
}

}  // namespace kite
