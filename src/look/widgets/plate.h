#pragma once
#include "engine/node.h"
#include "look/pictures.h"

namespace look {

// Draws a painted part on a node of this size; outline and shadow reach beyond it.
void drawPart(engine::Pen& pen, const engine::PictureRef& part, Size size,
              engine::Border reach = picture::bleed);

// A node that wears a painted part.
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
