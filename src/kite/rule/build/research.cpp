/*
 * Looks up what a technology level needs, how long it takes and what it adds to a unit's
 * properties. Costs are keyed by technology and level together, while effects come from the skill
 * table under the technology's id. techEffect serves the basic attack and hit point technologies;
 * future technologies are added effect by effect.
 */
#include "kite/rule/build/research.h"

#include "kite/config/commander/breakthrough.h"
#include "kite/config/commander/skill.h"
#include "kite/message/role/role.h"
#include "kite/rule/armory/unit_bonus.h"
#include "kite/rule/build/build.h"
#include "kite/rule/rates.h"
#include "kite/rule/resource_price.h"
#include "kite/rule/service/vip.h"

namespace kite {
namespace {

constexpr int vipResearchSpeed = 15;

// The hit point technology of a kind has the id after its attack technology, and addResearch
// relies on that. Kinds other than 1 to 3 share the last id.
std::int32_t attackTechOf(std::int32_t kind) {
  return kind == 1 ? 63000006 : kind == 2 ? 63000008 : kind == 3 ? 63000012 : 63000010;
}

}  // namespace

bool isTechnology(std::int32_t id) {
  return config<YJSjinengCfg>().find(id) || config<FutureTecShowCfg>().find(id);
}

const YJSjinengxiaohaoCfg* techCost(std::int32_t tech, std::int32_t level) {
  // Level 5 of 63000006 has the key 63000006005. The product does not fit into 32 bits, hence the
  // LL.
  return config<YJSjinengxiaohaoCfg>().find(tech * 1000LL + level);
}

Needs techNeeds(std::int32_t tech, std::int32_t level, std::int64_t discount) {
  const auto* row = techCost(tech, level);
  if (!row) return {};
  const auto* lab = config<YJSjinengCfg>().find(tech);
  // The lab must meet both the level's own condition and the one that opens the technology, so the
  // higher counts. Without a lab row the minimum is 1.
  Needs needs{{NeedKind::Level, Lab, std::max(row->lv_yjs, lab ? lab->lv_kaiqi : 1)},
              {NeedKind::Level, PrestigeLevel, row->lv_shiyanshi},
              {NeedKind::Level, PlayerLevel, row->lv_zhihuiguan}};
  if (const auto* future = config<FutureTecShowCfg>().find(tech))
    for (const auto& [first, lv] : future->exskillid) needs.push_back({NeedKind::Skill, first, lv});
  for (const auto& need : needsOf(row->item_cost)) needs.push_back(need);
  // The discount applies to skill_kind 1 and to resources alone; the items above keep their full
  // count. Rounding up turns 999 at a discount of 1000 from 899.1 into 900.
  const auto paid = lab && lab->skill_kind == 1 ? 10000 - discount : 10000;
  for (auto need : needsOf(resourcePrice(*row))) {
    need.count = part(need.count, paid, Round::Up);
    needs.push_back(need);
  }
  std::erase_if(needs, [](const Need& need) { return need.count <= 0; });
  return needs;
}

std::int64_t researchPlaces(const Role& role) {
  return role.keJiDL + vipGives(role.vip, vipQueuePlaces);
}

std::int64_t researchTime(std::int64_t time, std::int32_t level, const Role& role,
                          const ResearchSpeed& speed) {
  // The bonuses are added up and shorten the time once, rather than one after the other.
  std::int64_t bonus = vipGives(role.vip, vipResearchSpeed) + role.keJiRate + speed.activity;
  if (const auto* place = config<JianZhuCfg>().find(Lab))
    if (const auto step = buildStep(place->type, speed.labLevel)) bonus += step->speed;
  const auto* scientist = config<KeXueJiaCfg>().find(speed.scientist);
  // A scientist helps up to the level in his row; beyond it he adds nothing.
  if (scientist && level <= scientist->xiaoguo.level) bonus += scientist->xiaoguo.speed;
  return shortened(time, bonus);
}

ItemCount techEffect(std::int32_t tech, std::int32_t level) {
  const auto* skill = config<SkillCfg>().find(tech);
  if (!skill || skill->xiaoguo.empty()) return {};
  // The value grows linearly: 250 at level 4 gives 1000. A level below 0 counts as 0.
  return {skill->xiaoguo.back().id, skill->xiaoguo.back().count * std::max(level, 0)};
}

void addResearch(PropertySum& sum, const ResearchLevels& levelOf) {
  const auto attack = attackTechOf(sum.kind()), hitPoints = attack + 1;
  sum.add(attackProperty, techEffect(attack, levelOf(attack)).count);
  sum.add(hpProperty, techEffect(hitPoints, levelOf(hitPoints)).count);
  for (const auto& future : config<FutureTecShowCfg>()) {
    const auto level = levelOf(future.id);
    const auto* skill = level > 0 ? config<SkillCfg>().find(future.id) : nullptr;
    if (!skill) continue;
    const auto& limited = skill->wuqi_xianzhi2;
    // An empty list sets no limit; otherwise the unit itself must be listed.
    if (!limited.empty() && std::ranges::count(limited, sum.unit()) == 0) continue;
    for (const auto& [property, value] : skill->xiaoguo) sum.add(property, value, level);
  }
}

}  // namespace kite
