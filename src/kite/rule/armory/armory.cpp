/*
 * Sets the terms on which units and ammunition are ordered, and lets gold pay for resources that
 * are short. termsOf reads the tables and the owner's levels once and stores the outcome in
 * OrderTerms, whose methods derive cost, time and the affordable amount. The gold methods build on
 * costOf, so they see discounted amounts, and they pair each cost with its gold price by position.
 */
#include "kite/rule/armory/armory.h"

#include <algorithm>

#include "kite/config/commander/skill.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/build/build.h"
#include "kite/rule/commander/breakthrough.h"
#include "kite/rule/common.h"
#include "kite/rule/rates.h"
#include "kite/rule/role/role.h"
#include "kite/rule/service/vip.h"

namespace kite {
namespace {

// What each level of a talent or technology gives that has one effect only.
std::int64_t perLevel(std::int32_t skillId) {
  // Only the first listed effect is read, so this suits skills with a single one; a missing skill
  // or an empty list adds nothing.
  const auto* skill = config<SkillCfg>().find(skillId);
  return skill && !skill->xiaoguo.empty() ? skill->xiaoguo.front().count : 0;
}

}  // namespace

// The building's id leads to its type, and type and level together lead to the step that holds the
// speed. Without either row the work simply runs at normal speed.
std::int64_t buildingSpeed(std::int32_t factory, const Owner& owner) {
  const auto* place = config<JianZhuCfg>().find(factory);
  if (!place) return 0;
  const auto step = buildStep(place->type, std::int32_t(owner(NeedKind::Level, factory)));
  return step ? step->speed : 0;
}

int factoryKind(std::int32_t buildId) {
  const auto found = std::find(std::begin(factoryIds), std::end(factoryIds), buildId);
  return found == std::end(factoryIds) ? 0 : int(found - std::begin(factoryIds)) + 1;
}

std::int64_t orderPlaces(std::int64_t shengChanDL, std::int64_t vip) {
  return shengChanDL + vipGives(vip, vipQueuePlaces);
}

// Each row the level reaches overwrites the one before, which is why the table must ascend by
// level. Below the first row nothing can be ordered.
std::int64_t batchCap(std::int64_t playerLevel) {
  std::int64_t cap = 0;
  for (const auto& row : config<BGCteshuCfg>())
    if (playerLevel >= row.lvl) cap = row.max;
  return cap;
}

// The technology is an optional third condition; an id of 0 means that the unit needs none.
// leixing has to be from 1 to 4.
Needs conditionsOf(const WuQiCfg& weapon) {
  Needs needs{{NeedKind::Level, factoryIds[weapon.leixing - 1], weapon.lv_2},
              {NeedKind::Level, PlayerLevel, weapon.lv_1}};
  const auto& [technology, level] = weapon.futurekeji;
  if (technology != 0) needs.push_back({NeedKind::Skill, technology, level});
  return needs;
}

Needs OrderTerms::costOf(std::int64_t amount) const {
  Needs needs = needsOf(price, amount);
  for (auto& need : needs)
    need.count = std::max<std::int64_t>(part(need.count, 10000 - discount, Round::Down), 0);
  return needs;
}

std::int64_t OrderTerms::timeOf(std::int64_t amount) const {
  return shortened(time, speed) * amount;
}

std::int64_t OrderTerms::affordable(const Owner& owner) const {
  std::int64_t most = cap;
  for (const auto& [kind, id, count] : needsOf(price)) {
    const std::int64_t each = count * (10000 - discount);
    // Cost and discount are multiplied out before dividing, so no fraction is lost. The scarcest
    // resource decides, and the cap applies even when everything is plentiful.
    if (each > 0) most = std::min(most, divided(owner(kind, id) * 10000, each, Round::Down));
  }
  return most;
}

// Gaps are summed in thousandths and rounded up once at the end. Lacking 1500 at a price of 20 and
// 500 at a price of 3 makes 31500, so 32 gold.
std::int64_t OrderTerms::goldFor(std::int64_t amount, const Owner& owner) const {
  const Needs costs = costOf(amount);
  std::int64_t sum = 0;
  for (std::size_t i = 0; i < std::min(costs.size(), goldPrices.size()); ++i)
    for (const auto& gap : missing({costs[i]}, owner)) sum += gap.count * goldPrices[i];
  return divided(sum, 1000, Round::Up);
}

// Each cost that gold can cover is lowered to what the player owns, and goldFor charges the rest:
// needing 500 with 300 in stock takes 300 and the gold for 200. Costs without a gold price stay in
// full. The gold entry comes last, even when it is 0.
Needs OrderTerms::costWithGold(std::int64_t amount, const Owner& owner) const {
  Needs costs = costOf(amount);
  for (std::size_t i = 0; i < std::min(costs.size(), goldPrices.size()); ++i)
    costs[i].count = std::min(costs[i].count, owner(costs[i].kind, costs[i].id));
  costs.push_back({NeedKind::Resource, GameDef::ITEM_GOLD, goldFor(amount, owner)});
  return costs;
}

OrderTerms termsOf(const WuQiCfg& weapon, const Owner& owner, std::int32_t talentLevel) {
  // Captures `owner` by reference, which is fine because it is used only while the terms are being
  // built.
  const auto researched = [&](std::int32_t tech) { return owner(NeedKind::Skill, tech); };
  return {.cap = batchCap(owner(NeedKind::Level, PlayerLevel)) +
                 perLevel(ADD_WEAPON_COUNT) * talentLevel,
          .price = weapon.shengjie_cost,
          .goldPrices = weapon.res_price,
          .time = weapon.time,
          .discount = techRate(weapon.CostTianfu, TechEffect::Cost, researched),
          .speed = buildingSpeed(factoryIds[weapon.leixing - 1], owner) +
                   techRate(weapon.SpeedTianfu, TechEffect::Speed, researched)};
}

OrderTerms termsOf(const DanYaoCfg& ammo, const Owner& owner) {
  const auto tech = ammo.shengchanjineng;
  // No gold prices are set, so goldFor gives 0 for ammunition and costWithGold still asks for the
  // full resources. There is no discount either.
  return {
      .cap = commonCfg("produce_danyao_max"),
      .price = ammo.shengchancost,
      .time = ammo.time,
      .speed = buildingSpeed(ammoFactoryId, owner) + perLevel(tech) * owner(NeedKind::Skill, tech)};
}

}  // namespace kite
