#pragma once
#include "engine/node.h"

namespace engine {

// Items that can be dragged onto each other. The items stay where they are: something else follows
// the finger, and the owner decides what a drop means. It lies above its items, has no size of its
// own, and lets taps through to them.
class DragLayer : public Node {
 public:
  // `carried` gives what follows the finger, or nothing when the item stays; `dropped` comes after
  // each drag, with the item below the finger or nothing.
  DragLayer(std::function<NodeRef(Node& item)> carried,
            std::function<void(Node& item, Node* onto)> dropped);
  void addItem(NodeRef item) { _items.push_back(std::move(item)); }

  bool hit(Point own) const override { return bool(itemAt(toScreen(own))); }

 protected:
  void cleaned() override;

 private:
  NodeRef itemAt(Point screen) const;
  void drag(const Touch& touch);
  void drop(NodeRef onto);

  std::function<NodeRef(Node&)> _carry;
  std::function<void(Node&, Node*)> _dropped;
  std::vector<NodeRef> _items;
  std::optional<int> _finger;
  NodeRef _item, _carried;
};

}  // namespace engine
