/*
 * Moves a content node behind a clipping window and keeps offset, range and bar in step. A touch
 * goes through press, drag and release, and its end hands a speed to released(), which by default
 * starts a run that calls roll() until the content rests. Layout measures the content and sets the
 * range to which within() clamps, so range() and scrollTo() lay out first. Glides and rolls run
 * under one name, so stopping by that name ends either. A change of offset goes through moveTo()
 * to place(), which positions the nodes and calls scrolled().
 */
#include "engine/scroll.h"

#include "engine/stage.h"
#include "engine/thumb.h"

namespace engine {
namespace {

constexpr const char* motion = "scroll";
constexpr double trailTime = 0.1;
// Rates of exponential decay. At 3 a speed falls to about 5% within a second; at 25, beyond an
// end, to about 8% within a tenth.
constexpr float friction = 3, edgeFriction = 25, spring = 10;  // per second

float fading(float rate, double dt) { return std::exp(-rate * float(dt)); }

}  // namespace

class Scroll::Rolling : public Action::Run {
 public:
  double step(const Action::Now& now, double dt) override {
    auto& scroll = static_cast<Scroll&>(now.node);
    if (scroll.roll(dt)) return -1;
    if (!now.over()) scroll.rested();
    return 0;
  }
};

Scroll::Scroll(NodeRef content, ScrollStyle style) : _content(std::move(content)), _style(style) {
  // The content hangs by its top left corner, since y grows upward; place() counts on this.
  _content->setAnchor(0, 1);
  add(_content);
  setClipped(true);
  auto end = [this](const Touch& touch) { release(touch); };
  listen({.began = [this](const Touch& touch) { return press(touch), true; },
          .moved = [this](const Touch& touch) { drag(touch); },
          .ended = end,
          .cancelled = end,
          .drags = true});
}

void Scroll::cleaned() { _pulled = nullptr; }

Point Scroll::range() {
  layoutNow();
  return _range;
}

Point Scroll::within(Point offset) const {
  return {std::clamp(offset.x, 0.0f, _range.x), std::clamp(offset.y, 0.0f, _range.y)};
}

// Does not clamp, so that a pull can go beyond the ends; callers that want the limits use within()
// first.
void Scroll::moveTo(Point offset) {
  if (offset == _offset) return;
  _offset = offset;
  place();
}

void Scroll::scrollTo(Point offset, double seconds) {
  layoutNow();  // what was added just now counts
  if (seconds > 0) return glideTo(offset, seconds);
  stopScrolling();
  moveTo(within(offset));
}

void Scroll::glideTo(Point offset, double seconds) {
  auto follow = [this, from = _offset, way = within(offset) - _offset](double part) {
    // Clamped again at each step, because the range can change during the glide.
    moveTo(within(from + way * float(part)));
  };
  run(sequence({eased(change(seconds, 0, 1, follow), Ease::Out), call([this] { rested(); })}),
      motion);
}

void Scroll::stopScrolling() {
  stop(motion);
  if (!_dragging) moveTo(within(_offset));
}

bool Scroll::startsDrag(Point way) const {
  if (!_style.bounce && _range == Point{}) return false;
  float x = std::abs(way.x), y = std::abs(way.y);
  if (_style.axes == Axes::Both) return std::max(x, y) > dragBegins;
  // An exact diagonal goes to the vertical view, so of two nested views with different axes only
  // one starts.
  return _style.axes == Axes::Vertical ? y > dragBegins && y >= x : x > dragBegins && x > y;
}

void Scroll::press(const Touch& touch) {
  if (_finger) return;  // one finger moves it
  _finger = touch.finger;
  stop(motion);
  _trail = {touch};
}

void Scroll::drag(const Touch& touch) {
  if (_finger != touch.finger) return;
  if (!_dragging) {
    if (!startsDrag(touch.moved())) return;
    _dragging = true;
    Point end = within(_offset);
    // Undoes the halving below, so content caught while springing back does not jump: an offset of
    // -20 gives a grip of -40, which shows as -20 again.
    _grip = end + (_offset - end) * 2;
    stage()->claim(touch.finger, *this);
  }
  _trail.push_back(touch);
  if (_style.axes != Axes::Vertical) _grip.x -= touch.at.x - touch.before.x;
  if (_style.axes != Axes::Horizontal) _grip.y += touch.at.y - touch.before.y;
  // Beyond an end it follows half as far.
  Point end = within(_grip);
  moveTo(_style.bounce ? end + (_grip - end) * 0.5f : end);
}

void Scroll::release(const Touch& touch) {
  if (_finger != touch.finger) return;
  _finger.reset();
  // A tap also starts a roll, with no speed: press() may have stopped the content beyond an end,
  // and it still has to spring back.
  if (!std::exchange(_dragging, false)) return released({});
  while (_trail.size() > 1 && _trail.front().time < touch.time - trailTime) _trail.pop_front();
  // The oldest touch of the last tenth of a second. If the finger paused, the one left is older
  // and the speed stays 0. A move of 30 points in 0.05 s gives 600 a second.
  const Touch& before = _trail.front();
  float time = float(touch.time - before.time);
  Point way = touch.at - before.at, speed;
  if (time > 0 && time <= trailTime) {
    if (_style.axes != Axes::Vertical) speed.x = -way.x / time;
    if (_style.axes != Axes::Horizontal) speed.y = way.y / time;
  }
  Point beyond = _grip - within(_grip);
  released(speed);
  if (beyond == Point{}) return;
  // Called through a copy, as the handler may replace or clear `_pulled` while it runs.
  if (auto pulled = _pulled) pulled(beyond);
}

void Scroll::released(Point speed) {
  _speed = speed;
  run(Action(unlimited, [] { return Ref<Action::Run>(new Rolling); }), motion);
}

// Returns whether it goes on.
bool Scroll::roll(double dt) {
  auto axis = [&](float offset, float& speed, float range) {
    float end = std::clamp(offset, 0.0f, range);
    float slowing = offset == end ? friction : edgeFriction;
    // The exact way under decaying speed, so it hardly depends on the frame rate: 300 points a
    // second at friction 3 roll 100 points in all.
    offset += speed * (1 - fading(slowing, dt)) / slowing;
    speed *= fading(slowing, dt);
    // Decay alone would never reach 0 and the run would not end.
    if (std::abs(speed) < 10) speed = 0;
    end = std::clamp(offset, 0.0f, range);
    if (offset == end) return offset;
    if (!_style.bounce) speed = 0;
    float beyond = (offset - end) * fading(spring, dt);
    // The last half point snaps to the end itself, which lets roll() report that it is done.
    return !_style.bounce || std::abs(beyond) < 0.5f ? end : end + beyond;
  };
  Point next{axis(_offset.x, _speed.x, _range.x), axis(_offset.y, _speed.y, _range.y)};
  moveTo(next);
  return _speed != Point{} || next != within(next);
}

bool Scroll::wheel(Point by) {
  // Most mice have one wheel only, so it moves rows as well.
  if (_style.axes == Axes::Horizontal) by = {std::abs(by.x) < std::abs(by.y) ? by.y : by.x, 0};
  if (_style.axes == Axes::Vertical) by.x = 0;
  Point next = within(_offset - by);
  // At an end nothing is taken, and a running motion is left alone.
  if (next == _offset) return false;
  stopScrolling();
  moveTo(next);
  return true;
}

void Scroll::layout() {
  Size view = size();
  Size all = contentSize(_style.axes == Axes::Vertical ? view.width : unlimited);
  if (_style.axes == Axes::Vertical) all.width = view.width;
  if (_style.axes == Axes::Horizontal) all.height = view.height;
  _content->giveSize(all);
  _range = {std::max(0.0f, all.width - view.width), std::max(0.0f, all.height - view.height)};
  for (auto& child : children())
    if (child != _content && child != _bar) child->giveSize(child->wantedSize(view.width));
  // A finger or a motion keeps its offset through a layout; both find the new range by themselves.
  if (!_dragging && !running(motion)) moveTo(restingPlace());
  // Needed even if the offset stayed, since moveTo() then returns early though the sizes may be
  // new.
  place();
}

void Scroll::setBar(NodeRef bar) {
  if (_bar) _bar->remove();
  _bar = std::move(bar);
  _bar->setAnchor(1, 1);
  add(_bar, 1);
}

void Scroll::place() {
  Size view = size();
  _content->setPosition(-_offset.x, view.height + _offset.y);
  if (_bar) {
    float all = view.height + _range.y;
    // The bar is to the view as the view is to the content: 400 of 1600 points give a length of
    // 100. within() below keeps it on its track during a pull.
    float length = std::max(20.0f, view.height * view.height / std::max(1.0f, all));
    _bar->setVisible(_range.y > 0);
    _bar->setSize({_bar->size().width, length});
    _bar->setPosition(view.width, view.height - (view.height - length) * within(_offset).y /
                                                    std::max(1.0f, _range.y));
  }
  scrolled();
}

}  // namespace engine
