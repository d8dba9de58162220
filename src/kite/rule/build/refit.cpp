/*
 * Puts together the terms of orders for refits, remodeled variants and workshop goods, and handles
 * the price, refund and effect of remodel skills. Refits and variants share plantTerms, where the
 * unit's chip changes price and speed; workshop goods take their cap from their own row and use no
 * chip. remodelSkillCost and remodelRefund must agree on how prices grow with the level.
 */
#include "kite/rule/build/refit.h"

#include "kite/config/commander/skill.h"
#include "kite/config/table_index.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/commander/aura.h"
#include "kite/rule/common.h"
#include "kite/rule/item_sum.h"
#include "kite/rule/role/role.h"

namespace kite {
namespace {

// A modification chip makes the work faster or instant, and may ask for silicon.
OrderTerms plantTerms(std::int32_t unit, std::vector<ItemCount> price, std::int64_t time,
                      const Owner& owner, std::int32_t chipLevel) {
  const auto chip = chipOfUnit(unit);
  // A chip speed of exactly 0 means instant, so the time becomes 0. A negative one leaves the time
  // alone and is raised to 0 in the sum, so that it does not slow the building's own speed.
  const auto chipSpeed = remodelSpeed(chip, chipLevel);
  addItems(price, {{GameDef::ITEM_SILICON, remodelSilicon(chip, chipLevel)}});
  return {.cap = batchCap(owner(NeedKind::Level, PlayerLevel)),
          .price = std::move(price),
          .time = chipSpeed == 0 ? 0 : time,
          .speed = buildingSpeed(GameDef::BUILDING_PEPACK, owner) +
                   std::max<std::int64_t>(chipSpeed, 0)};
}

}  // namespace

Needs conditionsOf(const GZGCshengchanCfg& refit) {
  // The clamp keeps the index within the four factories: type 0 is treated as 1, and type 7 as 4.
  return {{NeedKind::Level, factoryIds[std::clamp(refit.type, 1, 4) - 1], refit.lv_2},
          {NeedKind::Level, PlayerLevel, refit.lv_1}};
}

std::int32_t chipOfUnit(std::int32_t unit) {
  const auto* row = config<WQGZCfg>().find(unit);
  // A belongwuqi of 0, or no row at all, means that the unit is its own base.
  return row && row->belongwuqi != 0 ? row->belongwuqi : unit;
}

OrderTerms termsOf(const GZGCshengchanCfg& refit, const Owner& owner, std::int32_t chipLevel) {
  return plantTerms(refit.id, refit.cost, refit.time, owner, chipLevel);
}

OrderTerms termsOf(const WQGZCfg& variant, const Owner& owner, std::int32_t chipLevel) {
  // One base unit is used up for the variant, besides the materials in its row.
  std::vector<ItemCount> price{{variant.belongwuqi, 1}};
  addItems(price, variant.cost);
  return plantTerms(variant.id, std::move(price), variant.time, owner, chipLevel);
}

OrderTerms termsOf(const ZhiZGCgongnengCfg& goods, const Owner& owner) {
  return {.cap = goods.max,
          .price = goods.cost,
          .time = goods.time,
          .speed = buildingSpeed(GameDef::BUILDING_WORKSHOP, owner)};
}

std::int64_t queuePlaces(TimerKind kind, const Role& role) {
  const auto& level = upLevelCfg(levelOf(role));
  // Kinds other than Workshop share the places in shengChanDL.
  return orderPlaces(kind == TimerKind::Workshop ? level.zhizaoDL : level.shengChanDL, role.vip);
}

const std::vector<const WQGZskillCfg*>& remodelSkillsOf(std::int32_t unit) {
  // The index is static, so the grouping by unit and the sorting by paixu are set up once and
  // shared by later calls.
  static TableIndex<WQGZskillCfg> skills{
      {.group = &WQGZskillCfg::belongwuqi, .order = &WQGZskillCfg::paixu}};
  return skills[unit];
}

std::optional<Needs> remodelSkillCost(std::int32_t skill, std::int32_t level) {
  const auto* row = config<WQGZskillCfg>().find(skill);
  const auto* effect = config<SkillCfg>().find(skill);
  if (!row || !effect || level > effect->lv_max) return {};
  // The base cost is multiplied by the level, so level 3 costs three times as much as level 1.
  return needsOf(row->cost, level);
}

std::vector<ItemCount> remodelRefund(std::int32_t unit, const RemodelLevels& levels) {
  std::vector<ItemCount> paid;
  for (const auto* skill : remodelSkillsOf(unit)) {
    const std::int64_t level = levels.contains(skill->id) ? levels.at(skill->id) : 0;
    // Adds up the prices of the levels from 1 on: level 3 has cost 1 + 2 + 3 = 6 times the base,
    // and 3 * 4 / 2 = 6. If remodelSkillCost changes its growth, this must follow.
    addItems(paid, skill->cost, level * (level + 1) / 2);
  }
  return refund(paid, commonCfg("remodel_reset_refund"));
}

void addRemodelSkills(PropertySum& sum, const RemodelLevels& levels) {
  const auto* related = levels.empty() ? nullptr : config<WQGZrelateskillCfg>().find(sum.unit());
  if (!related) return;
  std::map<std::int32_t, std::int64_t> byProperty;
  for (const auto id : related->skillid) {
    const auto* skill = config<SkillCfg>().find(id);
    const auto level = levels.contains(id) ? levels.at(id) : 0;
    // Skills at level 0 are skipped, so they cannot displace a learned one. The first effect is
    // taken, unlike in techEffect, and assignment makes 500 replace an earlier 300 for the same
    // property instead of giving 800.
    if (level > 0 && skill && !skill->xiaoguo.empty())
      byProperty[skill->xiaoguo.front().id] = skill->xiaoguo.front().count * level;
  }
  for (const auto& [property, value] : byProperty) sum.add(property, value);
}

}  // namespace kite
