/*
 * Computes what weapon parts are worth, what they cost and what they give back. Values start from
 * the base columns of a part's row, are grown by its strengthen and modify levels, and then get
 * the recast extras on top. Prices and refunds rest on the summed cost of all levels up to the
 * present one, at a given quality. Shifting turns such a sum back into levels for another part.
 * Nothing here changes a record: callers get new values and apply them themselves.
 */
#include "kite/rule/armory/weapon_part.h"

#include "kite/rule/bag/item.h"
#include "kite/rule/item_sum.h"
#include "kite/rule/rates.h"

namespace kite {
namespace {

// The row is keyed like those of shiftRow, as quality 4 to 4, but its modify rate serves shifts
// between all qualities.
constexpr std::int32_t levelsPerModify = 20, modifyShiftRow = 44;

// The growths of both levels are added, not multiplied. A level without a row counts as 0, so a
// part with neither row has no grown values at all.
std::int64_t growthOf(const ItemData& part) {
  const auto quality = itemQuality(part.itemId);
  const auto* strengthen = config<PJqianghuaCfg>().find(part.level);
  const auto* modify = config<PJgaizaoCfg>().find(part.diy);
  return (strengthen ? strengthen->growth(quality) : 0) + (modify ? modify->growth(quality) : 0);
}

// The list may be shorter than the four extras, or empty for a part that was never recast; what is
// missing counts as 0.
std::int64_t extraOf(const ItemData& part, std::size_t index) {
  return index < part.extList1.size() ? part.extList1[index] : 0;
}

std::int64_t gemsUpTo(std::int32_t level, std::int32_t quality) {
  std::int64_t gems = 0;
  for (const auto& row : config<PJqianghuaCfg>()) gems += row.id <= level ? row.gems(quality) : 0;
  return gems;
}

std::vector<ItemCount> modifyItemsUpTo(std::int32_t diy, std::int32_t quality) {
  std::vector<ItemCount> items;
  for (const auto& row : config<PJgaizaoCfg>())
    if (row.id >= 1 && row.id <= diy) addItems(items, row.cost(quality));
  return items;
}

// The strengthen level that gems pay for; they are given in 1/10000.
std::int32_t levelForGems(std::int64_t gems, std::int32_t quality) {
  // Expects the rows in ascending order and stops at the first one that can't be paid. With 1000
  // gems at a rate of 8000 there are 8000000 to spend; a row of 500 gems takes 5000000, and a
  // second such row no longer fits. Level 1 is the least, even for no gems.
  std::int32_t level = 1;
  for (const auto& row : config<PJqianghuaCfg>()) {
    gems -= row.gems(quality) * 10000;
    if (gems < 0) break;
    level = row.id;
  }
  return level;
}

std::int32_t modifyLevelFor(const std::vector<ItemCount>& items, std::int64_t rate,
                            std::int32_t quality) {
  std::map<std::int32_t, std::int64_t> left;
  for (const auto& [id, count] : items) left[id] = count * rate;
  std::int32_t level = 0;
  for (const auto& row : config<PJgaizaoCfg>()) {
    if (row.id < 1 || items.empty()) continue;
    // A row counts only if each of its items is covered. An item that was never given starts at 0
    // in `left`, so needing it ends the search at the level reached before.
    for (const auto& [id, count] : row.cost(quality))
      if ((left[id] -= count * 10000) < 0) return level;
    level = row.id;
  }
  return level;
}

}  // namespace

std::int32_t itemQuality(std::int32_t itemId) {
  const auto* item = config<DaoJbiaoCfg>().find(itemId);
  return item ? item->color : 0;
}

const PJtongyongCfg& partSettings() {
  // Static, because the function returns a reference that must outlive the call.
  static const PJtongyongCfg none;
  const auto* row = config<PJtongyongCfg>().find(1);
  return row ? *row : none;
}

bool isBetterPart(const ItemData& a, const ItemData& b) {
  const auto rank = [](const ItemData& part) {
    // One modify level weighs as much as 20 strengthen levels: modify 2 with strengthen 5 gives 45
    // and beats modify 1 with strengthen 24, which gives 44. On a tie the lower position wins,
    // hence the minus.
    return std::tuple(itemQuality(part.itemId), part.diy * levelsPerModify + part.level, -part.pos);
  };
  return rank(a) > rank(b);
}

double grownValue(const ItemData& part, std::int64_t base, ValueForm form, Shown shown) {
  const auto grown = base * growthOf(part);
  // A growth of 10000 leaves a base as it is. Percentages divide by 100 more to turn hundredths
  // into points: base 1500 with growth 12000 gives 18000000, which is 18 points.
  const std::int64_t unit = form == ValueForm::Percent ? 1000000 : 10000;
  if (shown == Shown::Rounded) return double(divided(grown * 100, unit, Round::Nearest)) / 100;
  if (form == ValueForm::Flat) return double(grown / unit);
  // Rounds to thousandths first and then drops the third decimal: 18.006 becomes 18.00 here, but
  // 18.01 when rounded.
  return double(divided(grown * 1000, unit, Round::Nearest) / 10) / 100;
}

std::vector<PartValue> partValues(const ItemData& part) {
  const auto* row = config<PeiJianCfg>().find(part.itemId);
  if (!row) return {};
  const auto flat = [&](std::int64_t base) {
    return grownValue(part, base, ValueForm::Flat, Shown::Rounded);
  };
  const auto percent = [&](std::int64_t base) {
    // Turns points back into hundredths; the rounding removes what floating point leaves behind.
    return std::round(grownValue(part, base, ValueForm::Percent, Shown::Rounded) * 100);
  };
  std::vector<PartValue> values{{136, percent(row->gongji)}, {135, percent(row->hp)},
                                {71, flat(row->ciChuan)},    {72, flat(row->fangYu)},
                                {299, flat(row->atomAtk)},   {300, flat(row->atomDef)}};
  // Extras are added by index, so the first four values above must keep the order of
  // `recastProperties`.
  for (std::size_t i = 0; i < recastProperties.size(); ++i)
    values[i].value += double(extraOf(part, i));
  // Runs after the extras are added, so a property with no base value stays if a recast gave it
  // one.
  std::erase_if(values, [](const PartValue& one) { return one.value == 0; });
  return values;
}

double partScore(const ItemData& part) {
  const auto* row = config<PeiJianCfg>().find(part.itemId);
  if (!row) return 0;
  const auto term = [&](std::int32_t weight, std::int64_t base, ValueForm form, std::size_t extra) {
    const auto* weights = config<PJpingfenCfg>().find(weight);
    // Extras of percentages are kept in hundredths and the grown value is in points, so they are
    // scaled before adding.
    const double added = double(extraOf(part, extra)) / (form == ValueForm::Percent ? 100 : 1);
    return weights ? (grownValue(part, base, form, Shown::Cut) + added) * weights->value : 0;
  };
  // The weights list protection before piercing, the extras the other way round.
  return term(1, row->gongji, ValueForm::Percent, 0) + term(2, row->hp, ValueForm::Percent, 1) +
         term(3, row->fangYu, ValueForm::Flat, 3) + term(4, row->ciChuan, ValueForm::Flat, 2);
}

std::vector<const CZguanghuanCfg*> halosOf(const ItemData& part) {
  std::vector<const CZguanghuanCfg*> halos;
  for (const auto& halo : config<CZguanghuanCfg>())
    if (extraOf(part, std::size_t(halo.id - 1)) >= halo.QDtiaojian.count) halos.push_back(&halo);
  return halos;
}

double partWorth(const ItemData& part) {
  const auto* attack = config<PJpingfenCfg>().find(1);
  double unlocked = 0;  // points, as attack has them
  // Hundredths become points and are then weighted like attack, whatever property the halo raises.
  for (const auto* halo : halosOf(part)) unlocked += double(halo->jineng.count) / 100;
  return partScore(part) + (attack ? unlocked * attack->value : 0);
}

void addWornParts(PropertySum& sum, const std::function<const ItemData*(std::int32_t)>& partAt) {
  for (std::int32_t slot = 1; slot <= partSlots; ++slot) {
    // `partAt` returns null for an empty slot. Kind 2 and slot 3 ask for position 203.
    const auto* part = partAt(wornPosition(sum.kind(), slot));
    if (!part) continue;
    for (const auto& [property, value] : partValues(*part)) sum.addFraction(property, value);
    for (const auto* halo : halosOf(*part))
      sum.addFraction(halo->jineng.id, double(halo->jineng.count) / 100);
  }
}

std::int64_t strengthenChance(std::int32_t level, std::int32_t stabilizers) {
  const auto* row = config<PJqianghuaCfg>().find(level);
  // Capped at certainty: 7000 with four stabilizers of 1000 each would be 11000 and gives 10000.
  return row ? std::min<std::int64_t>(row->chance + stabilizers * partSettings().stabilizer, 10000)
             : 0;
}

std::vector<ItemCount> partRefund(const ItemData& entry) {
  const auto quality = itemQuality(entry.itemId);
  std::vector<ItemCount> items;
  // The share is taken once from the sum of all levels, so rounding down loses less than one gem
  // in total.
  const auto gems =
      part(gemsUpTo(entry.level, quality), partSettings().qianghuafanhuan, Round::Down);
  addItems(items, {{GameDef::ITEM_GEM, gems}});
  for (const auto& [id, count] : modifyItemsUpTo(entry.diy, quality))
    addItems(items, {{id, part(count, partSettings().jinjiefanhuan, Round::Down)}});
  return items;
}

std::vector<ItemCount> advancePrice(const ItemData& part) {
  const auto* row = config<PJjinjieCfg>().find(part.itemId);
  if (!row) return {};
  const auto now = itemQuality(part.itemId), next = itemQuality(row->next);
  auto price = row->cost;
  // If the levels so far cost 4000 gems at this quality and 5000 at the next, 1000 are charged on
  // top of the row's own cost.
  addItems(price, {{GameDef::ITEM_GEM, gemsUpTo(part.level, next) - gemsUpTo(part.level, now)}});
  addItems(price, modifyItemsUpTo(part.diy, next));
  addItems(price, modifyItemsUpTo(part.diy, now), -1);
  return price;
}

std::vector<ItemCount> decomposeYield(const ItemData& entry, std::int64_t count) {
  std::vector<ItemCount> items;
  if (const auto* chip = config<PJsuipianCfg>().find(entry.itemId))
    addItems(items, chip->award, count);
  if (const auto* row = config<PeiJianCfg>().find(entry.itemId)) {
    items = partRefund(entry);
    addItems(items, row->fenjie);
  }
  return items;
}

bool canRecast(const ItemData& part, std::int64_t playerLevel) {
  const auto* row = config<CZqitaCfg>().find(1);
  // Without the settings row nothing can be recast.
  return row && playerLevel >= row->lvl && itemQuality(part.itemId) >= row->color &&
         part.level >= row->QHlvl && part.diy >= row->GZlvl;
}

std::int32_t engineerLevel(std::int64_t proficiency) {
  std::int32_t level = 0;
  // The last row that is reached wins, so the table has to ascend by `num`.
  for (const auto& row : config<CZgongchengshiCfg>())
    if (row.num <= proficiency) level = row.id;
  return level;
}

ItemCount recastPrice(std::int32_t type) {
  const auto* row = config<CZqitaCfg>().find(1);
  return row ? stepPrice(row->cost, type - 1) : ItemCount{};
}

const PJzhuanhuanCfg* shiftRow(const ItemData& from, const ItemData& to) {
  return config<PJzhuanhuanCfg>().find(itemQuality(from.itemId) * 10 + itemQuality(to.itemId));
}

std::optional<ItemData> shifted(const ItemData& from, ItemData to) {
  const auto* row = shiftRow(from, to);
  const auto* modify = config<PJzhuanhuanCfg>().find(modifyShiftRow);
  if (!row || !modify || from.pos == to.pos) return {};
  const auto taken = itemQuality(to.itemId);
  const auto given = itemQuality(from.itemId);
  const auto gems = gemsUpTo(from.level, given);
  // The gems may pay for more levels than are allowed. The cap is the general limit, or the giving
  // part's own level if that is higher.
  const auto level = std::min(levelForGems(gems * row->qianghuabili, taken),
                              std::max(from.level, partSettings().levels));
  const auto diy = modifyLevelFor(modifyItemsUpTo(from.diy, given), modify->gaizaobili, taken);
  // A shift has to raise at least one of the two levels. The other keeps its old value if the
  // shift would lower it.
  if (level <= to.level && diy <= to.diy) return {};
  to.level = std::max(to.level, level);
  to.diy = std::max(to.diy, diy);
  return to;
}

}  // namespace kite
