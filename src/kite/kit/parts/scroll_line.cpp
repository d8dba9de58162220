/*
 * Moves queued lines leftwards through a clipped box, building each one only when its turn comes.
 */
#include "kite/kit/parts/scroll_line.h"

namespace kite {

using namespace engine;

ScrollLine::ScrollLine(Size size, float pointsPerSecond, float gap)
    : Node(size), _speed(pointsPerSecond), _gap(gap) {
  setClipped(true);
}

void ScrollLine::push(std::function<NodeRef()> make) {
  _waiting.push_back(std::move(make));
  if (!_isEntering) startNext();
}

void ScrollLine::startNext() {
  _isEntering = !_waiting.empty();
  if (!_isEntering) return;
  const NodeRef line = _waiting.front()();
  _waiting.pop_front();
  const auto leftBy = [this](float way) { return moveBy(way / _speed, {-way, 0}); };
  const auto left = [this] {
    if (children().size() == 1 && _idle) _idle();
  };
  line->setAnchor(0, 0.5f)->setPosition(size().width + _gap, size().height / 2);
  // The first leg ends with the line's tail at the right edge; the next then starts `_gap` behind
  // it. `left` runs before removeSelf(), so one remaining child means this was the last line.
  line->run(sequence({leftBy(_gap + line->size().width), call([this] { startNext(); }),
                      leftBy(size().width), call(left), removeSelf()}));
  add(line);
}

}  // namespace kite
