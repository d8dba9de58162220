#pragma once
#include "kite/config/table_index.h"
#include "kite/game/base_manager.h"
#include "kite/message/commander/commander.h"
#include "kite/rule/commander/commander.h"

namespace kite {

// The skills that the player activates by hand, and their cooldowns.
class CommanderSkills final : public BaseManager {
 public:
  static constexpr std::int32_t usedSkills = 3;  // their list
  enum class SkillState : std::uint8_t { NotLearned = 1, Ready, Cooling };
  SkillState checkZhuDongSkillIsUse(std::int32_t skillId) const;
  double getSkillCdEnd(std::int32_t skillId) const;  // in server seconds; 0: it was never used
  // The buff that a use gives at the present level; 0: none.
  std::int32_t getSkillBuffId(std::int32_t skillId) const;
  // Ids of a list. Of skills that are used the ready ones come first.
  std::vector<std::int32_t> getZhuDongSkillsList(std::int32_t type);
  int isCanUseSkill(std::int32_t type);  // how many are ready
  void reqToUseSkill(std::int32_t skillId) {
    requestOnce<PlayerSkillUseRsp>(PlayerSkillUseReq{skillId}, skillId);
  }

 private:
  void registerAll() override;
  bool isCooling(std::int32_t skillId) const;

  PerLogin<std::map<std::int32_t, std::int64_t>> _cooldowns{this};  // when each skill's ends
  TableIndex<SkillCfg> _skills{{.group = &SkillCfg::type}};
};

}  // namespace kite
