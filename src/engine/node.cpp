#include "engine/node.h"

#include "engine/slant.h"
#include "engine/stage.h"

namespace engine {

Node::~Node() {
  for (auto& child : _children) child->_parent = nullptr;
}

void Node::add(NodeRef child, int order) {
  if (child->_parent) child->unlink();
  child->_parent = this;
  child->_order = order;
  auto above =
      std::upper_bound(_children.begin(), _children.end(), order,
                       [](int value, const NodeRef& other) { return value < other->_order; });
  _children.insert(above, child);
  askLayout();
  child->enter(_stage);
}

// The parent may hold the last reference; callers keep their own while they go on.
void Node::unlink() {
  auto& siblings = _parent->_children;
  _parent->askLayout();
  _parent = nullptr;
  _boxed = nowhere;
  siblings.erase(std::find(siblings.begin(), siblings.end(), NodeRef(this)));
}

void Node::detach() {
  if (!_parent) return;
  NodeRef self = this;
  unlink();
  enter(nullptr);
}

void Node::remove() {
  NodeRef self = this;
  detach();
  for (auto& node : branch()) {
    node->stopActions();
    // What a callback holds may end with it and change the tree: let go of it last.
    auto touches = std::move(node->_touches);
    node->cleaned();
  }
}

void Node::removeChildren() {
  while (!_children.empty()) NodeRef(_children.back())->remove();
}

std::vector<NodeRef> Node::branch() {
  std::vector<NodeRef> nodes{this};
  for (std::size_t i = 0; i < nodes.size(); ++i) {
    auto& below = nodes[i]->_children;
    nodes.insert(nodes.end(), below.begin(), below.end());
  }
  return nodes;
}

void Node::enter(Stage* stage) {
  Stage* before = _stage;
  if (before != stage)
    for (auto& node : branch()) node->_stage = stage;
  if (before) before->cancelLost();
}

Node* Node::child(std::string_view name) const {
  for (auto& child : _children)
    if (child->_name == name) return child.get();
  return nullptr;
}

Node* Node::find(std::string_view name) const {
  if (Node* found = child(name)) return found;
  for (auto& child : _children)
    if (Node* found = child->find(name)) return found;
  return nullptr;
}

bool Node::holds(const Node& node) const {
  const Node* above = node._parent;
  while (above && above != this) above = above->_parent;
  return above;
}

void Node::setOrder(int order) {
  if (order == _order) return;
  _order = order;
  if (!_parent) return;
  auto& siblings = _parent->_children;
  std::stable_sort(siblings.begin(), siblings.end(),
                   [](const NodeRef& a, const NodeRef& b) { return a->_order < b->_order; });
}

Node* Node::setName(std::string name) {
  _name = std::move(name);
  return this;
}
Node* Node::setPosition(Point position) {
  _position = position;
  return this;
}
Node* Node::setAnchor(float x, float y) {
  _anchor = {x, y};
  return this;
}
Node* Node::setSize(Size size) {
  if (size == _ownSize && size == _size) return this;
  _ownSize = _size = size;
  askLayout();
  return this;
}
Node* Node::setScale(float x, float y) {
  _scale = {x, y};
  return this;
}
Node* Node::setRotation(float degrees) {
  _rotation = degrees;
  return this;
}
Node* Node::setSkew(float xDegrees, float yDegrees) {
  _skew = {xDegrees, yDegrees};
  return this;
}
Node* Node::setVisible(bool visible) {
  if (visible == _visible) return this;
  _visible = visible;
  if (_parent) _parent->askLayout();
  if (_stage && !visible) _stage->cancelLost();
  return this;
}
Node* Node::setOpacity(int opacity) {
  _opacity = std::clamp(opacity, 0, 255);
  return this;
}
Node* Node::setClipped(bool clipped) {
  _clipped = clipped;
  return this;
}
Node* Node::setFilter(Filter filter) {
  _filter = filter;
  return this;
}

bool Node::shown() const {
  const Node* node = this;
  while (node->_visible && node->_parent) node = node->_parent;
  return _stage && node->_visible;
}

Affine Node::local() const {
  constexpr float degree = 3.14159265f / 180;
  Affine turn{_scale.x, 0, 0, _scale.y, 0, 0};
  if (_skew != Point{})
    turn = Affine{1, std::tan(_skew.y * degree), std::tan(_skew.x * degree), 1, 0, 0} * turn;
  if (_rotation != 0) {
    float c = std::cos(_rotation * degree), s = std::sin(_rotation * degree);
    turn = Affine{c, -s, s, c, 0, 0} * turn;
  }
  Point corner = turn.apply({-_anchor.x * _size.width, -_anchor.y * _size.height});
  turn.tx = _position.x + corner.x;
  turn.ty = _position.y + corner.y;
  return turn;
}

Point Node::toScreen(Point own) const {
  for (const Node* node = this; node; node = node->_parent) own = node->local().apply(own);
  return own;
}

Point Node::fromScreen(Point screen) const {
  Affine all = local();
  for (const Node* node = _parent; node; node = node->_parent) all = node->local() * all;
  return all.inverse().apply(screen);
}

Rect Node::bounds() const { return boundsOf(local(), {0, 0, _size.width, _size.height}); }

void Node::run(Action action, std::string name) {
  if (!name.empty()) stop(name);
  if (auto run = action.start())
    _actions.push_back(std::make_shared<Running>(Running{std::move(name), std::move(run)}));
}

void Node::stop(std::string_view name) {
  auto kept = _actions;  // what they hold must not end while the list changes
  std::erase_if(_actions, [&](auto& running) {
    if (running->name != name) return false;
    return running->stopped = true;
  });
}

bool Node::running(std::string_view name) const {
  return std::any_of(_actions.begin(), _actions.end(),
                     [&](auto& running) { return running->name == name; });
}

void Node::stopActions() {
  auto ended = std::move(_actions);
  _actions.clear();
  for (auto& running : ended) running->stopped = true;
}

void Node::stopAllActions() {
  for (auto& node : branch()) node->stopActions();
}

void Node::listen(TouchListener listener) {
  auto before = std::exchange(_touches, std::make_shared<TouchListener>(std::move(listener)));
  if (_stage && before) _stage->cancelLost();
}

void Node::ignoreTouches() {
  auto before = std::exchange(_touches, nullptr);
  if (_stage && before) _stage->cancelLost();
}

bool Node::hit(Point own) const { return Rect{0, 0, _size.width, _size.height}.contains(own); }

void Node::askLayout() {
  // Whoever needs a layout has told everyone above already.
  for (Node* node = this; node && !node->_needsLayout; node = node->_parent)
    node->_needsLayout = true;
}

void Node::layout() {
  for (auto& child : _children) child->giveSize(child->wantedSize(unlimited));
}

void Node::giveSize(Size size) {
  if (size == _size) return;
  _size = size;
  _needsLayout = true;  // its parent is at it and comes here next
}

void Node::put(const Node& parent, Node& child, Rect area) {
  child.giveSize({area.width, area.height});
  Point place{area.x + child._anchor.x * area.width,
              parent._size.height - area.y - (1 - child._anchor.y) * area.height};
  // A move that runs on the child goes on while its place stays the same.
  if (place != std::exchange(child._boxed, place)) child.setPosition(place);
}

void Node::layoutNow() {
  if (!_parent) giveSize(wantedSize(unlimited));
  // What changes a size within its layout asks for another round.
  for (int round = 0; _needsLayout && round < 4; ++round) layoutBranch();
}

void Node::layoutBranch() {
  if (!std::exchange(_needsLayout, false)) return;
  layout();
  for (auto& child : std::vector(_children)) child->layoutBranch();
}

}  // namespace engine
