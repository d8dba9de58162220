#pragma once
#include <cstdint>

namespace kite {

// The three troops for the cross-server tournaments.
struct ConquestArmyMod {
  std::int32_t actId = 0;  // for which of them it is opened
};

}  // namespace kite
