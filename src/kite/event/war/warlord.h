#pragma once
#include <cstdint>

// Screens of the warlord war.
namespace kite {

struct KfWarlordMod {  // its dates, rankings and targets
  std::int32_t index = 1;
};
struct KfTeamPreviewMod {  // the rewards of its rankings
  std::int32_t index = 4;  // 4: of players, 5: of corps
};
struct KfWarlordInfoMod {};  // lies over the cross-server map
struct KfWarlordSkillMod {};
struct KfWarlordRecoverMod {};
struct KfWarlordProtectMod {};

}  // namespace kite
