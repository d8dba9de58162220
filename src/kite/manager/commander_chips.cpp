/*
 * Handles the chip skills of the commander: server answers update the skill records and cooldowns,
 * and the unit properties and the skill lookup read from them. Records are made on demand by
 * chipSkill, so an answer may name a skill that wasn't in the list.
 */
#include "kite/kit/audio_manager.h"
#include "kite/kit/things.h"
#include "kite/kit/tips_word_manager.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/commander_manager.h"

namespace kite {

void CommanderManager::registerChips() {
  // For a skill, the amount owned is its level; an id without a row gives an empty Thing.
  the<Things>().answer(NeedKind::Skill, [this](std::int32_t id) -> Thing {
    const auto* skill = config<SkillCfg>().find(id);
    if (!skill) return {};
    return {.name = getLang(skill->name), .icon = skill->icon, .owned = getChipSkillLv(id)};
  });
  on<ChipSkillInfoRsp>(merge(_chips->skills, &ChipSkillInfoRsp::skillInfoList), [this](auto& all) {
    for (const auto& [skill, end] : all.cdList) _buffs->cooldowns[std::int32_t(skill)] = end;
  });
  on<ChipSkillActivateRsp>(
      [this](auto& activated) { setChip(chipSkill(activated.id), activated.pos); },
      [] { the<AudioManager>().playAudio(3076); }, tip("common_10050"));
  on<ChipSkillUpgradeRsp>([this](auto& raised) {
    chipSkill(raised.id).lv = raised.lv;
    the<AudioManager>().playAudio(3036);
    if (const auto* skill = config<SkillCfg>().find(raised.id))
      the<TipsWordManager>().showKey("commander_10031", getLang(skill->name), raised.lv);
  });
  on<PlayerSkillResetRsp>(
      [this] {
        // A copy is changed and put back whole. The records stay in the list with level 0, so
        // having a record doesn't mean that the skill is learned.
        auto skills = _chips->skills.rows();
        for (auto& skill : skills) skill.lv = 0;
        _chips->skills.replace(skills);
        _buffs->cooldowns.clear();
      },
      tip("commander_10032"));
  the<UnitProperties>().add([this](PropertySum& sum) {
    for (const auto& skill : _chips->skills.rows()) sum.add(bonusesOf(skill));
  });
}

// The record of a skill, new if it is the first to be heard of it.
ChipSkill& CommanderManager::chipSkill(std::int32_t skillId) {
  // The record goes in before the second find, so that there is something to refer to.
  if (!_chips->skills.find(skillId)) _chips->skills.merge({ChipSkill{skillId}});
  return *_chips->skills.find(skillId);
}

std::int32_t CommanderManager::getChipSkillLv(std::int32_t skillId) const {
  const auto* skill = getChipSkillInfo(skillId);
  return skill ? levelOf(*skill) : 0;
}

int CommanderManager::countSkills() const {
  const auto& skills = _chips->skills.rows();
  // Counting the rows would include skills that a reset has put back to 0.
  return int(std::count_if(skills.begin(), skills.end(),
                           [](const ChipSkill& skill) { return levelOf(skill) > 0; }));
}

}  // namespace kite
