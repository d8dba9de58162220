/*
 * Works out what an order of units or ammunition costs, how long it takes and how many pieces can
 * be ordered. The termsOf functions gather price, time, cap and bonuses from the config tables and
 * from the levels that `owner` reports, and the OrderTerms methods then calculate from those
 * values alone. Bonuses are in 1/10000, and a missing row counts as no bonus.
 */
#include "kite/rule/armory.h"

#include <algorithm>

#include "kite/config/skill.h"
#include "kite/rule/build.h"
#include "kite/rule/rates.h"
#include "kite/rule/role.h"

namespace kite {
namespace {

// First stands for whichever effect a skill lists first; the others are matched by their id.
enum Effect : std::int32_t { First = 0, Quicker = 282, Cheaper = 285 };

// What a technology or a talent gives at a level.
std::int64_t bonusOf(std::int32_t skillId, Effect wanted, std::int64_t level) {
  // Only the first matching effect counts, and it grows linearly: a value of 50 at level 4 gives
  // 200.
  if (const auto* skill = config<SkillCfg>().find(skillId))
    for (const auto& [effect, value] : skill->xiaoguo)
      if (wanted == First || effect == wanted) return value * level;
  return 0;
}

std::int64_t researched(std::int32_t technology, Effect effect, const Owner& owner) {
  return technology == 0 ? 0 : bonusOf(technology, effect, owner(NeedKind::Skill, technology));
}

std::int64_t speedOf(std::int32_t factory, const Owner& owner) {
  const auto* place = config<JianZhuCfg>().find(factory);
  if (!place) return 0;
  const auto step = buildStep(place->type, std::int32_t(owner(NeedKind::Level, factory)));
  return step ? step->speed : 0;
}

}  // namespace

// The kind is the position in factoryIds plus one, so 103 gives 2. The ammunition factory is not
// in that list and gives 0.
int factoryKind(std::int32_t buildId) {
  const auto found = std::find(std::begin(factoryIds), std::end(factoryIds), buildId);
  return found == std::end(factoryIds) ? 0 : int(found - std::begin(factoryIds)) + 1;
}

std::int64_t orderPlaces(std::int64_t shengChanDL, std::int64_t vip) {
  return shengChanDL + vipGives(vip, 1);
}

// The last row that the level reaches wins, so rows must be in ascending order of level. With rows
// for levels 10 and 20, a player of level 15 gets the cap of the first, and one of level 9 gets 0.
std::int64_t batchCap(std::int64_t playerLevel) {
  std::int64_t cap = 0;
  for (const auto& row : config<BGCteshuCfg>())
    if (playerLevel >= row.lvl) cap = row.max;
  return cap;
}

// leixing counts from 1 and must have an entry in factoryIds, as it is used as an index unchecked.
Needs conditionsOf(const WuQiCfg& weapon) {
  Needs needs{{NeedKind::Level, factoryIds[weapon.leixing - 1], weapon.lv_2},
              {NeedKind::Level, PlayerLevel, weapon.lv_1}};
  const auto& [technology, level] = weapon.futurekeji;
  if (technology != 0) needs.push_back({NeedKind::Skill, technology, level});
  return needs;
}

Needs OrderTerms::costOf(std::int64_t amount) const {
  Needs needs = needsOf(price, amount);
  // The discount applies to the whole order, so rounding happens once: at price 3 and discount
  // 1000, one piece costs 2 but ten cost 27. A discount above 10000 makes the order free, not
  // negative.
  for (auto& need : needs)
    need.count = std::max<std::int64_t>(part(need.count, 10000 - discount, Round::Down), 0);
  return needs;
}

std::int64_t OrderTerms::timeOf(std::int64_t amount) const {
  // The time of one piece is shortened first and then multiplied, so the rounding of a single
  // piece carries through the order.
  return shortened(time, speed) * amount;
}

std::int64_t OrderTerms::affordable(const Owner& owner) const {
  std::int64_t most = cap;
  for (const auto& [kind, id, count] : needsOf(price)) {
    // Keeping the factor 10000 on both sides avoids rounding the price of a piece. At price 3,
    // discount 1000 and 100 owned, 1000000 / 27000 gives 37 pieces.
    const std::int64_t each = count * (10000 - discount);
    // A resource that costs nothing sets no limit and must not become a divisor.
    if (each > 0) most = std::min(most, divided(owner(kind, id) * 10000, each, Round::Down));
  }
  return most;
}

OrderTerms termsOf(const WuQiCfg& weapon, const Owner& owner, std::int32_t talentLevel) {
  return {.cap = batchCap(owner(NeedKind::Level, PlayerLevel)) +
                 bonusOf(ADD_WEAPON_COUNT, First, talentLevel),
          .price = weapon.shengjie_cost,
          .time = weapon.time,
          .discount = researched(weapon.CostTianfu, Cheaper, owner),
          .speed = speedOf(factoryIds[weapon.leixing - 1], owner) +
                   researched(weapon.SpeedTianfu, Quicker, owner)};
}

// The cap for ammunition is one common setting; neither player level nor talent raises it.
OrderTerms termsOf(const DanYaoCfg& ammo, const Owner& owner) {
  return {.cap = commonCfg("produce_danyao_max"),
          .price = ammo.shengchancost,
          .time = ammo.time,
          .speed = speedOf(ammoFactoryId, owner) + researched(ammo.shengchanjineng, First, owner)};
}

}  // namespace kite
