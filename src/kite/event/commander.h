#pragma once
#include <cstdint>

#include "kite/message/records.h"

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
// The next level of a skill.
struct SkillChipUpgradeMod {
  std::int32_t skillId = 0;
};
struct TalentMod {
  std::int32_t index = 1;  // tab
};

struct ProsperityMod {};
struct NoEnergyMod {};  // drinks from the bag, or energy for gold

// A part of the body: what is worn there, and what could be.
struct CommanderEquipPartMod {
  std::int32_t part = 1;
  std::int32_t index = 1;  // tab
};
// The next star, upgrade and quality of the piece in a place.
struct CommanderEquipStrengthMod {
  std::int32_t pos = 0;
};
struct CommanderEquipUpgradeMod {
  std::int32_t pos = 0;
};
struct CommanderEquipUpQualityMod {
  std::int32_t pos = 0;
};
// The stones for one hole of a piece.
struct CommanderEquipMosaicMod {
  std::int32_t index = 1;  // hole, 1 to 4
  ItemData itemData;
};

}  // namespace kite
