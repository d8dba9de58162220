/*
 * Sorts talents into pools of points, each with its own budget, and looks up what a talent's level
 * gives. Ids from FirstOfTree up draw on SilingDengJi, while the troop and unit pools each get the
 * full levelOf(role).
 */
#include "kite/rule/talent.h"

#include "kite/rule/role.h"

namespace kite {

Points pointsFor(std::int32_t talent) {
  if (talent >= FirstOfTree) return TreePoints;
  return talent == TroopTalent ? TroopPoints : UnitPoints;
}

// The pool's budget less the levels of its talents: at role level 30, unit talents of 10 and 5
// leave 15. Overspending shows as 0.
std::int32_t pointsLeft(Points points, const TalentLevels& levels, const Role& role) {
  std::int64_t left = points == TreePoints ? role.SilingDengJi : levelOf(role);
  for (const auto& [talent, level] : levels)
    if (pointsFor(talent) == points) left -= level;
  return std::int32_t(std::max<std::int64_t>(0, left));
}

// TroopTalent survives the reset of either tree.
void resetTalents(TalentLevels& levels, TalentTree tree) {
  std::erase_if(levels, [=](const auto& talent) {
    const bool isOfTree = talent.first >= FirstOfTree;
    return talent.first != TroopTalent && isOfTree == (tree == TalentTree::Breakthrough);
  });
}

const std::vector<ItemCount>& talentBonus(std::int32_t talent, std::int32_t level) {
  // The function returns a reference, so the empty result has to outlive the call.
  static const std::vector<ItemCount> none;
  const auto* row = config<TianFuShuXingCfg>().find(level);
  if (!row) return none;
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
    default:
      return none;
  }
}

std::int32_t talentTroops(std::int32_t level) {
  const auto* row = config<TianFuShuXingCfg>().find(level);
  return row ? row->daibing : 0;
}

}  // namespace kite
