#pragma once
#include "engine/node.h"
#include "engine/picture.h"

namespace engine {

enum class Blend { Normal, Additive };

// Draws a node's own things. The place, opacity, filter and clipping of the node and all above it
// are in force already; coordinates are the node's own.
class Pen {
 public:
  virtual ~Pen() = default;
  virtual void picture(const PictureRef& picture, Rect area, Color tint = {},
                       Blend blend = Blend::Normal) = 0;
  // A sector of the picture: clockwise from the top, from and to in turns (0..1).
  virtual void sector(const PictureRef& picture, Rect area, double from, double to) = 0;
  virtual void fill(Rect area, Color color) = 0;
};

}  // namespace engine
