/*
 * Keeps one record for each skill heard of, with its level and chips, and works out what the
 * player could do next with the items owned. Handlers write through chipSkill, which stores a
 * missing record, while readers use getChipSkill, which makes up a blank one and stores nothing.
 * The count of usable chips goes to tab 1 after each change of the bag. Auras depend on these
 * records too, so a newly installed chip makes them recount.
 */
#include "kite/manager/commander/commander_chips.h"

#include "kite/event/commander/commander.h"
#include "kite/event/event_name.h"
#include "kite/kit/audio_manager.h"
#include "kite/kit/screen/gain.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/things.h"
#include "kite/kit/unit_properties.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/message/bag/bag.h"
#include "kite/rule/armory/unit_bonus.h"

namespace kite {

namespace {

// The groups that take chips, each with the number of its menu in SkillChipMod.
constexpr std::pair<ChipGroup, std::int32_t> chipMenus[] = {{ChipGroup::Tank, 2},
                                                            {ChipGroup::Infantry, 5},
                                                            {ChipGroup::Aircraft, 4},
                                                            {ChipGroup::Missile, 3},
                                                            {ChipGroup::Used, 6}};

}  // namespace

void CommanderChips::registerAll() {
  on<ChipSkillInfoRsp>(merge(_skills->rows, &ChipSkillInfoRsp::skillInfoList));
  // The chip is set before the auras recount, since it may complete the skill that opens a kind of
  // aura. The badge for chips is not renewed here but on BagChangeNotify.
  on<ChipSkillActivateRsp>(
      [this](auto& activated) { setChip(chipSkill(activated.id), activated.pos); },
      [] { the<AudioManager>().playAudio(3076); }, tip("commander_chipInstalled"),
      [] { the<CommanderManager>().auras.checkAuraActive(); });
  on<ChipSkillUpgradeRsp>(&CommanderChips::onSkillRaised);
  on<PlayerSkillResetRsp>(
      [this] {
        // This is a copy, which is changed and then put back whole. Only the levels fall to 0;
        // installed chips stay.
        auto skills = _skills->rows.rows();
        for (auto& skill : skills) skill.lv = 0;
        _skills->rows.replace(skills);
      },
      tip("commander_10032"), received());
  // After the bag has heard it.
  addEvent<BagChangeNotify>([this] { checkChipActive(); }, {.priority = NORMAL_LEVEL});

  the<UnitProperties>().add([this](PropertySum& sum) {
    for (const auto& skill : _skills->rows.rows()) addChipSkill(sum, skill);
  });
  the<Things>().answer(NeedKind::Skill, [](std::int32_t id) -> Thing {
    const auto* skill = config<SkillCfg>().find(id);
    if (!skill) return {};
    return {.name = getLang(skill->name),
            .text = getLang(skill->dec),
            .icon = skill->icon,
            .quality = skill->pinzhi};
  });
  // The amount owned of a skill is its level: at level 5 the count is 5, and an unknown skill is
  // counted from a blank record.
  the<Things>().count(NeedKind::Skill, [this](std::int32_t id) { return getChipSkillLv(id); });
}

void CommanderChips::onSkillRaised(ChipSkillUpgradeRsp& raised) {
  // The level is stored before the table is consulted, so a skill without a row still gets it and
  // merely goes without event, sound and tip.
  chipSkill(raised.id).lv = raised.lv;
  const auto* skill = config<SkillCfg>().find(raised.id);
  if (!skill) return;
  if (skill->type == 1 && raised.lv == 1) dispatchEvent(EventName::COMMANDER_SKILL_ACTIVE{});
  the<AudioManager>().playAudio(3036);
  showTip("commander_10031", getLang(skill->name), raised.lv);
}

// The record of a skill, new if it is the first to be heard of it.
ChipSkill& CommanderChips::chipSkill(std::int32_t skillId) {
  // Storing a blank record first means that the lookup below finds one. The caller gets a
  // reference to the stored record, so assigning through it changes the list.
  if (!_skills->rows.find(skillId)) _skills->rows.merge({ChipSkill{skillId}});
  return *_skills->rows.find(skillId);
}

// Returns a copy, so changes to it do not reach the list. Use getChipSkillInfo to tell an unknown
// skill from a blank one.
ChipSkill CommanderChips::getChipSkill(std::int32_t skillId) const {
  const auto* known = getChipSkillInfo(skillId);
  return known ? *known : ChipSkill{skillId};
}

int CommanderChips::countSkills() const {
  return int(std::ranges::count_if(_skills->rows.rows(),
                                   [](const ChipSkill& skill) { return levelOf(skill) > 0; }));
}

std::int64_t CommanderChips::getChipActiveNum(ChipGroup group) const {
  std::int64_t held = 0;
  for (const auto& row : config<XinPianSkillCfg>()) {
    if (ChipGroup(row.type) != group) continue;
    const auto skill = getChipSkill(row.id);
    for (std::size_t at = 0; at < row.newcost.size(); ++at) {
      const auto& price = row.newcost[at];
      const auto owned = ownedAmount(NeedKind::Item, price.id);
      // Positions count from 1 while the price list counts from 0. The whole stock is added, not
      // the price: with 5 of a chip in the bag and two open positions that each ask for 2 of it,
      // the sum is 10; with 1 in the bag it is 0.
      if (!hasChip(skill, std::int32_t(at) + 1) && owned >= price.count) held += owned;
    }
  }
  return held;
}

std::int64_t CommanderChips::getCurCanActiveNum() const {
  std::int64_t held = 0;
  for (const auto& [group, menu] : chipMenus) held += getChipActiveNum(group);
  return held;
}

std::int32_t CommanderChips::checkChipActiveIndex() const {
  // The order of chipMenus decides, not the menu number: if infantry and missiles both have usable
  // chips, the answer is 5 and not 3.
  for (const auto& [group, menu] : chipMenus)
    if (getChipActiveNum(group) > 0) return menu;
  return 0;
}

void CommanderChips::checkChipActive() const { showOnTab(1, getCurCanActiveNum()); }

bool CommanderChips::checkChipAuraActive() const {
  // The level gates chips as well as auras here, whereas checkChipActive sends its count at any
  // level.
  return levelOf(role()) >= auraLevel &&
         (checkChipActiveIndex() != 0 || the<CommanderManager>().auras.countAuras() > 0);
}

bool CommanderChips::checkChipIsLevel() const {
  // The last hint level itself still gets the hint.
  if (levelOf(role()) > lastSkillHintLevel) return false;
  for (const auto& section : config<ChipSkillListCfg>()) {
    for (const auto id : section.list) {
      const auto skill = getChipSkill(id);
      auto needs = nextLevelOf(skill);
      // The comparison adds 1 for the book item and 0 for others, so a level that costs 10 books
      // needs 11 in hand. The needs are a local copy, which leaves the source untouched.
      for (auto& need : needs) need.count += need.id == GameDef::ITEM_SKILL;  // one to spare
      // Empty needs must be ruled out separately, because nothing is missing from an empty list
      // and it would pass as affordable.
      if (!needsChips(skill) && !needs.empty() && missing(needs, ownedAmount).empty()) return true;
    }
  }
  return false;
}

void CommanderChips::showOnTab(int tab, std::int64_t count) {
  // The cap is applied in 64 bits before the cast, so a huge sum cannot overflow the int: 12000 is
  // sent as 9999.
  dispatchEvent(EventName::TAB_MODULE_SET_UNREAD{typeName<SkillChipMod>(), tab,
                                                 int(std::min<std::int64_t>(count, 9999))});
}

}  // namespace kite
