/*
 * Draws a picture over the node's whole size, or nothing without one.
 */
#include "engine/sprite.h"

namespace engine {

Sprite::Sprite(PictureRef picture) { setPicture(std::move(picture)); }

void Sprite::setPicture(PictureRef picture) {
  // Must come before the move, which empties the parameter.
  setSize(picture ? picture->size : Size{});
  _picture = std::move(picture);
}

void Sprite::setPictureKeepSize(PictureRef picture) { _picture = std::move(picture); }

void Sprite::draw(Pen& pen) const {
  if (_picture) pen.picture(_picture, {0, 0, size().width, size().height}, _tint, _blend);
}

}  // namespace engine
