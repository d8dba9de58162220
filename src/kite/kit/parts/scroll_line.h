#pragma once
#include <deque>
#include <functional>

#include "engine/node.h"

namespace kite {

// A window through which lines move from right to left, each a gap behind the one before it.
class ScrollLine final : public engine::Node {
 public:
  ScrollLine(engine::Size size, float pointsPerSecond, float gap);

  // The line is made when its turn comes.
  void push(std::function<engine::NodeRef()> make);
  std::size_t waiting() const { return _waiting.size(); }
  // Called when the last line has left the window.
  void onIdle(std::function<void()> idle) { _idle = std::move(idle); }

 private:
  void startNext();

  const float _speed, _gap;
  std::deque<std::function<engine::NodeRef()>> _waiting;
  bool _isEntering = false;  // a line has not yet come in completely
  std::function<void()> _idle;
};

}  // namespace kite
