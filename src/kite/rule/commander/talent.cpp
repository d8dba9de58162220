/*
 * Keeps the rules for the commander's talents: which points pay for them, when they can rise, what
 * they give and what a reset takes. The id alone sorts a talent: from FirstOfTree on it belongs to
 * the breakthrough tree and is described by SilingTianfuCfg and SkillCfg, below that by
 * RoleTianfuCfg and TianFuShuXingCfg. Nothing is stored here; callers pass in the levels, and a
 * talent missing from them counts as level 0.
 */
#include "kite/rule/commander/talent.h"

#include <algorithm>

#include "kite/config/armory/armory.h"
#include "kite/config/commander/breakthrough.h"
#include "kite/config/commander/skill.h"
#include "kite/rule/build/build.h"
#include "kite/rule/commander/breakthrough.h"
#include "kite/rule/role/role.h"

namespace kite {

// Ids below FirstOfTree that are not TroopTalent fall under unit points, even unknown ones.
Points pointsFor(std::int32_t talent) {
  if (talent >= FirstOfTree) return TreePoints;
  return talent == TroopTalent ? TroopPoints : UnitPoints;
}

std::int32_t pointsLeft(Points points, const TalentLevels& levels, const Role& role) {
  std::int64_t left = points == TreePoints ? role.SilingDengJi : levelOf(role);
  // One talent takes them all, and levels beyond its highest would leave points for nothing.
  if (points == TroopPoints)
    left = std::min<std::int64_t>(left, highestTalentLevel(std::int32_t(TroopTalent)));
  // Spent points are not stored but summed from the levels. A player of level 30 with 12 in tanks
  // and 10 in missiles has 8 unit points left. The result stops at 0 if more was spent than the
  // level now grants.
  for (const auto& [talent, level] : levels)
    if (pointsFor(talent) == points) left -= level;
  return std::int32_t(std::max<std::int64_t>(0, left));
}

void resetTalents(TalentLevels& levels, TalentTree tree) {
  std::erase_if(levels, [=](const auto& talent) {
    const bool isOfTree = talent.first >= FirstOfTree;
    // A talent goes when its side of FirstOfTree matches the tree being reset.
    return talent.first != TroopTalent && isOfTree == (tree == TalentTree::Breakthrough);
  });
}

std::int64_t resetPrice(TalentTree tree, bool wasResetBefore) {
  if (tree == TalentTree::Breakthrough) {
    const auto* prices = config<TupoCommonCfg>().find(1);
    return prices ? prices->resettianfucost : 0;
  }
  // The price for the unit talents stands in the row of TroopTalent, though that talent itself is
  // not reset.
  const auto* first = config<RoleTianfuCfg>().find(std::int32_t(TroopTalent));
  return first && wasResetBefore ? first->resetcost : 0;
}

static std::int32_t levelIn(const TalentLevels& levels, std::int32_t talent) {
  const auto found = levels.find(talent);
  return found == levels.end() ? 0 : found->second;
}

std::vector<ItemCount> unmetTalents(std::int32_t talent, const TalentLevels& levels) {
  const auto* node = config<SilingTianfuCfg>().find(talent);
  // A copy, since the met conditions are erased from it. A talent without a node yields an empty
  // list, so empty does not prove that the talent exists.
  auto unmet = node ? node->exskillid : std::vector<ItemCount>{};
  std::erase_if(unmet, [&](const auto& first) { return levelIn(levels, first.id) >= first.count; });
  return unmet;
}

// Points are not checked here; that takes pointsLeft as well.
bool canRaiseTalent(std::int32_t talent, const TalentLevels& levels, const Role& role) {
  const auto highest = highestTalentLevel(talent);  // 0: nobody knows it
  if (highest == 0 || levelIn(levels, talent) >= highest) return false;
  if (talent < FirstOfTree) return true;
  // The row can be used without a null check because highestTalentLevel gave more than 0, which
  // for a tree talent requires this row. Keep that test first.
  return role.SilingDengJi >= config<SilingTianfuCfg>().find(talent)->lv_kaiqi &&
         unmetTalents(talent, levels).empty();
}

std::int32_t highestTalentLevel(std::int32_t talent) {
  if (talent < FirstOfTree) return config<RoleTianfuCfg>().find(talent) ? MaxLv : 0;
  const auto* skill = config<SkillCfg>().find(talent);
  // A tree talent needs a row in both tables; with one missing its highest level is 0 and it
  // cannot be raised.
  return skill && config<SilingTianfuCfg>().find(talent) ? skill->lv_max : 0;
}

std::vector<ItemCount> talentBonus(std::int32_t talent, std::int32_t level) {
  if (talent >= FirstOfTree) {
    const auto* skill = config<SkillCfg>().find(talent);
    auto bonuses = skill ? skill->xiaoguo : std::vector<ItemCount>{};
    // Tree bonuses grow evenly: a value of 50 gives 150 at level 3. The rows used below hold the
    // total of a level instead, so they are not multiplied.
    for (auto& [property, value] : bonuses) value *= level;
    return bonuses;
  }
  const auto* row = config<TianFuShuXingCfg>().find(level);
  if (!row) return {};
  switch (talent) {
    case MissileTalent:
      return row->daodanTF;
    case TankTalent:
      return row->tankeTF;
    case AircraftTalent:
      return row->feijiTF;
    case InfantryTalent:
      return row->shibingTF;
    case LogisticsTalent:
      return row->houqinTF;
    // TroopTalent ends here too: its gain comes from talentTroops, not from properties.
    default:
      return {};
  }
}

bool talentServes(std::int32_t talent, std::int32_t unit) {
  if (talent < FirstOfTree) {
    // Indexed by the unit's leixing minus 1. This order differs from that of the Talent enum, so
    // the two cannot be converted by arithmetic; the range check on leixing guards the index.
    constexpr std::int32_t byKind[] = {TankTalent, InfantryTalent, AircraftTalent, MissileTalent};
    const auto* row = config<WuQiCfg>().find(unit);
    return row && row->leixing >= 1 && row->leixing <= 4 && byKind[row->leixing - 1] == talent;
  }
  const auto* skill = config<SkillCfg>().find(talent);
  if (!skill || !config<SilingTianfuCfg>().find(talent)) return false;
  const auto& only = skill->wuqi_xianzhi2;
  return only.empty() || std::ranges::count(only, unit) > 0;
}

std::int32_t talentTroops(std::int32_t level) {
  const auto* row = config<TianFuShuXingCfg>().find(level);
  return row ? row->daibing : 0;
}

double talentLoadRate(const TalentLevels& levels) {
  std::int64_t rate = 0;
  for (const auto& [property, value] :
       talentBonus(LogisticsTalent, levelIn(levels, LogisticsTalent)))
    if (property == std::int32_t(TechEffect::Load)) rate += value;
  // Values are in 1/10000, so 1000 becomes 0.1.
  return double(rate) / 10000;
}

}  // namespace kite
