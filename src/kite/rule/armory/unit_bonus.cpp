#include "kite/rule/armory/unit_bonus.h"

#include <cmath>

#include "kite/rule/commander/talent.h"
#include "kite/rule/officer/officer.h"
#include "kite/rule/role/role.h"

namespace kite {

void addRank(PropertySum& sum, const Role& role) {
  const auto rank = rankBonus(role);
  sum.add(attackProperty, std::llround(rank.gongji * 100));
  sum.add(hpProperty, std::llround(rank.hp * 100));
}

void addProsperity(PropertySum& sum, const Role& role) {
  if (const auto* row = config<FanRongDuLvLCfg>().find(std::int32_t(role.fanRongLv)))
    sum.add(row->shuxing);
}

void addBuffBonus(PropertySum& sum, std::int32_t buffId) {
  if (const auto* row = config<BuffCfg>().find(buffId)) sum.add(row->nature);
}

void addTalents(PropertySum& sum, const TalentLevels& levels) {
  for (const auto& [talent, level] : levels)
    if (talentServes(talent, sum.unit())) sum.add(talentBonus(talent, level));
}

void addOfficer(PropertySum& sum, const OfficerView& officer, Leads leads) {
  if (officer.isLogistics()) return sum.add(logisticsBonuses(officer));
  if (leads == Leads::No) return;
  for (const auto& property : propertiesOf(officer)) sum.add(property.propId, property.bonus);
  for (const auto& skill : skillsOf(officer))
    for (const auto& [property, value] : skill.cfg->xiaoguo) sum.add(property, value, skill.lv);
  for (const auto& tactic : officer.info.tacticList) {
    if (const auto* row = config<JGzhanshuCfg>().find(tactic.id))
      for (const auto& [property, value] : row->shuxing) sum.add(property, value, tactic.lv);
  }
}

}  // namespace kite
