#pragma once
#include "engine/node.h"
#include "engine/picture.h"

// Small things of the fight screen.
namespace kite {

// Clockwise from straight up, as pictures of things that fly are turned.
float headingOf(engine::Point way);

// A shot that waits for `delay`, flies straight to where its target stands now, and is gone.
inline constexpr double bulletFlight = 0.3;  // seconds
engine::NodeRef bullet(engine::PictureRef picture, engine::Point from, engine::Point to,
                       double delay);

// The last few lines about the fight, the newest on top.
class MessageStack final : public engine::Node {
 public:
  static constexpr std::size_t maxQueueLength = 4;
  void push(engine::NodeRef line);  // without a line, it only places the others again
};

}  // namespace kite
