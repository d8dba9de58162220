#pragma once
#include <functional>

#include "engine/sprite.h"

namespace look {

// A ground that is painted for the room it gets, so that nothing in it is stretched on tall
// screens.
class FittedPicture final : public engine::Sprite {
 public:
  using Painter = std::function<engine::PictureRef(engine::Size)>;
  explicit FittedPicture(Painter paint, engine::Size wanted = {});
  void giveSize(engine::Size size) override;

 private:
  const Painter _paint;
};

}  // namespace look
