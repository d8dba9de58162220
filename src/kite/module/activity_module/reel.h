#pragma once
#include <functional>
#include <vector>

#include "engine/node.h"

namespace kite::activity {

// One reel of a slot machine: its symbols roll by from the top and come to rest on one.
class Reel final : public engine::Node {
 public:
  // The symbols have sizes of their own, at most `step` high. Places count from 1.
  Reel(engine::Size size, float step, std::vector<engine::NodeRef> symbols);

  // Calls `rested` when it stops by itself. A place that is not on the reel stands for the first.
  void spin(int place, double seconds, std::function<void()> rested = {});
  void rest(int place);  // at once, without a call

 private:
  void show(double position);

  const float _step;
  const std::vector<engine::NodeRef> _symbols;
  double _position = 0;  // in symbols; the one with this index is in the middle
};

}  // namespace kite::activity
