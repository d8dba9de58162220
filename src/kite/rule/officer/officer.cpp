/*
 * Computes what an officer is worth and what his progress costs, from his record and the tables. A
 * raw record first passes through officerView, which cuts level, quality and tactics to what the
 * tables hold; the other functions take the resulting view and count on those limits. Talents come
 * from his row and his tactics, and level and quality then scale them into the bonuses that the
 * rating is built on. Changes of level or quality are made on copies, so prospects can be compared
 * without touching the original.
 */
#include "kite/rule/officer/officer.h"

#include <algorithm>

#include "kite/config/table_index.h"
#include "kite/rule/commander/commander.h"
#include "kite/rule/rates.h"

namespace kite {
namespace {

// The columns that all tables of growth share, in their order.
template <class Row>
constexpr std::int32_t Row::* properties[] = {&Row::gongji, &Row::hp,    &Row::mingzhong,
                                              &Row::shanbi, &Row::baoji, &Row::kangbao};
// Entry i belongs to column i of `properties`, so both lists must change together. The order also
// matters to exactRatingOf, which weighs entry i with row i + 1 of JGPingFenCfg.
constexpr std::int32_t propertyIds[] = {136, 135, 61, 63, 65, 67};
constexpr std::int32_t strategicPosition = 4;

// A row that is missing gives nothing.
template <class Row>
const Row& rowOf(std::int32_t id) {
  // Static, because a reference to it is returned and must outlive the call. Callers can then read
  // any column without testing for a missing row.
  static const Row none{};
  const Row* row = config<Row>().find(id);
  return row ? *row : none;
}

std::int32_t within(std::int32_t value, std::int32_t highest) {
  // The inner max keeps the range valid: std::clamp is undefined when the upper bound lies below
  // the lower one, as it would with an empty table and a highest of 0.
  return std::clamp(value, 1, std::max(1, highest));
}

template <class Row>
std::int64_t factorOf(std::int32_t id, std::size_t property) {
  return rowOf<Row>(id).*properties<Row>[property];
}

std::int64_t ofTactics(const OfficerView& officer, std::int32_t JGzhanshuCfg::* column) {
  std::int64_t sum = 0;
  // The column holds the gain per tactic level: a tactic with 3 in it adds 12 at level 4. The cast
  // comes before the product, so it is formed in 64 bits.
  for (const auto& tactic : officer.info.tacticList)
    sum += std::int64_t(rowOf<JGzhanshuCfg>(tactic.id).*column) * tactic.lv;
  return sum;
}

// Each known tactic once, at a level that it has.
std::vector<TacticInfo> knownTactics(const std::vector<TacticInfo>& told) {
  std::vector<TacticInfo> known;
  for (auto tactic : told) {
    const auto* row = config<JGzhanshuCfg>().find(tactic.id);
    // The first entry of an id wins; a second one would have its bonus added again in ofTactics.
    if (!row || std::ranges::count(known, tactic.id, &TacticInfo::id) > 0) continue;
    // There is one task for each step up, so their number is the highest level. With 10 tasks, a
    // told level of 12 becomes 10, and -1 becomes 0.
    tactic.lv = std::max(0, std::min(tactic.lv, std::int32_t(row->renwuid.size())));
    known.push_back(tactic);
  }
  return known;
}

// In hundredths, of a talent that grows as one of the six properties does.
std::int64_t grown(const OfficerView& officer, std::int64_t talent, std::size_t property) {
  // Levels up to levelCap() have their factors in one table and higher ones in the other, under
  // the same running numbers. Level and quality factors are added before they are applied, so
  // rounding happens once.
  const auto lv = officer.info.lv;
  const auto ofLevel = lv > levelCap() ? factorOf<JunguanTupoCfg>(lv, property)
                                       : factorOf<JunGuanShengJiCfg>(lv, property);
  return part(talent, ofLevel + factorOf<ShengPinCfg>(officer.info.qual, property), Round::Up);
}

std::int64_t firstEffect(const OfficerSkill& skill, std::int32_t effect) {
  // Just the first effect of a skill is looked at; an effect further back in the list counts as 0.
  const auto& effects = skill.cfg->xiaoguo;
  return !effects.empty() && effects.front().id == effect ? effects.front().count : 0;
}

std::int64_t effectOf(const std::vector<OfficerSkill>& skills, std::int32_t effect) {
  std::int64_t sum = 0;
  for (const auto& skill : skills) sum += firstEffect(skill, effect) * skill.lv;
  return sum;
}

}  // namespace

std::optional<OfficerView> officerView(GeneralInfo info) {
  const auto* cfg = config<JunguanCfg>().find(info.id);
  // A row that is not marked as shown is treated like an unknown id.
  if (!cfg || cfg->isshow != 1) return {};
  info.lv = within(info.lv, highestOfficerLevel());
  info.tacticList = knownTactics(info.tacticList);
  // Copied out beforehand, because the order in which arguments are evaluated is not fixed and
  // `info` is moved from in the call. Quality comes last since its limit depends on the kind of
  // officer, which needs the finished view.
  const auto qual = info.qual;
  return atQuality({cfg, std::move(info)}, qual);
}

std::optional<OfficerView> newOfficer(std::int32_t id) {
  // An unknown id gets its quality from the empty row and is then refused by officerView.
  return officerView({.id = id, .qual = rowOf<JunguanCfg>(id).pinzhi});
}

const JunguanCfg* officerOfCard(std::int32_t itemId) {
  // Item 0 matches nobody, even if a row has 0 as its card.
  for (const auto& row : config<JunguanCfg>())
    if (row.card == itemId && itemId != 0) return &row;
  return nullptr;
}

std::vector<OfficerProperty> propertiesOf(const OfficerView& officer) {
  std::vector<OfficerProperty> all;
  for (std::size_t i = 0; i < std::size(propertyIds); ++i) {
    const auto own = officer.cfg->*properties<JunguanCfg>[i];
    const auto base = own + ofTactics(officer, properties<JGzhanshuCfg>[i]);
    all.push_back({propertyIds[i], base, grown(officer, base, i), own != 0});
  }
  return all;
}

std::vector<ItemCount> nuclearForce(const OfficerView& officer) {
  // These are indexes into `properties`, so that nuclear attack grows with the factors for attack
  // and nuclear defense with those for hit points.
  enum : std::size_t { Attack, HitPoints };
  const auto& cfg = *officer.cfg;
  const auto attack = cfg.atomAtk + ofTactics(officer, &JGzhanshuCfg::atomAtk);
  const auto defense = cfg.atomDef + ofTactics(officer, &JGzhanshuCfg::atomDef);
  return {{299, grown(officer, attack, Attack)}, {300, grown(officer, defense, HitPoints)}};
}

std::int64_t capacityOf(const OfficerView& officer) {
  // Tactics give tenths of a unit, so the talent is brought to tenths too. With a talent of 200,
  // tactics of 15 and a quality factor of 12000, 2015 × 12000 / 100000 is 241.8, which rounds up
  // to 242.
  const auto tenths = 10 * std::int64_t(officer.cfg->daibing) + tacticCapacityOf(officer);
  return divided(tenths * rowOf<ShengPinCfg>(officer.info.qual).daibing, 10 * 10000, Round::Up);
}

std::int64_t tacticCapacityOf(const OfficerView& officer) {
  return ofTactics(officer, &JGzhanshuCfg::daibing);
}

std::int64_t prosperityOf(const OfficerView& officer) {
  return part(officer.cfg->fanrongdu, rowOf<ShengPinCfg>(officer.info.qual).fanrongdu, Round::Up);
}

// Integer division drops the half: 25 gives 12.
std::int64_t prosperityOfPost(const OfficerView& officer) { return prosperityOf(officer) / 2; }

std::int64_t ratingOf(const OfficerView& officer) { return exactRatingOf(officer) / 100; }

std::int64_t exactRatingOf(const OfficerView& officer) {
  // Rows 1 to 6 weigh the properties, 6 + position the skills, and 11 the quality. Bonuses are
  // already in hundredths, so skills and quality are multiplied by 100 to match: a skill at level
  // 3 with weight 20 adds 6000 here and 60 in ratingOf.
  std::int32_t row = 1;
  std::int64_t sum = 0;
  for (const auto& property : propertiesOf(officer)) {
    if (property.isOwn) sum += property.bonus * rowOf<JGPingFenCfg>(row).xishu;
    // Advances past properties that are not his own as well, or the later ones would get the wrong
    // weights.
    ++row;
  }
  for (const auto& skill : skillsOf(officer))
    sum += 100 * skill.lv * rowOf<JGPingFenCfg>(6 + skill.pos).xishu;
  sum += 100 * officer.info.qual * rowOf<JGPingFenCfg>(11).xishu;
  return sum;
}

bool isLearningTactic(const OfficerView& officer) {
  return std::ranges::any_of(officer.info.tacticList,
                             [](auto& tactic) { return tactic.state != int(TacticState::Idle); });
}

bool hasTrainedTactic(const OfficerView& officer) {
  return std::ranges::count(officer.info.tacticList, int(TacticState::Trained),
                            &TacticInfo::state) > 0;
}

std::vector<OfficerSkill> skillsOf(const OfficerView& officer) {
  std::vector<OfficerSkill> all;
  const auto add = [&](std::int32_t id, std::int32_t pos) {
    const auto* cfg = config<SkillCfg>().find(id);
    if (!cfg) return;
    const std::int32_t top = getMaxSkillLevel(id);
    std::int32_t lv = 0;
    // The record names skills by position, not by id. A position that it lacks leaves level 0, and
    // a level above the top is cut.
    for (const auto& [key, value] : officer.info.skill)
      if (key == pos) lv = std::min<std::int32_t>(value, top);
    all.push_back({cfg, pos, lv, top});
  };
  std::int32_t pos = 0;
  // The position rises even if an id has no row, so the skills after it keep the positions under
  // which the record stores them.
  for (const auto id : officer.cfg->skill) add(id, ++pos);
  add(officer.cfg->skill_zhanlve, strategicPosition);
  return all;
}

std::int32_t getMaxSkillLevel(std::int32_t skillId) {
  // Row ids are skill id × 100 + level, so 70312 is level 12 of skill 703 and the division groups
  // rows by skill. The size of a group serves as the top level, so levels must run from 1 without
  // gaps.
  static TableIndex<JinengShengjiCfg> levels{{.group = [](auto& row) { return row.id / 100; }}};
  return std::int32_t(levels[skillId].size());
}

void learn(GeneralInfo& officer, std::int32_t pos, std::int32_t lv) {
  const auto known =
      std::ranges::find_if(officer.skill, [=](auto& skill) { return skill.key == pos; });
  auto& skill = known == officer.skill.end() ? officer.skill.emplace_back() : *known;
  skill = {std::uint16_t(pos), std::uint16_t(lv)};
}

std::int64_t strategicEffect(const OfficerView& officer, std::int32_t effect, Learned level) {
  for (const auto& skill : skillsOf(officer)) {
    if (skill.pos == strategicPosition)
      return firstEffect(skill, effect) * (level == Learned::Top ? skill.top : skill.lv);
  }
  return 0;
}

std::int64_t skillEffect(const OfficerView& officer, std::int32_t effect) {
  return effectOf(skillsOf(officer), effect);
}

std::vector<ItemCount> logisticsBonuses(const OfficerView& officer) {
  constexpr std::int32_t counted[] = {135, 136, 299, 300, 301, 61, 63, 65, 67};
  std::vector<ItemCount> bonuses;
  if (!officer.isLogistics()) return bonuses;
  const auto skills = skillsOf(officer);
  // Sums of 0 are left out, so the list holds just what he really adds.
  for (const auto property : counted)
    if (const auto value = effectOf(skills, property)) bonuses.push_back({property, value});
  return bonuses;
}

std::int64_t aptitudeOf(const OfficerView& officer) {
  const auto& cfg = *officer.cfg;
  // Where daibing_zz is 0, fanrongdu_zz takes its place and the capacity from tactics is not
  // counted.
  std::int64_t sum =
      cfg.daibing_zz != 0 ? cfg.daibing_zz + tacticCapacityOf(officer) : cfg.fanrongdu_zz;
  for (const auto& property : propertiesOf(officer)) sum += property.base;
  // The strategic skill counts at its top level even if it is not learned yet, and base values
  // leave out level and quality, so the sum shows potential and not progress.
  return sum + strategicEffect(officer, INITIATIVE, Learned::Top);
}

const JunguanTupoCfg* levelBreakthrough(std::int32_t number) {
  std::int32_t counted = 0;
  // The table also has rows that are no breakthrough; these are passed over without being counted.
  for (const auto& row : config<JunguanTupoCfg>())
    if (row.shifoutupo != 0 && ++counted == number) return &row;
  return nullptr;
}

std::int32_t levelCap(std::int32_t tuPoNum) {
  const auto* last = tuPoNum > 0 ? levelBreakthrough(tuPoNum) : nullptr;
  // The number of rows stands for the last level, which takes for granted that their ids run from
  // 1 without gaps.
  return last ? last->tupomax : std::int32_t(config<JunGuanShengJiCfg>().size());
}

std::int32_t highestOfficerLevel() {
  auto highest = levelCap();
  for (const auto& row : config<JunguanTupoCfg>()) highest = std::max(highest, row.tupomax);
  return highest;
}

std::int32_t highestQuality(const OfficerView& officer) {
  return officer.isLogistics() ? GENERAL_MAX_QUALITY : std::int32_t(config<ShengPinCfg>().size());
}

OfficerView atLevel(OfficerView officer, std::int32_t lv) {
  officer.info.lv = within(lv, highestOfficerLevel());
  return officer;
}

OfficerView atQuality(OfficerView officer, std::int32_t qual) {
  officer.info.qual = within(qual, highestQuality(officer));
  return officer;
}

std::int32_t skillLimit(std::int32_t qual) { return rowOf<ShengPinCfg>(qual).skill; }

Needs recruitConditions(const JunguanCfg& officer) {
  Needs needs;
  const auto ask = [&](NeedKind kind, std::int32_t id, std::int64_t count) {
    // A condition without an id or a positive count is dropped, so an officer whose zhanyi_id is 0
    // asks for no chapter.
    if (id != 0 && count > 0) needs.push_back({kind, id, count});
  };
  ask(NeedKind::Level, Academy, officer.jianzhu_lvl);
  ask(NeedKind::Chapter, officer.zhanyi_id, 1);
  ask(NeedKind::Level, MilitaryRank, officer.junxian_lvl);
  ask(NeedKind::Item, officer.xunzhang.id, officer.xunzhang.count);
  return needs;
}

Needs levelPrice(std::int32_t lv) {
  return needsOf(lv > levelCap() ? rowOf<JunguanTupoCfg>(lv).xiaohao
                                 : rowOf<JunGuanShengJiCfg>(lv).xiaohao);
}

Needs qualityPrice(const JunguanCfg& officer, std::int32_t qual) {
  const auto& row = rowOf<ShengPinCfg>(qual);
  auto price = row.item;
  // The quality row says how many medals are due, but the officer's row says which item they are,
  // so they are added here after the common items.
  if (row.item_num > 0) price.push_back({officer.shengpin_item, row.item_num});
  return needsOf(price);
}

const JinengShengjiCfg* nextSkillLevel(const OfficerSkill& skill) {
  // At the top level the same row comes back: skill 703 at level 4 of 5 reads row 70305, and so
  // does level 5.
  const auto level = std::min(skill.lv + 1, skill.top);
  return config<JinengShengjiCfg>().find(std::int64_t(skill.cfg->id) * 100 + level);
}

Needs skillPrice(const OfficerSkill& skill) {
  const auto* row = nextSkillLevel(skill);
  return row ? needsOf(row->item) : Needs();
}

bool areSkillBooks(const Needs& needs) {
  // An empty list passes too, as all_of is true when there is nothing to test.
  return std::ranges::all_of(needs, [](const Need& need) {
    return need.id == GameDef::ITEM_SKILL || need.id == GameDef::ITEM_TONGSHUAI_BOOK;
  });
}

BreakthroughTerms breakthroughTerms(const OfficerView& officer, std::int32_t grade) {
  // The event's grade counts just at GENERAL_MAX_QUALITY; in any other quality row 0 is looked up,
  // as without an event.
  const auto& event = rowOf<Act_12168Cfg>(officer.info.qual == GENERAL_MAX_QUALITY ? grade : 0);
  const auto medals = rowOf<ShengPinCfg>(officer.info.qual + 1).item_num;
  // Merit comes in whole numbers, so a target of 5000.5 is reached with 5001.
  const auto merit = part(officer.cfg->jungong, 10000 - event.JianShaoJunGongRate, Round::Up);
  // Reductions may exceed the price, so both amounts stop at 0: 30 medals less 40 make 0, not -10.
  return {std::max<std::int64_t>(0, medals - event.JianShaoXunZhangCount),
          std::max<std::int64_t>(0, merit)};
}

}  // namespace kite
