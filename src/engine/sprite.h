#pragma once
#include "engine/node.h"
#include "engine/pen.h"
#include "engine/picture.h"

namespace engine {

// Shows a picture, stretched over the node's size; a picture with a border keeps it unstretched.
class Sprite : public Node {
 public:
  explicit Sprite(PictureRef picture = nullptr);
  void setPicture(PictureRef picture);  // takes over its size
  void setPictureKeepSize(PictureRef picture);
  const PictureRef& picture() const { return _picture; }
  void setTint(Color tint) { _tint = tint; }
  void setBlend(Blend blend) { _blend = blend; }
  void draw(Pen& pen) const override;

 private:
  PictureRef _picture;
  Color _tint;
  Blend _blend = Blend::Normal;
};

// A colored rectangle.
class Fill : public Node {
 public:
  Fill(Size size, Color color) : Node(size), _color(color) {}
  void setColor(Color color) { _color = color; }
  void draw(Pen& pen) const override { pen.fill({0, 0, size().width, size().height}, _color); }

 private:
  Color _color;
};

}  // namespace engine
