#pragma once
#include <functional>
#include <string>
#include <string_view>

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

  // What the display keeps of it, so that drawing it again needs no look-up.
  mutable Ref<Counted> texture;
};

using PictureRef = Ref<const Picture>;

inline PictureRef painted(std::string name, Size size, Picture::Painter painter,
                          Border border = {}) {
  return PictureRef(new Picture(std::move(name), size, std::move(painter), border));
}

// A file below the resource folder (png, jpg, svg). One that is missing or broken is a framed tile
// with its name as caption, in the size that `pictureSize` tells, and one line in the log.
PictureRef pictureFile(const std::string& path);

// The size that layouts count on while a picture does not exist. It stands in the resource file
// picture-sizes.txt, a line each: the beginning of the path, width, height. The longest match
// counts.
Size pictureSize(std::string_view path);

void setPictureFolder(std::string resources);  // "res" until then

}  // namespace engine
