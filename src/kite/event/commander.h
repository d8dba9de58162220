#pragma once
#include <cstdint>

// The commander and what belongs to him.
namespace kite {

struct CommanderMod {
  std::int32_t index = 1;  // tab
};
// Everything that the commander can learn.
struct SkillChipMod {
  std::int32_t index = 1;  // tab
};
// One skill: what it gives, and its use.
struct SkillUseMod {
  std::int32_t skillId = 0;
};
struct TalentMod {
  std::int32_t index = 1;  // tab
};

}  // namespace kite
