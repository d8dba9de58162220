#pragma once
#include <functional>
#include <string>

#include "engine/geometry.h"
#include "engine/ref.h"

namespace engine {

class Canvas;

// Border widths that keep their size when a picture is stretched (nine-patch).
struct Border {
  float left = 0, top = 0, right = 0, bottom = 0;
  bool any() const { return left + top + right + bottom > 0; }
};

// Something that can be shown: a name, a size in points, and how it comes about. It knows its
// size at once; pixels are made when it is first drawn, for the density of the display, and
// shared by all pictures of the same name.
class Picture : public Counted {
 public:
  using Painter = std::function<void(Canvas&)>;

  Picture(std::string pictureName, Size natural, Painter painter, Border edges = {})
      : name(std::move(pictureName)), size(natural), border(edges), paint(std::move(painter)) {}

  const std::string name;
  const Size size;
  const Border border;
  const Painter paint;
};

using PictureRef = Ref<const Picture>;

inline PictureRef painted(std::string name, Size size, Picture::Painter painter,
                          Border border = {}) {
  return PictureRef(new Picture(std::move(name), size, std::move(painter), border));
}

// A file below the resource folder. One that is missing or broken is a framed tile with its name
// as caption, in the size that `pictureSize` tells.
PictureRef pictureFile(const std::string& path);

}  // namespace engine
