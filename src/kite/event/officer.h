#pragma once
#include <cstdint>

#include "kite/message/officer.h"

// The officers' windows.
namespace kite {

struct CommanderListMod {
  std::int32_t index = 1;  // tab
};
// One who serves the player.
struct NewCommanderDetailMod {
  std::int32_t id = 0;
  std::int32_t index = 1;  // tab
};
// Raises his level.
struct NewCommanderUpgradeMod {
  std::int32_t id = 0;
};
// Raises his quality.
struct NewCommanderAdvanceMod {
  std::int32_t id = 0;
};
// Raises one of his skills.
struct SkillLvUpMod {
  std::int32_t id = 0;
  std::int32_t pos = 1;
};
// One who can be recruited, or any that is only looked at.
struct NewCommanderRecruitMod {
  std::int32_t id = 0;
  std::int32_t isShareType = 0;  // 1: only looked at
  GeneralInfo shared = {};       // as another player's link describes him, instead of `id`
};
// Presents one who has just come.
struct NewCommanderMod {
  std::int32_t index = 0;  // his id
};

}  // namespace kite
