/*
 * Pans and zooms a scene by setting its scale and position from a focus and a zoom. Fingers,
 * wheel, animations and layout all end in show(), which limits both values before it moves the
 * scene. press(), drag() and release() share the list of fingers and a trail of touches; the last
 * lift may start a Rolling, which calls roll() step by step until the speed has died away.
 */
#include "engine/zoom_view.h"

#include "engine/stage.h"
#include "engine/thumb.h"

namespace engine {
namespace {

constexpr const char* motion = "look";
constexpr double trailTime = 0.1, wheelTime = 0.12;
constexpr float friction = 4, slowest = 12;  // a second; points a second
constexpr float pointsToDouble = 240;        // of the wheel

}  // namespace

class ZoomView::Rolling : public Action::Run {
 public:
  double step(const Action::Now& now, double dt) override {
    return static_cast<ZoomView&>(now.node).roll(dt) ? -1 : 0;
  }
};

ZoomView::ZoomView(NodeRef scene, Rect area, Zooms zooms)
    : _scene(std::move(scene)), _area(area), _zooms(zooms) {
  _scene->setAnchor(0, 0);
  _focus = {area.x + area.width / 2, area.y + area.height / 2};
  add(_scene);
  setClipped(true);
  auto end = [this](const Touch& touch) { release(touch); };
  listen({.began = [this](const Touch& touch) { return press(touch), true; },
          .moved = [this](const Touch& touch) { drag(touch); },
          .ended = end,
          .cancelled = end,
          .drags = true});
}

// The scene covers the view at every zoom.
float ZoomView::within(float zoom) const {
  // Applied after the clamp, so it wins even over the largest zoom: a view of 640 by 800 on an
  // area of 1000 by 1000 gets at least 0.8.
  float covers = std::max(size().width / _area.width, size().height / _area.height);
  return std::max(std::clamp(zoom, _zooms.smallest, _zooms.largest), covers);
}

Point ZoomView::within(Point focus) const {
  float x = size().width / 2 / _zoom, y = size().height / 2 / _zoom;
  auto between = [](float at, float from, float to) {
    // Where the view just fits the area, rounding can swap the two ends, which std::clamp doesn't
    // allow.
    return from < to ? std::clamp(at, from, to) : (from + to) / 2;
  };
  return {between(focus.x, _area.x + x, _area.x + _area.width - x),
          between(focus.y, _area.y + y, _area.y + _area.height - y)};
}

Rect ZoomView::seen() const {
  float width = size().width / _zoom, height = size().height / _zoom;
  return {_focus.x - width / 2, _focus.y - height / 2, width, height};
}

void ZoomView::show(Point focus, float zoom) {
  // The zoom comes first, since the limits of the focus depend on it.
  _zoom = within(zoom);
  _focus = within(focus);
  _scene->setScale(_zoom);
  _scene->setPosition(size().width / 2 - _focus.x * _zoom, size().height / 2 - _focus.y * _zoom);
  // Called through a copy, as the callback may replace or clear _moved while it runs.
  if (auto moved = _moved) moved();
}

void ZoomView::layout() {
  _scene->layoutNow();
  show(_focus, _zoom);
}

void ZoomView::lookAt(Point focus, float zoom, double seconds) {
  layoutNow();
  stop(motion);
  if (seconds <= 0) return show(focus, zoom);
  auto follow = [this, from = _focus, way = focus - _focus, was = _zoom, zoom](double part) {
    show(from + way * float(part), was + (zoom - was) * float(part));
  };
  run(eased(change(seconds, 0, 1, follow), Ease::Out), motion);
}

void ZoomView::stopRolling() { stop(motion); }

Point ZoomView::sceneAt(Point screen) const { return _scene->fromScreen(screen); }

void ZoomView::hold(Point scene, Point screen, float zoom) {
  // At zoom 2, a finger 100 points right of the middle is 50 of the scene's points from the focus.
  // The zoom is limited before that division, or the held point would slip away at the limits.
  Point own = fromScreen(screen) - Point{size().width / 2, size().height / 2};
  zoom = within(zoom);
  show(scene - own * (1 / zoom), zoom);
}

void ZoomView::press(const Touch& touch) {
  if (_fingers.size() == 2) return;
  stop(motion);
  _fingers.push_back(touch);
  _trail = {touch};
  if (_fingers.size() < 2) {
    _pinched = false;
    return;
  }
  _pinched = _dragging = true;
  for (int finger : {_fingers[0].finger, _fingers[1].finger}) stage()->claim(finger, *this);
}

void ZoomView::drag(const Touch& touch) {
  auto finger = std::find_if(_fingers.begin(), _fingers.end(),
                             [&](auto& each) { return each.finger == touch.finger; });
  if (finger == _fingers.end()) return;
  if (!_dragging) {
    // The finger's old touch is kept until then, so the first real move carries the scene all the
    // way from the press.
    if (std::max(std::abs(touch.moved().x), std::abs(touch.moved().y)) <= dragBegins) return;
    _dragging = true;
    stage()->claim(touch.finger, *this);
  }
  auto middle = [&] { return (_fingers.front().at + _fingers.back().at) * 0.5f; };
  auto apart = [&] {
    Point way = _fingers.front().at - _fingers.back().at;
    return std::max(1.f, std::hypot(way.x, way.y));
  };
  // Must be read before the finger takes its new place. A single finger is both front and back, so
  // it is its own middle.
  Point held = sceneAt(middle());
  float before = apart();
  *finger = touch;
  _trail.push_back(touch);
  hold(held, middle(), _fingers.size() == 2 ? _zoom * apart() / before : _zoom);
}

void ZoomView::release(const Touch& touch) {
  if (!std::erase_if(_fingers, [&](auto& each) { return each.finger == touch.finger; })) return;
  if (!_fingers.empty()) {
    _trail = {_fingers.front()};
    return;
  }
  if (!std::exchange(_dragging, false) || _pinched) return;
  while (_trail.size() > 1 && _trail.front().time < touch.time - trailTime) _trail.pop_front();
  float time = float(touch.time - _trail.front().time);
  // A finger that rested before it lifted leaves one old touch in the trail, and nothing rolls.
  if (time <= 0 || time > float(trailTime)) return;
  // The focus moves against the finger: 30 points to the right in 0.1 seconds at zoom 1.5 give
  // -200 of the scene's points a second.
  _speed = (touch.at - _trail.front().at) * (-1 / time / _zoom);
  run(Action(unlimited, [] { return Ref<Action::Run>(new Rolling); }), motion);
}

// Returns whether it goes on.
bool ZoomView::roll(double dt) {
  // The way is the integral of the fading speed, so one long frame rolls as far as two short ones.
  float left = std::exp(-friction * float(dt));
  Point next = _focus + _speed * ((1 - left) / friction);
  _speed = _speed * left;
  show(next, _zoom);
  // show() held the focus at an edge: only that direction loses its speed, and the scene slides on
  // along the edge.
  if (_focus.x != next.x) _speed.x = 0;
  if (_focus.y != next.y) _speed.y = 0;
  return std::hypot(_speed.x, _speed.y) > slowest;
}

bool ZoomView::wheelAt(Point screen, Point by) {
  stop(motion);
  Point held = sceneAt(screen);
  // Limited here, so that the animation heads for a zoom it can reach.
  float to = within(_zoom * std::exp2(by.y / pointsToDouble));
  run(change(wheelTime, _zoom, to, [=, this](double zoom) { hold(held, screen, float(zoom)); }),
      motion);
  return true;
}

}  // namespace engine
