/*
 * Reads and fills an officer's adjutant slots and works out from the tables what an adjutant gives
 * and costs. Slots hold bag positions, so a caller turns a position into its ItemData before
 * asking for bonuses or an upgrade price.
 */
#include "kite/rule/officer/adjutant.h"

#include "kite/config/commander/skill.h"
#include "kite/config/role/role.h"

namespace kite {

std::int32_t adjutantIn(const GeneralInfo& officer, std::int32_t slot) {
  const auto& slots = officer.adjutantList;
  return slot >= 1 && slot <= std::ssize(slots) ? slots[std::size_t(slot - 1)] : 0;
}

void putAdjutant(GeneralInfo& officer, std::int32_t slot, std::int32_t pos) {
  if (slot < 1 || slot > adjutantSlots) return;
  auto& slots = officer.adjutantList;
  // Filling slot 2 of an empty list gives {0, pos}, so slot 1 still reads as empty.
  if (std::ssize(slots) < slot) slots.resize(std::size_t(slot));
  slots[std::size_t(slot - 1)] = pos;
}

bool wearsAdjutant(const GeneralInfo& officer, std::int32_t pos) {
  // Empty slots hold 0, so position 0 must be ruled out before counting.
  return pos != 0 && std::ranges::count(officer.adjutantList, pos) > 0;
}

std::vector<ItemCount> adjutantProperties(const FuguanCfg& adjutant, std::int32_t level) {
  const auto& levels = adjutant.shuxing;
  if (levels.empty()) return {};
  // A level past the table takes the last entry: with 5 entries, level 9 reads index 4.
  return levels[std::size_t(std::clamp(level, 1, std::int32_t(levels.size())) - 1)];
}

bool adjutantSkillWorks(const FuguanCfg& adjutant, std::int32_t officerId) {
  // An empty list means that the skill works under any officer.
  return adjutant.junguan.empty() || std::ranges::count(adjutant.junguan, officerId) > 0;
}

std::vector<ItemCount> adjutantBonuses(const ItemData& adjutant, std::int32_t officerId) {
  const auto* row = config<FuguanCfg>().find(adjutant.itemId);
  if (!row) return {};
  auto bonuses = adjutantProperties(*row, adjutant.level);
  const auto* skill = config<SkillCfg>().find(row->skill1);
  if (skill && adjutantSkillWorks(*row, officerId))
    bonuses.insert(bonuses.end(), skill->xiaoguo.begin(), skill->xiaoguo.end());
  return bonuses;
}

std::optional<Needs> adjutantUpgradePrice(const ItemData& adjutant) {
  const auto* row = config<FuguanCfg>().find(adjutant.itemId);
  const auto level = adjutant.level;
  // Index n holds the price of going from level n to n + 1, so level 0 is valid here.
  if (!row || level < 0 || level >= row->starmax || level >= std::ssize(row->shengxing)) return {};
  return needsOf(row->shengxing[std::size_t(level)]);
}

Needs composePrice(std::int32_t quality) {
  const auto* prices = config<CommonCfg>().find("FGhcxiaohao");
  if (!prices || quality < 1 || quality > std::ssize(prices->list)) return {};
  const auto& price = prices->list[std::size_t(quality - 1)];
  return price.size() == 2 ? needsOf({{price[0], price[1]}}) : Needs();
}

}  // namespace kite
