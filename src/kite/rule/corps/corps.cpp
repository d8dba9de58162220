/*
 * Answers what founding, upgrading and donating to a corps cost, and what its techs, activity and
 * rank bring. The functions keep no state: they look up config rows from the levels and counts
 * that the caller holds. A step beyond a table's end shows as null, an empty optional or 0,
 * depending on the function. Rows are returned as pointers into the config tables, not as copies.
 */
#include "kite/rule/corps/corps.h"

#include "kite/rule/bag/item.h"
#include "kite/rule/common.h"
#include "kite/rule/property_sum.h"

namespace kite {
namespace {

// Both donation tables are read through JuanXianCfg, so one search serves both purposes.
template <class Row>
std::vector<const JuanXianCfg*> rowsOf() {
  std::vector<const JuanXianCfg*> rows;
  for (const auto& row : config<Row>()) rows.push_back(&row);
  return rows;
}

std::vector<const JuanXianCfg*> donations(DonateFor purpose) {
  return purpose == DonateFor::Level ? rowsOf<JuanXianCfg>() : rowsOf<KeJiJuanXianCfg>();
}

}  // namespace

// An empty list means an unknown type, not a free founding, so callers must tell the two apart.
std::vector<ItemCount> foundingPrice(std::int32_t costType) {
  using namespace GameDef;
  if (costType == FoundWithGold) return {{ITEM_GOLD, commonCfg("corpsFoundGold")}};
  if (costType != FoundWithResources) return {};
  const auto each = commonCfg("corpsFoundResources");
  return {{ITEM_IRON, each}, {ITEM_PETROLEUM, each}, {ITEM_COPPER, each}};
}

std::int32_t memberLimit(std::int32_t corpsLevel) {
  const auto* row = config<JianzhuShengjiCfg>().find(corpsLevel);
  return row ? row->renshuxianzhi : 0;
}

std::optional<std::int64_t> corpsUpgradeCost(std::int32_t building, std::int32_t level) {
  const auto* next = config<JianzhuShengjiCfg>().find(level + 1);
  if (!next || building < CorpsHall || building > SuperWeaponHall) return {};
  // The costs must stand in the order of the building ids from CorpsHall to SuperWeaponHall, as
  // the id picks the place. The range check above has to come before the indexing.
  const std::int64_t costs[] = {next->dating, next->keji, next->fuliyuan, next->wuqi};
  return costs[building - CorpsHall];
}

const JuanXianCfg* nextDonation(DonateFor purpose, std::int32_t type, std::int32_t done) {
  // cishu counts from 1: with 0 done the row with cishu 1 is next.
  for (const auto* row : donations(purpose))
    if (row->leixing == type && row->cishu - 1 == done) return row;
  return nullptr;
}

std::vector<std::int32_t> donationTypes(DonateFor purpose) {
  std::vector<std::int32_t> types;
  // A type is listed through its first donation, which keeps its later rows from repeating it.
  for (const auto* row : donations(purpose))
    if (row->cishu == 1) types.push_back(row->leixing);
  return types;
}

const KeJiCfg* techLevelCfg(std::int32_t tech, std::int32_t level) {
  // Keys are tech * 1000 + level, so tech 3 at level 12 is 3012. Without the limits, level 1000 of
  // tech 3 would read 4000, which is level 0 of tech 4.
  if (tech < 0 || tech >= 1000 || level < 0 || level >= 1000) return nullptr;
  return config<KeJiCfg>().find(tech * 1000 + level);
}

std::int64_t techBonus(const CorpsTechs& techs, std::int32_t tech) {
  const auto found = techs.find(tech);
  const auto* row = found == techs.end() ? nullptr : techLevelCfg(tech, found->second.lv);
  return row ? row->shuzhi : 0;
}

void addCorpsTechs(PropertySum& sum, const CorpsTechs& techs) {
  // TechLoad and TechExperience have no property here; techBonus gives their values.
  constexpr std::pair<CorpsTech, std::int32_t> properties[] = {
      {TechHit, 61}, {TechDodge, 63}, {TechCritical, 65}, {TechResistance, 67}};
  for (const auto& [tech, property] : properties)
    if (const auto bonus = techBonus(techs, tech)) sum.add(property, bonus);
}

std::int32_t activityLevel(std::int64_t liveness) {
  std::int32_t reached = 0;
  // Counts the thresholds reached: with 100, 300 and 600, a liveness of 350 gives 2.
  for (const auto& row : config<HuoYueDuCfg>()) reached += row.huoyuedu <= liveness;
  return reached;
}

std::int64_t wageDue(std::int64_t liveness, std::int32_t paidLevel) {
  std::int64_t due = 0;
  for (const auto& row : config<HuoYueDuCfg>())
    if (row.id > paidLevel && row.huoyuedu <= liveness) due += row.wage;
  return due;
}

const TeamHonorJiangliCfg* honorReward(std::int32_t rank) {
  // The first row that reaches down to the rank wins, so rows must ascend by lastRank.
  for (const auto& row : config<TeamHonorJiangliCfg>())
    if (rank > 0 && rank <= row.lastRank) return &row;
  return nullptr;
}

}  // namespace kite
