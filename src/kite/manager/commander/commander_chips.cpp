#include "kite/event/commander/commander.h"
#include "kite/event/event_name.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/colors.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/things.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/message/armory/armory.h"
#include "kite/message/bag/bag.h"
#include "kite/rule/armory/unit_bonus.h"
#include "kite/rule/build/refit.h"

namespace kite {
namespace {

constexpr std::int32_t unitKinds = 4;
// The groups that take chips, each with the number of its menu in SkillChipMod.
constexpr std::pair<ChipGroup, std::int32_t> chipMenus[] = {{ChipGroup::Tank, 2},
                                                            {ChipGroup::Infantry, 5},
                                                            {ChipGroup::Aircraft, 4},
                                                            {ChipGroup::Missile, 3},
                                                            {ChipGroup::Used, 6}};

std::int64_t playerLevel() { return ownedAmount(NeedKind::Level, PlayerLevel); }

auto sound(int id) {
  return [id] { the<AudioManager>().playAudio(id); };
}

void tellTab(int tab, std::int64_t count) {
  dispatchEvent(EventName::TAB_MODULE_SET_UNREAD{typeName<SkillChipMod>(), tab,
                                                 int(std::min<std::int64_t>(count, 9999))});
}

}  // namespace

void CommanderManager::registerChips() {
  on<ChipSkillInfoRsp>(merge(_chips->skills, &ChipSkillInfoRsp::skillInfoList), [this](auto& all) {
    for (const auto& [skill, end] : all.cdList) _buffs->cooldowns[std::int32_t(skill)] = end;
    _chips->auras = {all.auraIdList.begin(), all.auraIdList.end()};
  });
  on<ChipSkillActivateRsp>(
      [this](auto& activated) { setChip(chipSkill(activated.id), activated.pos); }, sound(3076),
      tip("common_10050"), [this] { checkAuraActive(); });
  on<ChipSkillUpgradeRsp>(&CommanderManager::onSkillRaised);
  on<PlayerSkillResetRsp>(
      [this] {
        auto skills = _chips->skills.rows();
        for (auto& skill : skills) skill.lv = 0;
        _chips->skills.replace(skills);
        _buffs->cooldowns.clear();
      },
      tip("commander_10032"));
  // After the bag has heard it.
  addEvent<BagChangeNotify>([] { checkChipActive(); }, {.priority = NORMAL_LEVEL});

  the<UnitProperties>().add([this](PropertySum& sum) {
    for (const auto& skill : _chips->skills.rows()) addChipSkill(sum, skill);
  });
  the<Things>().answer(NeedKind::Skill, [](std::int32_t id) -> Thing {
    const auto* skill = config<SkillCfg>().find(id);
    if (!skill) return {};
    return {.name = getLang(skill->name),
            .text = getLang(skill->dec),
            .icon = skill->icon,
            .quality = skill->pinzhi};
  });
  the<Things>().count(NeedKind::Skill, [this](std::int32_t id) { return getChipSkillLv(id); });
}

void CommanderManager::onSkillRaised(ChipSkillUpgradeRsp& raised) {
  chipSkill(raised.id).lv = raised.lv;
  const auto* skill = config<SkillCfg>().find(raised.id);
  if (!skill) return;
  if (skill->type == 1 && raised.lv == 1) dispatchEvent(EventName::COMMANDER_SKILL_ACTIVE{});
  the<AudioManager>().playAudio(3036);
  the<TipsWordManager>().showKey("commander_10031", getLang(skill->name), raised.lv);
}

// The record of a skill, new if it is the first to be heard of it.
ChipSkill& CommanderManager::chipSkill(std::int32_t skillId) {
  if (!_chips->skills.find(skillId)) _chips->skills.merge({ChipSkill{skillId}});
  return *_chips->skills.find(skillId);
}

ChipSkill CommanderManager::getChipSkill(std::int32_t skillId) const {
  const auto* known = getChipSkillInfo(skillId);
  return known ? *known : ChipSkill{skillId};
}

int CommanderManager::countSkills() const {
  return int(std::ranges::count_if(_chips->skills.rows(),
                                   [](const ChipSkill& skill) { return levelOf(skill) > 0; }));
}

std::int64_t CommanderManager::getChipActiveNum(ChipGroup group) {
  std::int64_t held = 0;
  for (const auto& row : config<XinPianSkillCfg>())
    if (ChipGroup(row.type) == group)
      for (const auto& chip : row.newcost) held += ownedAmount(NeedKind::Item, chip.id);
  return held;
}

std::int64_t CommanderManager::getCurCanActiveNum() {
  std::int64_t held = 0;
  for (const auto& [group, menu] : chipMenus) held += getChipActiveNum(group);
  return held;
}

std::int32_t CommanderManager::checkChipActiveIndex() {
  for (const auto& [group, menu] : chipMenus)
    if (getChipActiveNum(group) > 0) return menu;
  return 0;
}

void CommanderManager::checkChipActive() { tellTab(1, getCurCanActiveNum()); }

bool CommanderManager::checkChipAuraActive() const {
  return playerLevel() >= auraLevel && (checkChipActiveIndex() != 0 || countAuras() > 0);
}

bool CommanderManager::checkChipIsLevel() const {
  if (playerLevel() > lastSkillHintLevel) return false;
  for (const auto& section : config<ChipSkillListCfg>()) {
    for (const auto id : section.list) {
      const auto skill = getChipSkill(id);
      auto needs = nextLevelOf(skill);
      for (auto& need : needs) need.count += need.id == GameDef::ITEM_SKILL;  // one to spare
      if (!needsChips(skill) && !needs.empty() && missing(needs, ownedAmount).empty()) return true;
    }
  }
  return false;
}

void CommanderManager::registerAuras() {
  on<ChipAuraActivateRsp>(
      insert(_chips->auras, &ChipAuraActivateRsp::id), [this] { checkAuraActive(); }, sound(3073),
      tip("common_10050"));
  // After the armory has heard it.
  addEvent<WeaponInfoNotify>([this] { checkAuraActive(); }, {.priority = NORMAL_LEVEL});

  on<ChipExInfoRsp>([this](auto& all) {
    for (const auto& [chip, level] : all.infoList) _chips->modifications[chip] = level;
  });
  on<ChipExUpgradeRsp>([this](auto& raised) {
    _chips->modifications[raised.id] = raised.lv;
    const Thing unit = the<Things>().find(NeedKind::Weapon, raised.id);
    if (unit.name.empty()) return;
    const auto color = getQualityRGB(unit.quality);
    the<TipsWordManager>().showKey("commander_10112", color, unit.name, color, raised.lv);
  });
  askAt(When::Entry, ChipExInfoReq{});

  // Wherever a unit stands, its own aura is with it.
  the<UnitProperties>().add([this](PropertySum& sum) {
    const auto chip = chipOfUnit(sum.unit());
    sum.add(modificationBonus(chip, getGZXinPianLv(chip)));
    for (const auto* aura : getTroopAuras({sum.unit()})) sum.add(aura->shuxing, aura->shuzhi);
  });
}

std::vector<const GuangHuanCfg*> CommanderManager::getTroopAuras(
    const std::vector<std::int32_t>& units) const {
  return troopAuras(units, [this](std::int32_t aura) { return getAuraActiveId(aura); });
}

bool CommanderManager::canActivate(const GuangHuanCfg& aura) const {
  return checkAuraIsOpen(aura.type) && !getAuraActiveId(aura.id) &&
         ownedAmount(NeedKind::Weapon, aura.bingzhong) >= aura.shuliang;
}

int CommanderManager::getWeaponAuraCanActive(std::int32_t kind) const {
  return int(std::ranges::count_if(aurasOfKind(kind),
                                   [this](const auto* aura) { return canActivate(*aura); }));
}

int CommanderManager::countAuras() const {
  int count = 0;
  for (std::int32_t kind = 1; kind <= unitKinds; ++kind) count += getWeaponAuraCanActive(kind);
  return count;
}

void CommanderManager::checkAuraActive() const {
  if (playerLevel() >= auraLevel) tellTab(2, countAuras());
}

std::int32_t CommanderManager::getGZXinPianLv(std::int32_t id) const {
  const auto found = _chips->modifications.find(id);
  return found == _chips->modifications.end() ? 0 : found->second;
}

bool CommanderManager::getGZXinPianIsActive(std::int32_t id) const {
  return isModificationOpen(id, _chips->modifications, playerLevel());
}

}  // namespace kite
