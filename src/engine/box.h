#pragma once
#include <vector>

#include "engine/node.h"

namespace engine {

// Where children lie when there is more room than they need. Start is the left or the top. Fill
// stretches them; along the flow of a box it spreads them with equal gaps instead.
enum class Align { Start, Middle, End, Fill };

struct Padding {
  float left = 0, top = 0, right = 0, bottom = 0;
  Padding() = default;
  Padding(float all) : Padding(all, all) {}
  Padding(float sides, float ends) : Padding(sides, ends, sides, ends) {}
  Padding(float left, float top, float right, float bottom)
      : left(left), top(top), right(right), bottom(bottom) {}
};

struct BoxStyle {
  float gap = 0;
  Padding padding = {};
  Align along = Align::Middle;
  Align across = Align::Middle;
  float width = 0, height = 0;  // 0: what the children need, or the parent gives
};

// Places its children, so that a screen is one expression without coordinates:
//
//   column({.gap = 10, .padding = 20}, {
//       title,
//       row({.gap = 8}, {icon, grow(description), button}),
//       grow(list),
//   })
//
// A hidden child takes no room; one without a size of its own fills the breadth of the box.
// Scale, rotation and moves are motion: boxes neither see them nor undo them.
class Box : public Node {
 public:
  enum class Flow { Column, Row, Stack };
  Box(Flow flow, BoxStyle style, std::vector<NodeRef> children);

  Size wantedSize(float widest) override;
  void layout() override;

 private:
  struct Item {
    Node* node;
    Size size;
  };
  std::vector<Item> items(float widest);

  Flow _flow;
  BoxStyle _style;
  float _asked = -1;  // the width it was last asked about, and its answer
  Size _wanted;
};

using BoxRef = Ref<Box>;

BoxRef column(BoxStyle style, std::vector<NodeRef> children);  // from the top down
BoxRef row(BoxStyle style, std::vector<NodeRef> children);     // from left to right
BoxRef stack(BoxStyle style, std::vector<NodeRef> children);   // each above the one before
inline BoxRef column(std::vector<NodeRef> children) { return column({}, std::move(children)); }
inline BoxRef row(std::vector<NodeRef> children) { return row({}, std::move(children)); }
inline BoxRef stack(std::vector<NodeRef> children) { return stack({}, std::move(children)); }

// The child takes the room that the others leave, or its share of it. In a stack it covers the
// whole box, padding included, and does not count for its size: backgrounds, badges.
NodeRef grow(NodeRef child, float share = 1);
NodeRef space();  // grows, and shows nothing

}  // namespace engine
