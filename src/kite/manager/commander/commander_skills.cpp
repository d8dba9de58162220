/*
 * Remembers when each skill's cooldown ends and combines that with the chips' records to tell
 * which skills can be used. End times arrive with the full skill list and with the answer to each
 * use, and a reset clears them. An expired entry stays in the map, so readers compare it with the
 * server time.
 */
#include "kite/manager/commander/commander_skills.h"

#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/commander/commander_manager.h"

namespace kite {

static const CommanderChips& chips() { return the<CommanderManager>().chips; }

void CommanderSkills::registerAll() {
  on<ChipSkillInfoRsp>([this](auto& all) {
    for (const auto& [skill, end] : all.cdList) (*_cooldowns)[std::int32_t(skill)] = end;
  });
  on<PlayerSkillUseRsp>([this](auto& used) {
    (*_cooldowns)[used.id] = used.time;
    // The cooldown is already stored at this point; a missing row costs only the tip.
    if (const auto* skill = config<SkillCfg>().find(used.id))
      showTip("commander_10034", getLang(skill->name));
  });
  on<PlayerSkillResetRsp>([this] { _cooldowns->clear(); });
}

double CommanderSkills::getSkillCdEnd(std::int32_t skillId) const {
  const auto found = _cooldowns->find(skillId);
  // 0 lies before any server time, so a skill that was never used does not count as cooling.
  return found == _cooldowns->end() ? 0 : double(found->second);
}

bool CommanderSkills::isCooling(std::int32_t skillId) const {
  return getSkillCdEnd(skillId) > getServerTime();
}

CommanderSkills::SkillState CommanderSkills::checkZhuDongSkillIsUse(std::int32_t skillId) const {
  // The level is checked first: a skill at level 0 is NotLearned even if a cooldown still runs.
  if (chips().getChipSkillLv(skillId) < 1) return SkillState::NotLearned;
  return isCooling(skillId) ? SkillState::Cooling : SkillState::Ready;
}

std::int32_t CommanderSkills::getSkillBuffId(std::int32_t skillId) const {
  return buffOf(skillId, chips().getChipSkillLv(skillId));
}

std::vector<std::int32_t> CommanderSkills::getZhuDongSkillsList(std::int32_t type) {
  std::vector<std::int32_t> ids;
  for (const auto* row : _skills[type]) ids.push_back(row->id);
  if (type != usedSkills) return ids;
  const auto place = [this](std::int32_t id) {
    // Ready skills rank 0, cooling ones 1 and those without a record 2.
    return !chips().getChipSkillInfo(id) ? 2 : isCooling(id) ? 1 : 0;
  };
  // The sort must be stable to keep the table's order within a rank. If 1 and 4 are cooling, 2 has
  // no record and 3 is ready, then 1, 2, 3, 4 becomes 3, 1, 4, 2.
  std::stable_sort(ids.begin(), ids.end(), [&](auto a, auto b) { return place(a) < place(b); });
  return ids;
}

int CommanderSkills::isCanUseSkill(std::int32_t type) {
  const auto& rows = _skills[type];
  return int(std::count_if(rows.begin(), rows.end(), [this](const SkillCfg* row) {
    return chips().getChipSkillInfo(row->id) && !isCooling(row->id);
  }));
}

}  // namespace kite
