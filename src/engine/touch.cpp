#include "engine/touch.h"

#include "engine/node.h"
#include "engine/thumb.h"

namespace engine {
namespace {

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
    bool taps = _armed;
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
