/*
 * Finds auras and modification chips by unit, kind and level, and condenses them: troopAuras keeps
 * one aura of each kind, modificationBonus one value of each property. remodelSpeed builds on
 * modificationBonus and relies on the order of its result. The table indexes are static locals
 * shared by all calls, which lets aurasOfKind return a reference.
 */
#include "kite/rule/commander/aura.h"

#include "kite/config/table_index.h"

namespace kite {
namespace {

// Levels count from 1; one that the list lacks has nothing.
template <class Entry>
Entry atLevel(const std::vector<Entry>& list, std::int32_t level) {
  // Without the test for 1, level 0 would pass the size test and wrap round to a huge index.
  return level >= 1 && std::size_t(level) <= list.size() ? list[std::size_t(level) - 1] : Entry{};
}

}  // namespace

const GuangHuanCfg* auraOf(std::int32_t unit) {
  static TableIndex<GuangHuanCfg> byUnit{{.group = &GuangHuanCfg::bingzhong}};
  const auto& rows = byUnit[unit];
  return rows.empty() ? nullptr : rows.front();
}

const std::vector<const GuangHuanCfg*>& aurasOfKind(std::int32_t unitKind) {
  static TableIndex<GuangHuanCfg> byKind{{.group = &GuangHuanCfg::type}};
  return byKind[unitKind];
}

std::vector<const GuangHuanCfg*> troopAuras(const std::vector<std::int32_t>& units,
                                            const IsActivated& isActivated) {
  std::map<std::int32_t, const GuangHuanCfg*> highest;
  for (const auto unit : units) {
    const auto* aura = auraOf(unit);
    if (!aura || !isActivated(aura->id)) continue;
    // This creates a null entry for a new kind, so it has to follow the activation test, or the
    // result could hold null auras. At equal levels the earlier unit's aura stays.
    auto& held = highest[aura->kind()];
    if (!held || held->lvl() < aura->lvl()) held = aura;
  }
  std::vector<const GuangHuanCfg*> auras;
  for (const auto& [kind, aura] : highest) auras.push_back(aura);
  return auras;
}

std::vector<std::int32_t> modificationChips(std::int32_t unitKind) {
  static TableIndex<GZXinPianShunXuCfg> chips{
      {.group = &GZXinPianShunXuCfg::type, .order = &GZXinPianShunXuCfg::order}};
  std::vector<std::int32_t> ids;
  for (const auto* row : chips[unitKind]) ids.push_back(row->id);
  return ids;
}

bool isModificationOpen(std::int32_t chip, const ChipLevels& levels, std::int64_t playerLevel) {
  const auto* row = config<GZXinPianXiaoGuoCfg>().find(chip);
  if (!row) return false;
  // A qz_level of 0 marks a first chip. For any other, a predecessor that is missing from levels
  // keeps the chip closed.
  if (row->qz_level == 0) return row->zhg_level <= playerLevel;
  const auto before = levels.find(row->qianzhiID);
  return before != levels.end() && before->second >= row->qz_level;
}

Needs nextModification(std::int32_t chip, std::int32_t level) {
  const auto* row = config<GZXinPianXiaoGuoCfg>().find(chip);
  // Costs are listed by the level they lead to: at level 3 of 5 the entry for 4 is asked for, at 5
  // nothing.
  return row && level < row->max_level ? needsOf(row->cost, level + 1) : Needs{};
}

std::vector<ItemCount> modificationBonus(std::int32_t chip, std::int32_t level) {
  const auto* row = config<GZXinPianXiaoGuoCfg>().find(chip);
  if (!row) return {};
  std::vector<ItemCount> bonuses;
  for (const auto& bonus : atLevel(row->xiaoguo, level)) {  // of one property the last counts
    // The later entry also moves to the end: 7 with 100, 8 with 50 and 7 with 300 leave 8 with 50,
    // then 7 with 300.
    std::erase_if(bonuses, [&](const auto& earlier) { return earlier.id == bonus.id; });
    bonuses.push_back(bonus);
  }
  return bonuses;
}

std::int64_t remodelSpeed(std::int32_t chip, std::int32_t level) {
  const auto bonuses = modificationBonus(chip, level);
  if (bonuses.empty()) return -1;
  // Bonuses that are not empty prove that the chip has a row, so the pointer needs no test here.
  const bool isInstant = atLevel(config<GZXinPianXiaoGuoCfg>().find(chip)->gzspeed, level) == 1;
  return isInstant ? 0 : bonuses.back().count;
}

std::int64_t remodelSilicon(std::int32_t chip, std::int32_t level) {
  const auto* row = config<GZXinPianXiaoGuoCfg>().find(chip);
  return row && atLevel(row->ifcostgui, level) == 1 ? row->costgui : 0;
}

}  // namespace kite
