#pragma once
#include "kite/game/base_manager.h"
#include "kite/message/commander/commander.h"
#include "kite/rule/commander/aura.h"
#include "kite/rule/commander/commander.h"

namespace kite {

// The levels of the commander's skills and the chips that unlock them. A skill that lacks a chip
// has no level.
class CommanderChips final : public BaseManager {
 public:
  const ChipSkill* getChipSkillInfo(std::int32_t skillId) const {
    return _skills->rows.find(skillId);
  }
  ChipSkill getChipSkill(std::int32_t skillId) const;  // as new while there is no record
  std::int32_t getChipSkillLv(std::int32_t skillId) const { return levelOf(getChipSkill(skillId)); }
  bool checkSkillIsActive(std::int32_t skillId) const { return hasAllChips(getChipSkill(skillId)); }
  bool getWeaponKeZhi(std::int32_t kind) const {
    return checkSkillIsActive(skillThatOpens(Opens::Counter, kind));
  }
  int countSkills() const;  // that have a level
  // Chips in the bag for the skills of a group, once for each open position that they suffice for.
  std::int64_t getChipActiveNum(ChipGroup group) const;
  std::int64_t getCurCanActiveNum() const;    // of all groups
  std::int32_t checkChipActiveIndex() const;  // the menu of the first group that has some; 0: none
  void checkChipActive() const;               // tells it to the tab
  bool checkChipAuraActive() const;           // a chip or an aura waits
  bool checkChipIsLevel() const;              // a beginner has books to spare for a skill
  static void showOnTab(int tab, std::int64_t count);  // the badge of a tab of SkillChipMod
  void reqResetAllSkill() { requestOnce<PlayerSkillResetRsp>(PlayerSkillResetReq{}); }
  void reqChipSkillInfoReq() { request(ChipSkillInfoReq{}); }
  void reqChipSkillActivateReq(std::int32_t skillId, std::int32_t position) {
    requestOnce<ChipSkillActivateRsp>(ChipSkillActivateReq{skillId, position},
                                      skillId * 10LL + position);
  }
  void reqChipSkillUpgradeReq(std::int32_t skillId, Pay pay = Pay::Items) {
    requestOnce<ChipSkillUpgradeRsp>(ChipSkillUpgradeReq{skillId, std::int32_t(pay)}, skillId);
  }

 private:
  void registerAll() override;
  void onSkillRaised(ChipSkillUpgradeRsp& raised);
  ChipSkill& chipSkill(std::int32_t skillId);

  struct Skills {
    KeyedList<ChipSkill> rows{{.key = &ChipSkill::id}};
  };
  PerLogin<Skills> _skills{this};
};

}  // namespace kite
