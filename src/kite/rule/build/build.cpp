/*
 * Reads the steps of buildings from config tables and answers what follows from them: needs, free
 * time, queue places, mine yields and storage. A type's row names the table of its levels, and
 * breakthroughs have a table of their own; stepOf turns a row of either into a BuildStep. nextStep
 * chooses between the two, and freeSeconds and isUpgradable build on its choice.
 */
#include "kite/rule/build/build.h"

#include "kite/config/named_table.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/build/research.h"
#include "kite/rule/common.h"
#include "kite/rule/rates.h"
#include "kite/rule/role/role.h"
#include "kite/rule/service/vip.h"

namespace kite {
namespace {

constexpr int moreFreeSeconds = 17;  // what a VIP level gives

// Conditions come first in the list, then weapons and skills, then the price. Rows hold 0 where
// nothing is asked, so entries are added without a check and those of 0 or less are dropped
// together before the list is moved into the step.
BuildStep stepOf(const BuildLevelCfg& row, std::int32_t lv) {
  using namespace GameDef;
  Needs needs{{NeedKind::Level, PlayerLevel, row.lv_zhihuiguan},
              {NeedKind::Level, PrestigeLevel, row.lv_shiyanshi},
              {NeedKind::Level, ControlCentre, row.lv_zhihui},
              {NeedKind::Level, Lab, row.lv_yjs}};
  for (const auto& [id, count] : row.weapon_cost) needs.push_back({NeedKind::Weapon, id, count});
  for (const auto& [id, level] : row.skill_cost) needs.push_back({NeedKind::Skill, id, level});
  auto price = row.item_cost;
  price.insert(price.end(), {{ITEM_GEM, row.gem},
                             {ITEM_IRON, row.iron},
                             {ITEM_PETROLEUM, row.petroleum},
                             {ITEM_COPPER, row.copper},
                             {ITEM_SILICON, row.silicon},
                             {ITEM_GOLD, row.gold}});
  for (const auto& need : needsOf(price)) needs.push_back(need);
  std::erase_if(needs, [](auto& need) { return need.count <= 0; });
  BuildStep step{lv, row.time, row.free_time, row.speed_percent, std::move(needs), row.des};
  for (const ItemCount store : {ItemCount{ITEM_GEM, row.upper_baoShi},
                                {ITEM_IRON, row.upper_tie},
                                {ITEM_PETROLEUM, row.upper_you},
                                {ITEM_COPPER, row.upper_tong},
                                {ITEM_SILICON, row.upper_gui}})
    if (store.count > 0) step.stores.push_back(store);
  return step;
}

}  // namespace

std::optional<BuildStep> buildStep(std::int32_t type, std::int32_t lv) {
  const auto* levels = config<JianZhuShengJiCfg>().find(type);
  // Two lookups: the type gives the name of a table, and the level is the key within it. A miss in
  // either means that there is no such step.
  const auto* row = levels ? namedTable<BuildLevelCfg>(levels->table).find(lv) : nullptr;
  return row ? std::optional(stepOf(*row, lv)) : std::nullopt;
}

std::optional<BuildStep> breakThroughStep(std::int32_t type) {
  const auto* row = config<JianzhuTupoCfg>().find(type);
  // A breakthrough's step carries MaxLv as its level, not the level after it.
  return row ? std::optional(stepOf(*row, MaxLv)) : std::nullopt;
}

std::optional<BuildStep> nextStep(const BuildingRecord& building) {
  // At level 80 a type with a breakthrough row gets that row until isTuPo is Done; after that the
  // lookup goes on to level 81.
  if (building.isTuPo == Running || awaitsBreakThrough(building))
    return breakThroughStep(building.type);
  return buildStep(building.type, building.lv + 1);
}

std::int64_t freeSeconds(const BuildingRecord& building, std::int64_t vip) {
  const auto step = nextStep(building);
  return (step ? step->free_time : 0) + vipGives(vip, moreFreeSeconds);
}

bool awaitsBreakThrough(const BuildingRecord& building) {
  // A running breakthrough also counts as awaited here, because the test is for anything but Done.
  // Types without a breakthrough row go straight to the level table.
  return building.lv == MaxLv && building.isTuPo != Done &&
         config<JianzhuTupoCfg>().find(building.type);
}

bool isBusy(const BuildingRecord& building) {
  return building.leftTime.sent != 0 || building.isTuPo == Running;
}

bool isBuilderFree(const std::vector<BuildingRecord>& buildings, std::int64_t builders,
                   double within) {
  const auto staysBusy = [=](const BuildingRecord& building) {
    // A running breakthrough holds its builder whatever time is left. With 2 builders, two level
    // upgrades with 30 and 400 seconds left, and within = 60, one stays busy, and 1 < 2 makes a
    // builder free.
    return isBusy(building) && (building.isTuPo == Running || building.leftTime.left() >= within);
  };
  return std::ranges::count_if(buildings, staysBusy) < builders;
}

bool lacksControlCentre(const Needs& missing) {
  return std::ranges::any_of(
      missing, [](auto& need) { return need.kind == NeedKind::Level && need.id == ControlCentre; });
}

bool isUpgradable(const BuildingRecord& building, const Owner& owner) {
  if (building.type == EmptyLot || awaitsBreakThrough(building)) return false;
  const auto step = nextStep(building);
  return step && std::ranges::all_of(step->needs, [&](const Need& need) {
           // Items and resources pass unchecked; levels, skills and weapons must be owned in the
           // needed count.
           return need.kind == NeedKind::Item || need.kind == NeedKind::Resource ||
                  owner(need.kind, need.id) >= need.count;
         });
}

std::int64_t hourlyYield(const JianZhuShengJiCfg& mine, std::int32_t lv, const Owner& owner) {
  std::int64_t bonus = 0;
  for (const auto& row : config<YJSjinengCfg>()) {
    // The research bonuses for the same resource are added up before they are applied once. A
    // yield of 100 at level 5 with a bonus of 2000 gives 500 * 12000 / 10000 = 600.
    if (row.mined == mine.mined)
      bonus += techEffect(row.id, std::int32_t(owner(NeedKind::Skill, row.id))).count;
  }
  return part(mine.yield * lv, 10000 + bonus, Round::Down);
}

std::int64_t storageCap(std::int32_t resource, const Owner& owner) {
  constexpr std::int32_t warehouse = 106, depot = 107;
  std::int64_t cap = 0;
  for (const auto id : {warehouse, depot}) {
    const auto* place = config<JianZhuCfg>().find(id);
    // The warehouse counts as level 1 even if the owner reports 0, so its first level's stores are
    // still included. The depot gets no such minimum.
    const auto lv = std::max(std::int32_t(owner(NeedKind::Level, id)), id == warehouse ? 1 : 0);
    const auto step = place ? buildStep(place->type, lv) : std::nullopt;
    if (!step) continue;
    for (const auto& store : step->stores) cap += store.id == resource ? store.count : 0;
  }
  return cap;
}

bool mineAllowed(std::int32_t controlCentre, int owned) { return controlCentre > 3 || owned < 2; }

std::optional<std::int64_t> queuePrice(const Role& role) {
  // Builders that come with the player's level are not bought ones. With jianZaoDL at 3 and 2 from
  // the level, 1 is bought; if VIP allows 2, the next costs sec_cost.
  const auto bought = role.jianZaoDL - upLevelCfg(levelOf(role)).jianZaoDL;
  if (bought >= vipGives(role.vip, vipBuilders)) return {};
  return commonCfg(bought <= 0 ? "first_cost" : "sec_cost");
}

}  // namespace kite
