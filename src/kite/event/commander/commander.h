#pragma once
#include <cstdint>
#include <vector>

#include "kite/message/records.h"

// The commander and what belongs to him.
namespace kite {

struct CommanderMod {
  std::int32_t index = 1;     // tab
  std::int32_t subIndex = 1;  // tab of the achievements
};

// Everything that the commander can learn.
struct SkillChipMod {
  std::int32_t index = 1;   // 2: auras; anything else: skills
  std::int32_t param1 = 0;  // whose auras: 2 tanks, 3 missiles, 4 aircraft, 5 infantry
};
// One skill: its four chips, its use, its next level.
struct SkillActiveMod {
  std::int32_t skillId = 0;
  std::int32_t type = 1;  // as in SkillChipUpgradeMod
};
struct SkillUseMod {
  std::int32_t skillId = 0;
};
struct SkillChipUpgradeMod {
  std::int32_t skillId = 0;
  // 1: a general skill, 2: one for a unit type, anything else: one that the player uses.
  std::int32_t type = 1;
};
// All skills as a list, with the numbers on its badges.
struct SkillListMod {
  std::int32_t addNum = 0, junguanNum = 0;
};
// The player has installed the last chip.
struct NewWeaponChipMod {
  std::int32_t index = 0;  // the item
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
struct ProsperityDetailMod {
  std::int32_t index = 0;  // level
};
struct NoEnergyMod {};    // drinks from the bag, or energy for gold
struct HoldAnswerMod {};  // the question that waits on the square

// A part of the body: what is worn there, and what could be.
struct CommanderEquipPartMod {
  std::int32_t part = 1;
  std::int32_t index =
      1;  // 2: the bag holds only suit pieces that are better; the list is the same
};
// A loose piece, and a piece of a suit: the player's own, or one that somebody has shared.
struct CommanderSZEquipShareMod {
  ItemData itemData;
  std::int32_t shareType = 0;  // 0: the player's own
};
struct CommanderSuitEquipShareMod {
  ItemData itemData;
  std::int32_t shareType = 0;                // 0: the player's own
  std::vector<ItemData> bodyEquipList = {};  // what the other player's commander wears
};
// The next star, upgrade and quality of a piece, worn or in the bag.
struct CommanderEquipStrengthMod {
  ItemData itemData;
};
struct CommanderEquipUpgradeMod {
  ItemData itemData;
};
struct CommanderEquipUpQualityMod {
  ItemData itemData;
};

// What the player gets back for a piece that is dismantled, or reset to its first level.
struct CommanderEquipDecomposeMod {
  ItemData itemData;
};
struct CommanderEquipResetMod {
  ItemData itemData;
};

// Buying a loose piece, and a piece of a suit.
struct CommanderEquipBuyMod {
  std::int32_t itemId = 0;
};
struct CommanderEquipBuySuitMod {
  std::int32_t itemId = 0;
};

// A suit: its bonuses, and its pieces for sale.
struct CommanderSuitEquipTipMod {
  std::int32_t suitType = 0;
};
struct CommanderEquipSuitDetailMod {
  std::int32_t suitType = 0;
};

// How often a material and a second cost are exchanged for an item.
struct CommanderEquipExchangeItemMod {
  std::int32_t exchangeId = 0;
  std::int32_t materialId = 0;
  std::int64_t materialNum = 0;
  std::int32_t materialId2 = 0;
  std::int64_t materialNum2 = 0;
};

struct EquipLotteryMod {};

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

struct COMMANDER_SKILL_ACTIVE {  // a skill that the commander uses is learned
  bool isXinpian = true;
};
struct COMMANDER_TUPO_GUIDE_1 {};    // the player turns to the commander's chain
struct COMMANDER_TUPO_GUIDE_4 {};    // the player looks at the talent tree
struct HIDE_SKILLUSE_ALERT {};       // the window of a skill has led to its chips
struct STOP_UPSKILL_ARROWEFFECT {};  // the guide's arrow at the upgrade button has done its work
struct UPGRADE_SKILL_ON_TOUCH {};    // the player tries to upgrade a counter skill
struct CLOSE_CHIPMOD_NOTIFY {};
struct CHANGE_AURA_TAB {
  std::int32_t param1 = 0;  // as in SkillChipMod
};
struct FLY_AURA_EFFECT {
  std::int32_t kind = 1;  // of units
};
struct SKILL_CHIP_AURA_TIPS {  // asks what the chips of this skill unlock
  std::int32_t skillId = 0;
};
struct ZHU_CHENG_ANSWER_OVER {};  // the window of the question has closed
struct PIMO_ON_BIND {};           // the publisher's account is bound now

}  // namespace EventName
}  // namespace kite
