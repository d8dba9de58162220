#pragma once
#include <memory>
#include <optional>
#include <string>

#include "engine/node.h"

namespace engine {

// Keeps the second click of a double click from whatever the first one brought under the pointer: a
// question, the window below, the next row, another price. Quick clicks on one button all count,
// even if the screen rebuilds the button after each. It is recognized by the names of its row and
// of the nodes around it, so name rows after the thing that they show ("item7"), not after their
// place.
class DoubleClick {
 public:
  static constexpr double seconds = 0.4;  // from a release to the next press
  static constexpr float reach = 16;      // points between the two clicks
  static constexpr double longestTap = 1;

  // Whether a press counts. `listener` tells one target from another without keeping it alive.
  bool press(Point at, double time, const Node* target, std::weak_ptr<const void> listener);
  void move(Point at);  // a drag is no click
  void release(Point at, double time);
  void forget() { _last.reset(); }
  // Whether a finger has come down and may be about to tap.
  bool isPressing(double time) const {
    return _last && !_last->releasedAt && time - _last->pressedAt < longestTap;
  }

 private:
  // A press, and what it landed on.
  struct Click {
    Point at;
    double pressedAt;
    std::weak_ptr<const void> listener;
    std::string thing = {}, text = {};
    std::optional<double> releasedAt = {};  // absent while it is held
  };
  std::optional<Click> _last;
};

}  // namespace engine
