#pragma once
#include <memory>
#include <optional>
#include <string>

#include "engine/node.h"

namespace engine {

// Keeps the second click of a double click from whatever the first one brought under the pointer:
// a question, the window below, the next row. Quick clicks on one button all count, also where the
// screen builds that button anew after each.
class DoubleClick {
 public:
  static constexpr double seconds = 0.4;  // from a release to the next press
  static constexpr float reach = 16;      // points between the two clicks

  // Whether a press counts. `listener` tells one target from another without keeping it alive.
  bool press(Point at, double time, const Node* target, std::weak_ptr<const void> listener);
  void release(Point at, double time);
  void forget() { _last.reset(); }

 private:
  // A press, and what the player could read where it landed.
  struct Click {
    Point at;
    std::weak_ptr<const void> listener;
    std::string name = {}, words = {}, subject = {};
    std::optional<double> releasedAt = {};  // absent while it is held, and after a drag
  };
  std::optional<Click> _last;
};

}  // namespace engine
