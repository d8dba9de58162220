#pragma once
#include "engine/node.h"
#include "look/pictures.h"

namespace look {

// A node that wears a painted part. Outline and shadow of the part reach beyond the node's size.
class Plate : public engine::Node {
 public:
  explicit Plate(engine::PictureRef part = nullptr);  // as large as the part
  Plate(engine::PictureRef part, Size size);
  void wear(engine::PictureRef part, engine::Border reach = picture::bleed);
  void draw(engine::Pen& pen) const override;

 private:
  engine::PictureRef _part;
  engine::Border _reach = picture::bleed;
};

}  // namespace look
