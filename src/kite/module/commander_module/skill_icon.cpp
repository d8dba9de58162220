#include "kite/module/commander_module/skill_icon.h"

#include "kite/event/commander/commander.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/module/showcase.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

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
  return skillIcon(the<CommanderManager>().chips.getChipSkill(skillId), side);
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

void openSkill(std::int32_t skillId) {
  const auto skill = the<CommanderManager>().chips.getChipSkill(skillId);
  if (needsChips(skill)) return open(SkillActiveMod{skillId});
  if (!nextLevelOf(skill).empty()) return open(SkillChipUpgradeMod{skillId});
  the<TipsWordManager>().showKey("commander_skillAtTop", skillText(skillId, skill.lv));
}

engine::NodeRef buffTime(const PlayerBuff& buff) {
  auto left = buff.stopTime > 0
                  ? engine::make<engine::Label>(formatTime(CommanderBuffs::buffLeft(buff)))
                  : countdownTo(double(buff.time));
  left->setStyle(look::bodyText(17, buff.stopTime > 0 ? COLOR_7 : COLOR_2));
  return left;
}

std::vector<engine::NodeRef> buffPills(const std::vector<std::int32_t>& types) {
  std::vector<engine::NodeRef> pills;
  for (const auto type : types) {
    const auto* buff = the<CommanderManager>().buffs.getBuffInfoByType(type);
    const auto* coverage = CommanderBuffs::getBuffTypeCfg(type);
    if (!buff || !coverage) continue;
    auto name = engine::make<engine::Label>(getLang(coverage->name), look::bodyText(17));
    pills.push_back(
        look::pill({brassIcon(coverage->icon, 26), engine::grow(name), buffTime(*buff)}, 40));
  }
  return pills;
}

}  // namespace kite
