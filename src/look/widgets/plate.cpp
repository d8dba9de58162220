/*
 * Stretches a painted part over a node's size plus the reach on each side, so the node's own size
 * stays free of outline and shadow.
 */
#include "look/widgets/plate.h"

#include "engine/pen.h"

namespace look {

using namespace engine;

using picture::bleed;

void drawPart(Pen& pen, const PictureRef& part, Size size, Border reach) {
  pen.picture(part, {-reach.left, -reach.bottom, size.width + reach.left + reach.right,
                     size.height + reach.top + reach.bottom});
}

Plate::Plate(PictureRef part) : _part(std::move(part)) {
  // If the bleed were 4 on each side, a part 72 wide would make a node 64 wide.
  if (_part)
    setSize({_part->size.width - bleed.left - bleed.right,
             _part->size.height - bleed.top - bleed.bottom});
}

Plate::Plate(PictureRef part, Size size) : Node(size), _part(std::move(part)) {}

// Leaves the node's size as it is.
void Plate::wear(PictureRef part, Border reach) {
  _part = std::move(part);
  _reach = reach;
}

void Plate::draw(Pen& pen) const {
  if (_part) drawPart(pen, _part, size(), _reach);
}

}  // namespace look
