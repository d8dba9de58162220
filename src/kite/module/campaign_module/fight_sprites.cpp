/*
 * Supplies the flying shots and the stack of message lines for the fight screen.
 */
#include "kite/module/campaign_module/fight_sprites.h"

#include <cmath>
#include <numbers>

#include "engine/sprite.h"

namespace kite {

using namespace engine;

// The arguments are swapped on purpose: up (0, 1) gives 0 degrees and right (1, 0) gives 90.
float headingOf(Point way) { return std::atan2(way.x, way.y) * 180 / std::numbers::pi_v<float>; }

NodeRef bullet(PictureRef picture, Point from, Point to, double delay) {
  auto shot = make<Sprite>(std::move(picture));
  shot->setAnchor(0.5f, 0.85f)->setRotation(headingOf(to - from));
  shot->setPosition(from)->setVisible(false);
  shot->run(sequence({wait(delay), show(), moveTo(bulletFlight, to), removeSelf()}));
  return shot;
}

void MessageStack::push(NodeRef line) {
  constexpr float left = 15, step = 50;
  if (line) add(std::move(line));
  // The front child is the oldest line. The temporary NodeRef keeps it alive while it is being
  // removed.
  if (children().size() > maxQueueLength) NodeRef(children().front())->remove();
  for (float height = 0; const auto& shown : children())
    shown->setAnchor(0, 0.5f)->setPosition(left, height += step);
}

}  // namespace kite
