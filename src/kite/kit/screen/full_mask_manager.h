#pragma once
#include "engine/node.h"
#include "kite/game/base_manager.h"

namespace kite {

// One invisible mask over everything, which keeps all taps away while something plays out. Shows do
// not nest: one hide ends them all. The reasons are for the log.
class FullMaskManager final : public BaseManager {
 public:
  void showMask(std::string_view reason);
  void hideMask(std::string_view reason, std::optional<double> hideDelayTime = {});

 private:
  // The mask is removed when the player logs out.
  struct Mask {
    ~Mask() { node->remove(); }
    const engine::NodeRef node = engine::make<engine::Node>();
  };
  PerLogin<std::unique_ptr<Mask>> _mask{this};
};

}  // namespace kite
