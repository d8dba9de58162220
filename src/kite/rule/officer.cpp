/*
 * Computes an officer's properties, skills, rating and prices from the config tables and the
 * stored GeneralInfo. officerView is the entry: it ties the info to its config row and brings
 * level and quality into range, and the calculations then work on that view. Properties and skills
 * are derived anew at each call, and rating and aptitude build on them. A lookup that finds no row
 * falls back on an empty one, so the formulas need no checks of their own.
 */
#include "kite/rule/officer.h"

#include "kite/rule/rates.h"

namespace kite {
namespace {

// The columns that all tables of growth share, in their order.
template <class Row>
constexpr std::int32_t Row::*properties[] = {&Row::gongji, &Row::hp,    &Row::mingzhong,
                                             &Row::shanbi, &Row::baoji, &Row::kangbao};
// Stands in the same order as the columns above, since one index reads both. A change to one list
// has to be made in the other.
constexpr std::int32_t propertyIds[] = {136, 135, 61, 63, 65, 67};
// Ordinary skills take the positions from 1, so there must be no more than three of them.
constexpr std::int32_t strategicPosition = 4;

// A row that is missing gives nothing.
template <class Row>
const Row& rowOf(std::int32_t id) {
  // Static, so that the returned reference stays valid after the call.
  static const Row none{};
  const Row* row = config<Row>().find(id);
  return row ? *row : none;
}

// With an empty table the highest would be 0; the max keeps the bounds valid and yields 1.
std::int32_t within(std::int32_t value, std::int32_t highest) {
  return std::clamp(value, 1, std::max(1, highest));
}

}  // namespace

// None for an unknown officer or one that is not shown, so a view made here has a config row.
std::optional<OfficerView> officerView(GeneralInfo info) {
  const auto* cfg = config<JunguanCfg>().find(info.id);
  if (!cfg || cfg->isshow != 1) return {};
  info.lv = within(info.lv, highestOfficerLevel());
  info.qual = within(info.qual, highestQuality());
  return OfficerView{cfg, std::move(info)};
}

// An unknown id gets the empty row's quality at first, but officerView then turns it away.
std::optional<OfficerView> newOfficer(std::int32_t id) {
  return officerView({.id = id, .qual = rowOf<JunguanCfg>(id).pinzhi});
}

std::vector<OfficerProperty> propertiesOf(const OfficerView& officer) {
  const auto& level = rowOf<JunGuanShengJiCfg>(officer.info.lv);
  const auto& quality = rowOf<ShengPinCfg>(officer.info.qual);
  std::vector<OfficerProperty> all;
  for (std::size_t i = 0; i < std::size(propertyIds); ++i) {
    const std::int64_t base = officer.cfg->*properties<JunguanCfg>[i];
    // The rates of level and quality are added, not multiplied: 2000 and 1000 on a base of 101
    // give 30.3, rounded up to 31.
    const std::int64_t rate =
        level.*properties<JunGuanShengJiCfg>[i] + quality.*properties<ShengPinCfg>[i];
    all.push_back({propertyIds[i], base, part(base, rate, Round::Up)});
  }
  return all;
}

std::int64_t capacityOf(const OfficerView& officer) {
  return part(officer.cfg->daibing, rowOf<ShengPinCfg>(officer.info.qual).daibing, Round::Up);
}

std::int64_t prosperityOf(const OfficerView& officer) {
  return part(officer.cfg->fanrongdu, rowOf<ShengPinCfg>(officer.info.qual).fanrongdu, Round::Up);
}

std::int64_t ratingOf(const OfficerView& officer) {
  std::int32_t row = 1;
  // A property of 50 with a weight of 30 adds 1500, thus 15 points, while a skill of level 2 with
  // that weight adds 60. The fraction is cut off once, at the end.
  std::int64_t sum = 0;  // in hundredths
  for (const auto& property : propertiesOf(officer))
    sum += property.bonus * rowOf<JGPingFenCfg>(row++).xishu;
  for (const auto& skill : skillsOf(officer))
    sum += 100 * skill.lv * rowOf<JGPingFenCfg>(6 + skill.pos).xishu;
  sum += 100 * officer.info.qual * rowOf<JGPingFenCfg>(11).xishu;
  return sum / 100;
}

// Lists skills that are not learned yet too, at level 0. A skill without a config row is left out,
// but its position stays taken, so the later ones keep theirs.
std::vector<OfficerSkill> skillsOf(const OfficerView& officer) {
  std::vector<OfficerSkill> all;
  const auto add = [&](std::int32_t id, std::int32_t pos) {
    const auto* cfg = config<SkillCfg>().find(id);
    if (!cfg) return;
    const std::int32_t top = rowOf<JinengShengjiCfg>(id).lv;
    std::int32_t lv = 0;
    // Learned levels are stored by position, not by skill id, and are cut to the highest level of
    // the skill.
    for (const auto& [key, value] : officer.info.skill)
      if (key == pos) lv = std::min<std::int32_t>(value, top);
    all.push_back({cfg, pos, lv, top});
  };
  std::int32_t pos = 0;
  for (const auto id : officer.cfg->skill) add(id, ++pos);
  add(officer.cfg->skill_zhanlve, strategicPosition);
  return all;
}

// Removes the old entry first, so each position stands once. The level is not limited here;
// skillsOf does that when it reads.
void learn(GeneralInfo& officer, std::int32_t pos, std::int32_t lv) {
  std::erase_if(officer.skill, [=](auto& skill) { return skill.key == pos; });
  officer.skill.push_back({std::uint16_t(pos), std::uint16_t(lv)});
}

// Looks at the first effect of the strategic skill alone. A value of 200 at level 3 gives 600;
// another effect gives 0.
std::int64_t strategicEffect(const OfficerView& officer, std::int32_t effect, Learned level) {
  for (const auto& skill : skillsOf(officer)) {
    if (skill.pos != strategicPosition || skill.cfg->xiaoguo.empty()) continue;
    const auto& [id, value] = skill.cfg->xiaoguo.front();
    if (id == effect) return value * (level == Learned::Top ? skill.top : skill.lv);
  }
  return 0;
}

// Uses base values and the top level of the skill, so it stays the same while the officer grows.
std::int64_t aptitudeOf(const OfficerView& officer) {
  std::int64_t sum = officer.isLogistics() ? officer.cfg->fanrongdu_zz : officer.cfg->daibing_zz;
  for (const auto& property : propertiesOf(officer)) sum += property.base;
  return sum + strategicEffect(officer, INITIATIVE, Learned::Top);
}

// Levels are taken to run from 1 to the number of rows.
std::int32_t highestOfficerLevel() { return std::int32_t(config<JunGuanShengJiCfg>().size()); }
std::int32_t highestQuality() { return std::int32_t(config<ShengPinCfg>().size()); }

// Works on a copy, so the caller's officer keeps its level.
OfficerView atLevel(OfficerView officer, std::int32_t lv) {
  officer.info.lv = within(lv, highestOfficerLevel());
  return officer;
}

OfficerView atQuality(OfficerView officer, std::int32_t qual) {
  officer.info.qual = within(qual, highestQuality());
  return officer;
}

std::int32_t skillLimit(std::int32_t qual) { return rowOf<ShengPinCfg>(qual).skill; }

Needs recruitConditions(const JunguanCfg& officer) {
  Needs needs;
  const auto ask = [&](NeedKind kind, std::int32_t id, std::int64_t count) {
    // An id or count of 0 in the table means that this condition does not apply.
    if (id != 0 && count > 0) needs.push_back({kind, id, count});
  };
  ask(NeedKind::Level, Academy, officer.jianzhu_lvl);
  ask(NeedKind::Chapter, officer.zhanyi_id, 1);
  ask(NeedKind::Level, MilitaryRank, officer.junxian_lvl);
  ask(NeedKind::Item, officer.xunzhang.id, officer.xunzhang.count);
  return needs;
}

Needs levelPrice(std::int32_t lv) { return needsOf(rowOf<JunGuanShengJiCfg>(lv).xiaohao); }
Needs qualityPrice(std::int32_t qual) { return needsOf(rowOf<ShengPinCfg>(qual).item); }
// The price grows with the level to be reached: from level 2 to 3, an entry of 5 costs 15.
Needs skillPrice(const OfficerSkill& skill) {
  return needsOf(rowOf<JinengShengjiCfg>(skill.cfg->id).item, skill.lv + 1);
}

}  // namespace kite
