/*
 * Holds what the windows of skills, chips, auras and buffs share: icons, texts, the choice of the
 * window for a skill, and bars and labels that count down. The functions keep no state of their
 * own; they join rows of the configuration with what the managers currently hold. Where a row or a
 * picture is lacking, those that build something return null or an empty text, so callers must be
 * ready for that. Nodes with a running time update themselves through countdownTo, while the rest
 * show the moment they were built.
 */
#include "kite/module/commander_module/skill_icon.h"

#include "kite/event/commander/commander.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/manager/armory/xika_manager.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/main/guide_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/showcase.h"
#include "look/widgets/bar.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {

engine::NodeRef skillIcon(const ChipSkill& skill, float side) {
  const auto* row = config<SkillCfg>().find(skill.id);
  if (!row) return nullptr;
  const auto level = levelOf(skill);
  auto icon = look::item(row->pinzhi, row->icon, {}, side);
  // A skill at level 0 gets no number and is gray. Callers that want another rule set the gray
  // again afterwards.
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
  // Below level 1 there are no values to fill in, so the general description is used. From level 1
  // on, the other text takes the values in the order of the table, each multiplied by the level: 4
  // at level 5 becomes 20.
  if (level < 1) return getLang(skill->dec);
  std::vector<TextPart> values;
  for (const auto& [property, value] : skill->xiaoguo)
    values.push_back(propertyText(property, double(value * level)));
  return formatText(getLang(skill->dec_1), std::span<const TextPart>(values));
}

void openSkill(std::int32_t skillId) {
  // A skill that lacks chips goes to the window that installs them, others to the one for levels.
  // Both receive the section that lists the skill.
  if (needsChips(the<CommanderManager>().chips.getChipSkill(skillId)))
    return open(SkillActiveMod{skillId, skillSection(skillId)});
  open(SkillChipUpgradeMod{skillId, skillSection(skillId)});
}

// Gives the first section that lists the skill, or 0 if none does.
std::int32_t skillSection(std::int32_t skillId) {
  for (const auto& section : config<ChipSkillListCfg>())
    if (std::ranges::count(section.list, skillId) > 0) return section.id;
  return 0;
}

std::string auraText(const GuangHuanCfg& aura) {
  const auto value =
      auraValue(aura, the<XiKaManager>().getKezhiAndGuanHuanValue(aura.bingzhong, auraBonus));
  const auto* property = RoleManager::getPropertyCfgById(aura.shuxing);
  // Values of type 1 are shown as they are, others divided by 100, so 300 becomes 3. An unknown
  // property is divided too.
  return getLang(aura.guanghuanmiaoshu, property && property->valueType == 1 ? value : value / 100);
}

// Menus do not follow the order of the kinds: kind 2 has menu 5 and kind 4 has menu 3. Kinds
// outside 1 to 4 give 0, which wonChip reads as having no menu.
std::int32_t auraMenuOf(std::int32_t unitKind) {
  constexpr std::int32_t menus[] = {2, 5, 4, 3};
  return unitKind >= 1 && unitKind <= 4 ? menus[unitKind - 1] : 0;
}

const char* unitKindName(std::int32_t unitKind) {
  constexpr const char* names[] = {"commander_10067", "commander_10068", "commander_10069",
                                   "commander_10070"};
  return unitKind >= 1 && unitKind <= 4 ? names[unitKind - 1] : "";
}

// The quality is fixed at 5, since it does not come from the row. Null tells the caller that the
// chips have no picture to show.
engine::NodeRef unlockIcon(const XinPianSkillCfg& chips, float side) {
  if (chips.iconUrl.empty()) return nullptr;
  return look::item(5, chips.iconUrl, {}, side);
}

bool isMandatoryGuide() {
  return the<GuideManager>().getCurGuideId() == GameDef::MANDATORY_GUIDE_ID;
}

const PlayerBuff* runningBuff(std::int32_t skillId) {
  const auto& manager = the<CommanderManager>();
  return manager.buffs.getSkillBuffInfo(manager.skills.getSkillBuffId(skillId));
}

void useSkill(std::int32_t skillId) {
  // A buff that is still running brings a tip, and no request is sent.
  if (runningBuff(skillId)) return showTip("commander_10035");
  the<CommanderManager>().skills.reqToUseSkill(skillId);
}

std::string skillDurations(std::int32_t skillId, std::int32_t level) {
  const auto* skill = config<SkillCfg>().find(skillId);
  // Needs the rows of both the skill and its buff at this level. The text takes the duration of
  // the buff first and that of the skill second.
  const auto* buff = config<BuffCfg>().find(buffOf(skillId, level));
  return skill && buff ? getLang("commander_10099", formatTime(double(buff->time)),
                                 formatTime(double(skill->time)))
                       : "";
}

engine::NodeRef cooldownBar(std::int32_t skillId, std::function<void()> ready) {
  const auto* skill = config<SkillCfg>().find(skillId);
  const double end = the<CommanderManager>().skills.getSkillCdEnd(skillId);
  // Null once the server's clock has reached the end, so a skill that is ready has no bar.
  if (!skill || end <= getServerTime()) return nullptr;
  auto bar = look::bar({.kind = look::BarKind::Blue, .height = 26}, 0);
  // Moves the bar and returns the text in one step, so the two cannot disagree. The bar shows the
  // time passed: with 600 s in total and 150 left it stands at 450 of 600. The plain pointer works
  // because bar and label sit in the same stack.
  const auto write = [bar = &*bar, total = double(skill->time)](double left) {
    bar->setProgress(total - left, total, look::Bar::Motion::Jump);
    return getLang("commander_ready", formatTime(left));
  };
  auto time = countdownTo(end, write, std::move(ready));
  time->setStyle(look::outlinedText(16));
  return engine::stack({engine::grow(bar), engine::row({.height = 26}, {time})});
}

std::string instantRemodeling(std::int32_t chip, std::int32_t level) {
  // Text is given just for a remodeling speed of 0; otherwise the result is empty.
  if (remodelSpeed(chip, level) != 0) return "";
  return getLang("modification_instant", remodelSilicon(chip, level));
}

engine::NodeRef buffTime(const PlayerBuff& buff) {
  // A stop time above 0 means that the buff is halted: its remaining time is written once and does
  // not run. Otherwise `time` is the moment of the end, not a duration, and the label counts down
  // to it.
  auto left = buff.stopTime > 0
                  ? engine::make<engine::Label>(formatTime(CommanderBuffs::buffLeft(buff)))
                  : countdownTo(double(buff.time));
  left->setStyle(look::bodyText(17, buff.stopTime > 0 ? COLOR_7 : COLOR_2));
  return left;
}

std::vector<engine::NodeRef> buffPills(const std::vector<std::int32_t>& types, Dormant dormant) {
  std::vector<engine::NodeRef> pills;
  for (const auto type : types) {
    const auto* buff = the<CommanderManager>().buffs.getBuffInfoByType(type);
    const auto* coverage = CommanderBuffs::getBuffTypeCfg(type);
    // A type without a configuration row is always left out. One without a buff is left out for
    // Dormant::Hidden and otherwise appears faint and without a time.
    if (!coverage || (!buff && dormant == Dormant::Hidden)) continue;
    auto name = engine::make<engine::Label>(getLang(coverage->name),
                                            look::bodyText(17, buff ? COLOR_1 : COLOR_7));
    pills.push_back(look::pill(
        {brassIcon(coverage->icon, 26), engine::grow(name), buff ? buffTime(*buff) : nullptr}, 40));
    if (!buff) pills.back()->setOpacity(150);
  }
  return pills;
}

}  // namespace kite
