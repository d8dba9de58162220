/*
 * Adds up the properties that a group of warships gives: each ship by its level and skill, then
 * the combinations that the group completes. getTotalPropArr drives this and sums both parts into
 * one map by property id, so the same property from several sources adds up. For a combination,
 * the members are gathered first and its bonuses are then filtered by their levels. Ids without a
 * config row are skipped, and the functions keep no state between calls.
 */
#include "kite/rule/ship/battle_ship.h"

#include <algorithm>
#include <cmath>

namespace kite {

std::vector<ItemCount> listed(const Properties& sums) {
  std::vector<ItemCount> list;
  for (const auto& [id, sum] : sums) list.push_back({id, sum});
  return list;
}

double getUpgradePropRate(const ZhanjianCfg& ship, std::int32_t level) {
  // Level 0 and an empty list mean no growth. Levels beyond the list keep its last rate: with
  // three entries, level 5 reads the third.
  if (level < 1 || ship.lvluprate.empty()) return 0;
  const auto step = std::min(std::size_t(level), ship.lvluprate.size());
  return ship.lvluprate[step - 1] / 10000.0;
}

// In doubles and in this order: 15 % of 100 are 14, as everywhere in the game.
std::vector<ItemCount> getParsePropArr(const ZhanjianCfg& ship, std::int32_t level) {
  const double rate = getUpgradePropRate(ship, level);
  auto grown = ship.shuxing;
  for (auto& [id, value] : grown) value = std::int64_t(std::floor(double(value) * (1 + rate)));
  return grown;
}

const SkillCfg* warshipSkill(const ZhanjianCfg& ship, std::int32_t level) {
  if (level < 0 || level >= std::ssize(ship.skill)) return nullptr;
  // The level itself is the index here, so entry 0 belongs to level 0, while the growth rates
  // start with level 1.
  return config<SkillCfg>().find(ship.skill[std::size_t(level)]);
}

Combination getCombinateIsActivity(const std::vector<std::int32_t>& ids, const WarShips& ships,
                                   Choose choose) {
  constexpr std::int32_t levelNeeded = 2;
  Combination found;
  for (const auto id : ids) {
    const WarShipInfo* member = nullptr;
    for (const auto& ship : ships) {
      if (ship.id != id || ship.lv < levelNeeded) continue;
      // On a tie the earlier ship stays, because only a strictly higher level replaces it.
      if (!member || (choose == Choose::HighestLevel && ship.lv > member->lv)) member = &ship;
    }
    if (member) found.members.push_back(*member);
  }
  // Each id adds one member at most, so equal sizes mean that none is lacking.
  found.active = !ids.empty() && found.members.size() == ids.size();
  return found;
}

std::vector<JianduiCfg::Bonus> parseCombinateProp(const std::vector<JianduiCfg::Bonus>& bonuses,
                                                  const Combination& combination) {
  std::vector<JianduiCfg::Bonus> won;
  // This must come first: all_of holds for an empty member list, and an incomplete one would win
  // bonuses by the ships that are there.
  if (!combination.active) return won;
  std::copy_if(bonuses.begin(), bonuses.end(), std::back_inserter(won), [&](auto& bonus) {
    const auto& members = combination.members;
    return std::all_of(members.begin(), members.end(),
                       [&](auto& ship) { return ship.lv >= bonus.level; });
  });
  return won;
}

Properties getTotalPropArr(const WarShips& ships, const std::vector<std::int32_t>& combinations) {
  Properties total;
  for (const auto& ship : ships) {
    const auto* row = config<ZhanjianCfg>().find(ship.id);
    if (!row) continue;
    for (const auto& [id, value] : getParsePropArr(*row, ship.lv)) total[id] += value;
    if (const auto* skill = warshipSkill(*row, ship.lv))
      for (const auto& [id, value] : skill->xiaoguo) total[id] += value;
  }
  for (const auto id : combinations) {
    const auto* row = config<JianduiCfg>().find(id);
    if (!row) continue;
    for (const auto& bonus :
         parseCombinateProp(row->skill, getCombinateIsActivity(row->zucheng, ships))) {
      total[bonus.id] += bonus.value;
    }
  }
  return total;
}

}  // namespace kite
