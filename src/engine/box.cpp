/*
 * Measures children and places them in a column, a row or a stack. Both passes start from items(),
 * which lists the visible children with the sizes they want: wantedSize() combines these into the
 * size of the box, while layout() divides the size the box has been given and hands each child its
 * rectangle through put(). The builders at the end make a box and lay it out at once.
 */
#include "engine/box.h"

namespace engine {
namespace {

// How far from the start a thing lies that leaves so much room. Whole points keep edges sharp.
float offset(Align align, float room) {
  // A child that is too large makes the room negative: in the middle, -5 gives -3, so it sticks
  // out on both sides.
  return align == Align::Middle ? std::floor(room / 2) : align == Align::End ? room : 0;
}

float stretched(Align align, float wanted, float room) {
  return align == Align::Fill || wanted == 0 ? room : wanted;
}

BoxRef laidOut(Box::Flow flow, const BoxStyle& style, std::vector<NodeRef> children) {
  auto box = make<Box>(flow, style, std::move(children));
  box->layoutNow();
  return box;
}

}  // namespace

Box::Box(Flow flow, BoxStyle style, std::vector<NodeRef> children)
    : Node({style.width, style.height}), _flow(flow), _style(style) {
  for (auto& child : children)
    if (child) add(std::move(child));
}

// The visible children and what they want. Those that grow in a row share the width that is left.
std::vector<Box::Item> Box::items(float widest) {
  std::vector<Item> items;
  float left = widest, shares = 0;
  for (auto& child : children()) {
    if (!child->_visible) continue;
    items.push_back({child.get(), {}});
    shares += child->_growth;
  }
  if (_flow != Flow::Row) {
    for (auto& item : items) item.size = item.node->wantedSize(widest);
    return items;
  }
  if (!items.empty()) left -= _style.gap * float(items.size() - 1);
  // Children that do not grow are measured first, since the others share what these leave. With a
  // width of 300, gaps of 10 and children of width 50, growth 1 and growth 3, 230 is left, which
  // makes 57.5 and 172.5.
  for (auto& item : items) {
    if (item.node->_growth > 0) continue;
    item.size = item.node->wantedSize(std::max(0.0f, left));
    left -= item.size.width;
  }
  for (auto& item : items) {
    if (item.node->_growth == 0) continue;
    float share = std::max(0.0f, left) * item.node->_growth / shares;
    item.size = item.node->wantedSize(share);
    // Without a limit there is no real share to hand out, so the child keeps the width it wants.
    if (share < unlimited) item.size.width = share;
  }
  return items;
}

Size Box::wantedSize(float widest) {
  // The last answer holds only for the same width and while no new layout is due; otherwise the
  // children are asked again.
  if (!_needsLayout && widest == _asked) return _wanted;
  _asked = widest;
  auto& pad = _style.padding;
  // A width of its own replaces the offered one, because it is also the width reported below.
  auto items = this->items((_ownSize.width > 0 ? _ownSize.width : widest) - pad.left - pad.right);
  Size all;
  float gaps = items.empty() ? 0 : _style.gap * float(items.size() - 1);
  if (_flow == Flow::Row) all.width = gaps;
  if (_flow == Flow::Column) all.height = gaps;
  for (auto& [node, size] : items) {
    if (_flow == Flow::Stack && node->_growth > 0) continue;
    all.width = _flow == Flow::Row ? all.width + size.width : std::max(all.width, size.width);
    all.height =
        _flow == Flow::Column ? all.height + size.height : std::max(all.height, size.height);
  }
  _wanted = {all.width + pad.left + pad.right, all.height + pad.top + pad.bottom};
  if (_ownSize.width > 0) _wanted.width = _ownSize.width;
  if (_ownSize.height > 0) _wanted.height = _ownSize.height;
  return _wanted;
}

void Box::layout() {
  auto& pad = _style.padding;
  Size room{_size.width - pad.left - pad.right, _size.height - pad.top - pad.bottom};
  auto items = this->items(room.width);
  if (_flow == Flow::Stack) {
    for (auto& [node, size] : items) {
      if (node->_growth > 0) {
        put(*this, *node, {0, 0, _size.width, _size.height});
        continue;
      }
      size = {stretched(_style.across, size.width, room.width),
              stretched(_style.along, size.height, room.height)};
      put(*this, *node,
          {pad.left + offset(_style.across, room.width - size.width),
           pad.top + offset(_style.along, room.height - size.height), size.width, size.height});
    }
    return;
  }

  auto along = _flow == Flow::Row ? &Size::width : &Size::height;
  auto across = _flow == Flow::Row ? &Size::height : &Size::width;
  float gaps = float(items.size()) - 1, left = room.*along - _style.gap * gaps, shares = 0;
  for (auto& [node, size] : items) {
    // In a column a grower's wanted height does not count: it gets its part of the rest below. In
    // a row, items() has already set the widths.
    if (_flow == Flow::Column && node->_growth > 0) size.height = 0;
    left -= size.*along;
    shares += node->_growth;
  }
  left = std::max(0.0f, left);
  if (_flow == Flow::Column && shares > 0) {
    for (auto& [node, size] : items)
      if (node->_growth > 0) size.height = left * node->_growth / shares;
    // The growers have used up the rest, so neither the gaps nor the starting offset may hand it
    // out again.
    left = 0;
  }
  // With Fill, a rest of 60 and three children, a gap of 10 becomes 10 + 60 / 2 = 40. A single
  // child has no gap, and the test avoids a division by 0.
  float gap = _style.gap + (_style.along == Align::Fill && gaps > 0 ? left / gaps : 0);
  float at = offset(_style.along, left);
  for (auto& [node, size] : items) {
    size.*across = stretched(_style.across, size.*across, room.*across);
    float aside = offset(_style.across, room.*across - size.*across);
    if (_flow == Flow::Row)
      put(*this, *node, {pad.left + at, pad.top + aside, size.width, size.height});
    else
      put(*this, *node, {pad.left + aside, pad.top + at, size.width, size.height});
    at += size.*along + gap;
  }
}

BoxRef column(BoxStyle style, std::vector<NodeRef> children) {
  return laidOut(Box::Flow::Column, style, std::move(children));
}
BoxRef row(BoxStyle style, std::vector<NodeRef> children) {
  return laidOut(Box::Flow::Row, style, std::move(children));
}
BoxRef stack(BoxStyle style, std::vector<NodeRef> children) {
  return laidOut(Box::Flow::Stack, style, std::move(children));
}

NodeRef grow(NodeRef child, float share) {
  if (child) child->_growth = share;  // boxes leave out what is not there
  return child;
}
NodeRef space() { return grow(make<Node>()); }

}  // namespace engine
