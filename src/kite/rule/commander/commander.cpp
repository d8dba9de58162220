/*
 * Values the commander's skills by the chips set in them and by the config tables. levelOf gives 0
 * until needsChips is satisfied, and bonusesOf multiplies a skill's lasting effect by that level,
 * while the chips' own properties count one by one. powerOf turns such a list into a single
 * number. nextLevelOf gives the price of one step, which booksSpentOn adds up over all steps
 * taken.
 */
#include "kite/rule/commander/commander.h"

#include <algorithm>

#include "kite/rule/common.h"
#include "kite/rule/rates.h"
#include "kite/rule/role/role.h"

namespace kite {
namespace {

// Pointers to members let the fields be looped over and picked by number, position 1 at index 0.
// chipPositions bounds that access, so it must not exceed the number of entries.
constexpr std::int32_t ChipSkill::* positions[] = {&ChipSkill::p1, &ChipSkill::p2, &ChipSkill::p3,
                                                   &ChipSkill::p4};

}  // namespace

ChipGroup chipGroup(std::int32_t skillId) {
  const auto* row = config<XinPianSkillCfg>().find(skillId);
  // A skill without a row counts as Used, not as General, so needsChips still asks for its chips.
  return row ? ChipGroup(row->type) : ChipGroup::Used;
}

std::int32_t skillThatOpens(Opens what, std::int32_t kind) {
  for (const auto& row : config<XinPianSkillCfg>())
    if (row.type == kind && Opens(row.kaiqileixing) == what) return row.id;
  return 0;
}

bool needsChips(const ChipSkill& skill) {
  return chipGroup(skill.id) != ChipGroup::General && !hasAllChips(skill);
}

bool hasAllChips(const ChipSkill& skill) {
  return std::all_of(std::begin(positions), std::end(positions),
                     [&](auto position) { return skill.*position == 1; });
}

bool hasChip(const ChipSkill& skill, std::int32_t position) {
  // The range has to be tested first, since && then stops before an index outside the array is
  // read.
  return position >= 1 && position <= chipPositions && skill.*positions[position - 1] == 1;
}

void setChip(ChipSkill& skill, std::int32_t position) {
  if (position >= 1 && position <= chipPositions) skill.*positions[position - 1] = 1;
}

std::int32_t levelOf(const ChipSkill& skill) { return needsChips(skill) ? 0 : skill.lv; }

std::int32_t buffOf(std::int32_t skillId, std::int32_t level) {
  const auto* row = config<SkillCfg>().find(skillId);
  if (!row) return 0;
  for (const auto& gift : row->show_buff)
    if (gift.level == level) return gift.buff;
  return 0;
}

std::int32_t coverageOf(std::int32_t buffId) {
  const auto* row = config<BuffCfg>().find(buffId);
  return row ? row->fugai_type : 0;
}

Needs nextLevelOf(const ChipSkill& skill) {
  // The key joins the skill and the level to reach: skill 12 at level 4 looks for 12005. LL makes
  // the product 64 bits wide, so a large id can't overflow it. No row means that there is no
  // further level.
  const auto* row = config<ZhuJueJiNengshengjiCfg>().find(skill.id * 1000LL + skill.lv + 1);
  if (!row) return {};
  Needs needs = needsOf(row->item_cost);
  needs.insert(needs.begin(), {NeedKind::Level, PlayerLevel, row->lv_zhihuiguan});
  return needs;
}

std::int64_t booksSpentOn(const ChipSkill& skill) {
  std::int64_t books = 0;
  // Each step is priced from the level below it, so level 3 sums the prices at 0, 1 and 2. The
  // skill passed on has no chips, which is fine because nextLevelOf reads only id and lv.
  for (std::int32_t level = 1; level <= skill.lv; ++level)
    for (const auto& need : nextLevelOf({.id = skill.id, .lv = level - 1}))
      books += need.id == GameDef::ITEM_SKILL ? need.count : 0;
  return books;
}

std::int32_t commandTroops(std::int64_t level) {
  const auto* row = config<TongShuaiCfg>().find(level);
  return row ? row->daibing : 0;
}

Needs nextCommandLevel(std::int64_t level, std::int64_t discount) {
  const auto* row = config<TongShuaiCfg>().find(level + 1);
  if (!row) return {};
  // The discount is in 1/10000, and what remains is rounded up: 2500 off 15 books leaves 11.25, so
  // 12 are asked for.
  return {{NeedKind::Level, PlayerLevel, row->lv_zhihuiguan},
          {NeedKind::Item, GameDef::ITEM_TONGSHUAI_BOOK,
           part(row->books, 10000 - discount, Round::Up)}};
}

std::vector<ItemCount> bonusesOf(const ChipSkill& skill) {
  std::vector<ItemCount> bonuses;
  const auto* row = config<SkillCfg>().find(skill.id);
  const auto* chips = config<XinPianSkillCfg>().find(skill.id);
  if (!row || !chips) return bonuses;
  // A skill that has to be used gives its effect through a buff instead.
  if (row->show_buff.empty() && !row->xiaoguo.empty())
    bonuses.push_back({row->xiaoguo.front().id, row->xiaoguo.front().count * levelOf(skill)});
  // A chip's property counts as soon as that chip is set, even while levelOf is still 0 for want
  // of the others. Entry 0 belongs to position 1.
  for (std::size_t at = 0; at < chips->newshuxing.size(); ++at)
    if (hasChip(skill, std::int32_t(at) + 1)) bonuses.push_back(chips->newshuxing[at]);
  return bonuses;
}

std::int64_t powerOf(const std::vector<ItemCount>& bonuses) {
  std::int64_t hundredths = 0;
  for (const auto& [property, value] : bonuses) {
    const auto* row = config<ShuXingBiaoCfg>().find(property);
    // Values of type 2 are already in hundredths, and plain ones are brought to that scale: 250 of
    // type 2 and a plain 3 make 550. Dividing only once, at the end, keeps small values from being
    // rounded away one by one.
    hundredths += value * (row && row->valueType == 2 ? 1 : 100);
  }
  return hundredths * commonCfg("powerOfBonus") / 100;
}

}  // namespace kite
