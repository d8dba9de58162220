#pragma once
#include "kite/game/base_manager.h"

namespace kite {

// While a sweep runs, windows and guides that would interrupt it stay away.
class SweepManager final : public BaseManager {
 public:
  void beginSweep() { *_isSweeping = true; }
  void stopSweep() { *_isSweeping = false; }
  bool isSweeping() const { return *_isSweeping; }

 private:
  PerLogin<bool> _isSweeping{this};
};

}  // namespace kite
