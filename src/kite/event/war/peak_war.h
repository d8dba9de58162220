#pragma once
#include <cstdint>

// The screens of the peak war.
namespace kite {

struct TopWarCoreMod {
  std::int32_t index = 1;
};
struct TopWarRewardsMod {
  std::int32_t index = 1;
};
struct TopWarDuiZhanInfoMod {  // a battle of any round
  std::int32_t round = 0, battleId = 0;
};
struct TopWarHudMod {};  // the score, over the map of a battle
struct TopWarStrongholdMod {
  std::int32_t pos = 0;
};

}  // namespace kite
