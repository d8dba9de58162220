#include "engine/touch.h"

#include "engine/stage.h"
#include "engine/thumb.h"

namespace engine {
namespace {

// The list, map or other view with which the node moves, if any.
const Node* viewAround(const Node& node) {
  const Node* view = node.parent();
  while (view && !(view->touches() && view->touches()->drags)) view = view->parent();
  return view;
}

// One node's taps. The listener owns it, so the node lives while it is called.
class Tap {
 public:
  Tap(Node& node, std::function<void()> tapped, TapStyle style)
      : _node(node), _tapped(std::move(tapped)), _style(std::move(style)) {}

  static bool press(const std::shared_ptr<Tap>& tap, const Touch& touch) {
    if (tap->_finger) return true;  // a second finger neither taps nor disturbs the first
    tap->_finger = touch.finger;
    tap->arm();
    if (tap->_style.held)
      tap->_node.run(sequence({wait(tap->_style.holdSeconds), call([tap] { tap->hold(); })}),
                     holding);
    return true;
  }
  void move(const Touch& touch) {
    if (_finger != touch.finger) return;
    // No list or map moves before `dragBegins`, so until then the finger can only mean a tap.
    const float limit = std::max(_style.limit, dragBegins);
    const Point way = touch.moved();
    if (std::abs(way.x) > limit || std::abs(way.y) > limit) disarm();
  }
  void release(const Touch& touch) {
    if (_finger != touch.finger) return;
    move(touch);
    const bool taps = _armed && !hasSlippedOntoAnother(touch);
    cancel(touch);
    if (!taps || !_tapped) return;
    if (_style.sound != noSound) playClick(_style.sound);
    _tapped();
  }
  void cancel(const Touch& touch) {
    if (_finger != touch.finger) return;
    disarm();
    _finger.reset();
  }
  void hold() {
    if (!_armed) return;
    disarm();
    _style.held();
  }

 private:
  // Whoever slides from "Decline" to "Accept" may mean either. Up to `dragBegins` the thumb only
  // rolls, and what lay below it at the start, such as a row or the ground of a pop-up, is not
  // another button. Nor is a building on the map below an icon.
  bool hasSlippedOntoAnother(const Touch& touch) const {
    const Point way = touch.moved();
    if (std::max(std::abs(way.x), std::abs(way.y)) <= dragBegins || !_node.stage()) return false;
    const auto below = _node.stage()->under(touch.start);
    for (const NodeRef& node : _node.stage()->under(touch.at)) {
      if (node.get() == &_node || _node.holds(*node) || std::ranges::count(below, node) > 0)
        return false;
      const TouchListener& listener = *node->touches();
      if (listener.began && listener.ended && !listener.drags)
        return node->hit(node->fromScreen(touch.at)) && viewAround(*node) == viewAround(_node);
      if (listener.swallow) return false;
    }
    return false;
  }
  void disarm() {
    if (!std::exchange(_armed, false)) return;
    _node.stop(holding);
    if (_style.pressed) _style.pressed(false);
    if (_style.look == TapStyle::Look::None) return;
    // Whoever changed the node meanwhile is right.
    if (_node.scale() == _pressedScale) _node.setScale(_freeScale.x, _freeScale.y);
    if (_node.filter() == _pressedFilter) _node.setFilter(_freeFilter);
  }
  void arm() {
    _armed = true;
    if (_style.pressed) _style.pressed(true);
    _pressedScale = _freeScale = _node.scale();
    _pressedFilter = _freeFilter = _node.filter();
    if (_style.look == TapStyle::Look::Shrink) _pressedScale = _freeScale * 0.95f;
    if (_style.look == TapStyle::Look::Bright)
      _pressedFilter = {_freeFilter.r * 1.3f, _freeFilter.g * 1.3f, _freeFilter.b * 1.3f,
                        _freeFilter.gray};
    _node.setScale(_pressedScale.x, _pressedScale.y);
    _node.setFilter(_pressedFilter);
  }

  static constexpr const char* holding = "hold";
  Node& _node;
  std::function<void()> _tapped;
  TapStyle _style;
  std::optional<int> _finger;
  bool _armed = false;
  Point _freeScale, _pressedScale;
  Node::Filter _freeFilter, _pressedFilter;
};

}  // namespace

void onTap(Node& node, std::function<void()> tapped, TapStyle style) {
  bool swallow = !style.through;
  auto tap = std::make_shared<Tap>(node, std::move(tapped), std::move(style));
  node.listen({.began = [tap](const Touch& touch) { return Tap::press(tap, touch); },
               .moved = [tap](const Touch& touch) { tap->move(touch); },
               .ended = [tap](const Touch& touch) { tap->release(touch); },
               .cancelled = [tap](const Touch& touch) { tap->cancel(touch); },
               .swallow = swallow});
}

}  // namespace engine
