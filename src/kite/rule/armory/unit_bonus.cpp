/*
 * Turns a player's records into bonuses on a PropertySum, one function for each source. The
 * functions share nothing but that sum, and those that look up a config row add nothing when it is
 * missing. The chip skill and the talents ask the sum for its unit, so it must already stand for
 * the right one.
 */
#include "kite/rule/armory/unit_bonus.h"

#include <cmath>

#include "kite/config/commander/honors.h"
#include "kite/rule/commander/commander.h"
#include "kite/rule/commander/talent.h"
#include "kite/rule/officer/officer.h"
#include "kite/rule/role/role.h"

namespace kite {
namespace {

// A source of bonuses gives only the properties that are listed for it.
void addListed(PropertySum& sum, const std::vector<ItemCount>& bonuses,
               std::initializer_list<std::int32_t> properties) {
  for (const auto& [property, value] : bonuses)
    if (std::ranges::count(properties, property) > 0) sum.add(property, value);
}

// For the bonuses that serve every unit alike.
void addGeneral(PropertySum& sum, const std::vector<ItemCount>& bonuses) {
  // Properties outside this list are dropped silently, so a new general property has to be entered
  // here too.
  addListed(sum, bonuses, {135, 136, 59, 60, 62, 64, 65, 67, 71, 72, 73, 74});
}

}  // namespace

void addRank(PropertySum& sum, const Role& role) {
  const auto rank = rankBonus(role);
  // Rounding matters here: 0.29 * 100 is slightly below 29 in floating point, and plain truncation
  // would give 28.
  sum.add(attackProperty, std::llround(rank.gongji * 100));
  sum.add(hpProperty, std::llround(rank.hp * 100));
}

void addProsperity(PropertySum& sum, const Role& role) {
  if (const auto* row = config<FanRongDuLvLCfg>().find(std::int32_t(role.fanRongLv)))
    addGeneral(sum, row->shuxing);
}

void addFashion(PropertySum& sum, std::int32_t fashionId) {
  if (const auto* row = config<FashionPropCfg>().find(fashionId)) addGeneral(sum, row->property);
}

void addChipSkill(PropertySum& sum, const ChipSkill& skill) {
  const auto* chips = config<XinPianSkillCfg>().find(skill.id);
  const auto* unit = config<WuQiCfg>().find(sum.unit());
  // Type 0 fits every unit; any other type must equal the unit's `leixing`.
  if (!chips || !unit || (chips->type != 0 && chips->type != unit->leixing)) return;
  addListed(sum, bonusesOf(skill), {61, 63, 65,  67,  75,  76,  77,  78,  79,  80,
                                    81, 82, 171, 172, 173, 174, 175, 176, 177, 178});
}

void addBuffBonus(PropertySum& sum, std::int32_t buffId) {
  if (const auto* row = config<BuffCfg>().find(buffId)) sum.add(row->nature);
}

void addTalents(PropertySum& sum, const TalentLevels& levels) {
  for (const auto& [talent, level] : levels)
    if (talentServes(talent, sum.unit())) sum.add(talentBonus(talent, level));
}

void addOfficer(PropertySum& sum, const OfficerView& officer, Leads leads) {
  // This comes before the check of `leads`, because a logistics officer counts whether or not he
  // leads the troop.
  if (officer.isLogistics()) return sum.add(logisticsBonuses(officer));
  if (leads == Leads::No) return;
  for (const auto& property : propertiesOf(officer)) sum.add(property.propId, property.bonus);
  // These values come in hundredths, so 250 is added as 2.5.
  for (const auto& [property, hundredths] : nuclearForce(officer))
    sum.addFraction(property, double(hundredths) / 100);
  for (const auto& skill : skillsOf(officer))
    for (const auto& [property, value] : skill.cfg->xiaoguo) sum.add(property, value, skill.lv);
  // A tactic without a config row is passed over, and the others still count.
  for (const auto& tactic : officer.info.tacticList) {
    if (const auto* row = config<JGzhanshuCfg>().find(tactic.id))
      for (const auto& [property, value] : row->shuxing) sum.add(property, value, tactic.lv);
  }
}

}  // namespace kite
