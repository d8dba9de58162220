#pragma once
#include <cstdint>
#include <vector>

#include "kite/message/records.h"

// The commander and what belongs to him.
namespace kite {

struct CommanderMod {
  std::int32_t index = 1;  // tab
};

// Everything that the commander can learn.
struct SkillChipMod {
  std::int32_t index = 1;   // 2: auras; anything else: skills
  std::int32_t param1 = 0;  // whose auras: 2 tanks, 3 missiles, 4 aircraft, 5 infantry
};
// One skill: its four chips, its use, its next level.
struct SkillActiveMod {
  std::int32_t skillId = 0;
};
struct SkillUseMod {
  std::int32_t skillId = 0;
};
struct SkillChipUpgradeMod {
  std::int32_t skillId = 0;
};
struct CaptainUpgradeMod {};  // the next level of command
// Presents a chip that was won, or can be.
struct GetSkillChipMod {
  std::int32_t index = 24300006;  // the item
};
// The next level of a unit's modification chip.
struct ChipExUpgradeMod {
  std::int32_t id = 0;
};
struct TalentMod {
  std::int32_t index = 1;  // tab
};

// One talent of the tree.
struct SlgTalentMod {
  std::int32_t id = 0;
};

// The chains beyond the highest level: all of them, one, and the end of the commander's own.
struct TuPoDetailTaskMod {};
struct TuPoTaskMod {
  std::int32_t index = 1;  // Chain
};
struct RoleTuPoSuccessMod {
  std::int32_t guideId = 0;
};

struct ProsperityMod {};
struct NoEnergyMod {};    // drinks from the bag, or energy for gold
struct HoldAnswerMod {};  // the question that waits on the square

// A part of the body: what is worn there, and what could be.
struct CommanderEquipPartMod {
  std::int32_t part = 1;
};
// A loose piece, and a piece of a suit: the player's own, or one that somebody has shared.
struct CommanderSZEquipShareMod {
  ItemData itemData;
  std::int32_t shareType = 0;  // 0: the player's own
};
struct CommanderSuitEquipShareMod {
  ItemData itemData;
  std::int32_t shareType = 0;                // 0: it is his own
  std::vector<ItemData> bodyEquipList = {};  // what the other one wears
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
// What comes back of a piece that falls apart, or becomes as new.
struct CommanderEquipDecomposeMod {
  ItemData itemData;
};
// The stones for one hole of a piece.
struct CommanderEquipMosaicMod {
  std::int32_t index = 1;  // hole, 1 to 4
  ItemData itemData;
};
struct CommanderEquipShopMod {
  std::int32_t index = 1;  // tab
};
struct MaterialExchangeMod {
  std::int32_t id = 0;  // of EquipCailiaoCfg
};
struct CommanderEquipCollectionMod {};
struct EquipFangAnMod {};
namespace EventName {

struct COMMANDER_SKILL_ACTIVE {  // one of the first list has reached its first level
  bool isXinpian = true;
};
struct COMMANDER_TUPO_GUIDE_1 {};  // the player turns to his own chain
struct ZHU_CHENG_ANSWER_OVER {};   // the window of the question has closed
struct PIMO_ON_BIND {};            // the publisher's account is bound now

}  // namespace EventName
}  // namespace kite
