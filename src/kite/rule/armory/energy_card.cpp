/*
 * Calculates what a card is worth in battle, what raising it costs and what taking it apart
 * returns. A card's itemId leads to its base row and its fostering row, `level` to the row of its
 * upgrade level, and `diy` is its fostering level. cardValues brings these together, and cardValue
 * and addCard build on its result. Items that are not cards give empty or zero results here.
 */
#include "kite/rule/armory/energy_card.h"

#include "kite/config/role/role.h"
#include "kite/rule/item_sum.h"
#include "kite/rule/rates.h"

namespace kite {
namespace {

const xikaCfg* rowOf(const ItemData& card) { return config<xikaCfg>().find(card.itemId); }

// The rate of the level reached counts for all levels, rather than being summed step by step:
// level 3 with a rate of 200 gives 600. The list starts at level 1, hence level - 1.
std::int64_t fosterBonus(const std::vector<std::int64_t>& perLevel, std::int32_t level) {
  return level > 0 ? level * stepPrice(perLevel, level - 1) : 0;
}

}  // namespace

bool fitsKind(const xikaCfg& card, std::int32_t troopKind) {
  return std::ranges::count(card.bingzhong, troopKind) > 0;
}

// A card for a single troop kind is filed under it and one for four kinds under allKinds; other
// counts give 0.
std::int32_t handbookOf(const xikaCfg& card) {
  return card.bingzhong.size() == 1   ? card.bingzhong.front()
         : card.bingzhong.size() == 4 ? allKinds
                                      : 0;
}

std::vector<ItemCount> cardValues(const ItemData& card) {
  const auto* row = rowOf(card);
  if (!row) return {};
  const auto* level = config<xikashengjiCfg>().find(card.level);
  const auto* foster = config<xikapeiyangCfg>().find(card.itemId);
  const auto main = (level ? level->bonus(row->pinzhi) : 0) +
                    (foster ? fosterBonus(foster->putongcent, card.diy) : 0);
  const auto special = foster ? fosterBonus(foster->teshucent, card.diy) : 0;
  auto values = row->shuxing;
  for (std::size_t i = 0; i < values.size(); ++i)
    values[i].count = part(values[i].count, 10000 + (i < 2 ? main : special), Round::Nearest);
  return values;
}

std::int64_t cardValue(const ItemData& card, std::int32_t property) {
  const auto values = cardValues(card);
  const auto found = std::ranges::find(values, property, &ItemCount::id);
  return found == values.end() ? 0 : found->count;
}

void addCard(PropertySum& sum, const ItemData& card) {
  // The values already contain the bonuses of level and fostering, so nothing more may be
  // multiplied in here.
  for (const auto& [property, value] : cardValues(card)) {
    // Plain and base attack or hit points are points for this unit, not percentages.
    if (property == 69 || property == 293) {
      sum.addPoints("gongjiNum", value);
    } else if (property == 70 || property == 294) {
      sum.addPoints("hpNum", value);
    } else {
      sum.add(property, value);
    }
  }
}

// Plain values of special units gain only half.
double auraValue(const GuangHuanCfg& aura, std::int64_t ofCards) {
  const auto* property = config<ShuXingBiaoCfg>().find(aura.shuxing);
  const auto* row = config<CommonCfg>().find("xikateshuwuqi");
  // Special units are those in the first list of the setting; without that row no unit is special.
  const bool isSpecial =
      row && !row->list.empty() && std::ranges::count(row->list.front(), aura.bingzhong) > 0;
  const bool isPlain = property && property->valueType == 1;
  // The aura's own value is never halved. With 10 from the aura and 30 from cards, a plain value
  // is 25 for a special unit and 40 for others. Dividing as double keeps halves.
  return double(aura.shuzhi) + double(ofCards) / (isPlain && isSpecial ? 2 : 1);
}

std::int32_t highestFosterLevel(std::int32_t itemId) {
  const auto* foster = config<xikapeiyangCfg>().find(itemId);
  // maxlv has an entry for level 0 too, so the highest level is one less than its size. The cast
  // comes before the subtraction, so an empty list gives -1 and then 0 instead of a huge unsigned
  // number.
  return foster ? std::max(0, int(foster->maxlv.size()) - 1) : 0;
}

// Fostering raises the limit, but never above the number of upgrade rows.
std::int32_t cardLevelLimit(const ItemData& card) {
  const auto* foster = config<xikapeiyangCfg>().find(card.itemId);
  const auto highest = std::int32_t(config<xikashengjiCfg>().size());
  return foster ? std::min(highest, stepPrice(foster->maxlv, card.diy)) : highest;
}

Needs cardLevelCost(const ItemData& card) {
  // Row n holds the price of reaching level n. Past the last row the result is empty, which means
  // that there is no next level, not that it is free. The limit set by fostering is not applied
  // here.
  const auto* level = config<xikashengjiCfg>().find(card.level + 1);
  return level && rowOf(card) ? needsOf(level->cost(rowOf(card)->pinzhi)) : Needs{};
}

Needs cardFosterCost(const ItemData& card) {
  const auto* foster = config<xikapeiyangCfg>().find(card.itemId);
  return foster ? needsOf({stepPrice(foster->peiyangcost, card.diy + 1)}) : Needs{};
}

// The other card needs the same quality and fostering level but not the same itemId. Comparing
// positions keeps a card from being matched with itself.
bool matchesForFostering(const ItemData& card, const ItemData& other) {
  return rowOf(card) && rowOf(other) && other.weaponId == 0 && other.pos != card.pos &&
         rowOf(other)->pinzhi == rowOf(card)->pinzhi && other.diy == card.diy;
}

// Handles both card pieces, which give their award, and whole cards, which give back part of what
// was spent on them as well. `count` multiplies the award and the fenjie items, not the refunds.
std::vector<ItemCount> cardYield(const ItemData& entry, std::int64_t count) {
  std::vector<ItemCount> items;
  if (const auto* piece = config<xikasuipianCfg>().find(entry.itemId))
    addItems(items, piece->award, count);
  const auto* row = rowOf(entry);
  if (!row) return items;
  // Each payment is rounded on its own, so the total can differ slightly from a refund calculated
  // on the sum. 100 paid at a rate of 8000 returns 80.
  const auto giveBack = [&](const ItemCount& paid, std::int64_t rate) {
    addItems(items, {{paid.id, part(paid.count, rate, Round::Nearest)}});
  };
  for (const auto& level : config<xikashengjiCfg>())
    if (level.id <= entry.level)
      for (const auto& paid : level.cost(row->pinzhi)) giveBack(paid, level.fanhuanbili);
  if (const auto* foster = config<xikapeiyangCfg>().find(entry.itemId))
    for (std::int32_t level = 1; level <= entry.diy; ++level)
      giveBack(stepPrice(foster->peiyangcost, level), foster->fanhuanbili);
  addItems(items, row->fenjie, count);
  return items;
}

}  // namespace kite
