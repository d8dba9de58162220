/*
 * Judges each press against the last one that counted, held in _last with its place, listener,
 * names and text. press() stores an accepted press, move() forgets it once it turns into a drag,
 * and release() stamps the time from which the next press is measured. A press is refused only if
 * it comes soon and close after that release and lands on something else.
 */
#include "engine/double_click.h"

#include "engine/thumb.h"

namespace engine {
namespace {

bool isClose(Point one, Point other) {
  return std::hypot(one.x - other.x, one.y - other.y) <= DoubleClick::reach;
}

std::string textOf(const Node& node) {
  std::string text = node.text();
  for (const NodeRef& child : node.children())
    if (child->visible()) text += textOf(*child);
  return text;
}

// The names from a node upward, if one of them tells several things apart: "item7" does, "buy"
// does not.
std::string thingOf(const Node* node) {
  std::string names;
  bool isNumbered = false;
  for (; node; node = node->parent()) {
    const std::string& name = node->name();
    if (name.empty()) continue;
    // A name counts as numbered by its last character: "buy" inside "item7" gives "buy/item7/".
    isNumbered |= name.back() >= '0' && name.back() <= '9';
    names += name + '/';
  }
  return isNumbered ? names : std::string();
}

}  // namespace

bool DoubleClick::press(Point at, double time, const Node* target,
                        std::weak_ptr<const void> listener) {
  Click click{at, time, std::move(listener)};
  if (target) {
    click.thing = thingOf(target);
    click.text = textOf(*target);
  }
  if (_last && _last->releasedAt && time - *_last->releasedAt < seconds && isClose(at, _last->at)) {
    // Two presses without a listener are both null here and so count as the same.
    const bool isSame = _last->listener.lock() == click.listener.lock();
    const bool isRebuilt =
        _last->listener.expired() && !click.thing.empty() && _last->thing == click.thing;
    if (_last->text != click.text || !(isSame || isRebuilt)) return false;
  }
  _last = std::move(click);
  return true;
}

void DoubleClick::move(Point at) {
  if (!_last || _last->releasedAt) return;
  const Point way = at - _last->at;
  if (std::max(std::abs(way.x), std::abs(way.y)) > thumbRoll) _last.reset();
}

void DoubleClick::release(Point at, double time) {
  move(at);
  if (_last) _last->releasedAt = time;
}

}  // namespace engine
