#pragma once
#include <functional>
#include <optional>
#include <vector>

#include "kite/kit/parts/page_parts.h"
#include "look/festive/banner.h"

namespace kite::activity {

// One reel of a slot machine: its symbols roll by from the top and come to rest on one.
class Reel final : public engine::Node {
 public:
  // The symbols have sizes of their own, at most `step` high. Places count from 1.
  Reel(engine::Size size, float step, std::vector<engine::NodeRef> symbols);

  // Calls `rested` when it stops by itself. A place that is not on the reel stands for the first.
  void spin(int place, double seconds, std::function<void()> rested = {});
  // Turns the reel by a plan, which gives its position at each tick: in symbols, where 0 is the
  // first, and none once the reel rests.
  using Plan = std::function<std::optional<double>()>;
  void follow(Plan plan, double tick, std::function<void()> rested = {});
  void rest(int place);  // at once, without a call

 private:
  void show(double position);

  const float _step;
  const std::vector<engine::NodeRef> _symbols;
  double _position = 0;  // in symbols; the one with this index is in the middle
};

// A cabinet with a reel for each list of symbols; those in the middle line win.
struct SlotMachine {
  engine::NodeRef node;
  std::vector<engine::Ref<Reel>> reels;
  engine::NodeRef tapZone;  // hidden until it may take taps: "stopReels"
};
SlotMachine slotMachine(const look::festive::Recipe& recipe, float width,
                        std::vector<Nodes> symbols, std::function<void()> tapped);

}  // namespace kite::activity
