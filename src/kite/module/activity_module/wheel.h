#pragma once
#include <memory>

#include "engine/sprite.h"
#include "kite/kit/parts/page_parts.h"

namespace kite::activity {

class PointerRun;

// A wheel of prizes that stands still while its pointer spins, slows down and rests on one. Sector
// 1 is the first clockwise after the one at the right, which is the last.
class Wheel final : public engine::Node {
 public:
  // The prizes have sizes of their own. The best one, if any, has a purple sector.
  explicit Wheel(const Nodes& prizes, int best = 0);
  void setHub(engine::NodeRef hub);  // in the middle, above the pointer

  // Calls `done` when the pointer rests. During a spin it only changes where that one ends. A
  // sector that is not on the wheel ends it at once.
  void spin(int sector, std::function<void()> done);
  void skip();    // to the end of the spin
  void cancel();  // the same, but `done` is never called
  bool isSpinning() const { return bool(_run); }

 protected:
  void cleaned() override { _done = nullptr; }

 private:
  void show(double angle);

  const double _step;  // from one sector to the next, in degrees
  const int _sectors;
  int _aim = 0;
  std::shared_ptr<PointerRun> _run;
  std::function<void()> _done;
  engine::NodeRef _pointer, _pointed;
};

}  // namespace kite::activity
