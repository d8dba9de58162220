/*
 * Follows one finger at a time from the item it came down on. Once it has moved beyond the tap
 * limit, drag() asks _carry for a node and keeps it under the finger; drop() takes that node away
 * and hands the result to _dropped. A touch that never got that far ends without a call.
 */
#include "engine/drag.h"

#include "engine/stage.h"

namespace engine {

DragLayer::DragLayer(std::function<NodeRef(Node&)> carried,
                     std::function<void(Node&, Node*)> dropped)
    : _carry(std::move(carried)), _dropped(std::move(dropped)) {
  listen({.began =
              [this](const Touch& touch) {
                if (_finger) return false;
                _finger = touch.finger;
                _item = itemAt(touch.at);
                return true;
              },
          .moved = [this](const Touch& touch) { drag(touch); },
          .ended = [this](const Touch& touch) { drop(itemAt(touch.at)); },
          .cancelled = [this](const Touch&) { drop(nullptr); },
          .swallow = false});
}

void DragLayer::cleaned() {
  _carry = nullptr, _dropped = nullptr;
  _items.clear();
}

NodeRef DragLayer::itemAt(Point screen) const {
  // Backwards, so that of overlapping items the one added last is found.
  for (auto item = _items.rbegin(); item != _items.rend(); ++item)
    if ((*item)->shown() && (*item)->hit((*item)->fromScreen(screen))) return *item;
  return nullptr;
}

void DragLayer::drag(const Touch& touch) {
  if (!_item) return;
  if (!_carried) {
    Point way = touch.moved();
    if (std::max(std::abs(way.x), std::abs(way.y)) <= TapStyle{}.limit) return;
    _carried = _carry(*_item);
    if (!_carried) {
      // Without an item the rest of this touch does nothing.
      _item = nullptr;
      return;
    }
    add(_carried);
    stage()->claim(touch.finger, *this);
  }
  _carried->setPosition(fromScreen(touch.at));
}

void DragLayer::drop(NodeRef onto) {
  _finger.reset();
  // The members are emptied before _dropped is called, so the handler finds no drag under way.
  NodeRef item = std::exchange(_item, nullptr), carried = std::exchange(_carried, nullptr);
  if (!carried) return;
  carried->remove();
  if (auto dropped = _dropped) dropped(*item, onto == item ? nullptr : onto.get());
}

}  // namespace engine
