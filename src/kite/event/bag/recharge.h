#pragma once
#include <cstdint>
#include <string>

namespace kite {

// There is not enough gold for something; offers to get more.
struct NoGoldMod {
  std::int32_t code = 0;  // the server's refusal, if there was one
  std::string from = {};  // "ArmoryModule", "QuickBuildModule": their queue has no place left
};
// Gold and packs for real money.
struct RechargeMod {
  std::int32_t index = 0;   // 0: limited packs come first; any other number: gold does
  bool needEffect = false;  // the packs slide in
};

}  // namespace kite
