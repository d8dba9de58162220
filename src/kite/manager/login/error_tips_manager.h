#pragma once
#include "kite/game/base_manager.h"

namespace kite {

// Turns the server's refusals into what the player sees: mostly a tip, "error_" and the code in the
// language files; for some a screen. Features need not look at the codes.
class ErrorTipsManager final : public BaseManager {
  void registerAll() override;
};

}  // namespace kite
