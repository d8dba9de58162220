#include "look/widgets/plate.h"

#include "engine/pen.h"

namespace look {

using namespace engine;

using picture::bleed;

Plate::Plate(PictureRef part) : _part(std::move(part)) {
  if (_part)
    setSize({_part->size.width - bleed.left - bleed.right,
             _part->size.height - bleed.top - bleed.bottom});
}

Plate::Plate(PictureRef part, Size size) : Node(size), _part(std::move(part)) {}

void Plate::wear(PictureRef part, Border reach) {
  _part = std::move(part);
  _reach = reach;
}

void Plate::draw(Pen& pen) const {
  if (!_part) return;
  pen.picture(_part, {-_reach.left, -_reach.bottom, size().width + _reach.left + _reach.right,
                      size().height + _reach.top + _reach.bottom});
}

}  // namespace look
