#include "kite/module/commander_module/skill_icon.h"

#include "kite/kit/colors.h"
#include "kite/kit/lang.h"
#include "kite/kit/rows.h"
#include "kite/manager/commander_manager.h"
#include "look/widgets/item.h"

namespace kite {

engine::NodeRef skillIcon(const ChipSkill& skill, float side) {
  const auto* row = config<SkillCfg>().find(skill.id);
  if (!row) return nullptr;
  const auto level = levelOf(skill);
  auto icon = look::item(row->pinzhi, row->icon, {}, side);
  if (level > 0) icon->setLevel(getLang("codeWord_132", level));
  setGray(*icon, level == 0);
  return icon;
}

engine::NodeRef skillIcon(std::int32_t skillId, float side) {
  const auto* known = the<CommanderManager>().getChipSkillInfo(skillId);
  return skillIcon(known ? *known : ChipSkill{skillId}, side);
}

std::string skillText(std::int32_t skillId, std::int32_t level) {
  const auto* skill = config<SkillCfg>().find(skillId);
  if (!skill) return {};
  if (level < 1) return getLang(skill->dec);
  std::vector<TextPart> values;
  for (const auto& [property, value] : skill->xiaoguo)
    values.push_back(propertyText(property, double(value * level)));
  return formatText(getLang(skill->dec_1), std::span<const TextPart>(values));
}

std::string skillTitle(std::int32_t skillId) {
  const auto* skill = config<SkillCfg>().find(skillId);
  if (!skill) return {};
  const auto level = the<CommanderManager>().getChipSkillLv(skillId);
  return colored(getLang(skill->name), getQualityColor3b(skill->pinzhi)) +
         (level > 0 ? " " + getLang("codeWord_132", level) : "");
}

}  // namespace kite
