/*
 * Brings the differing config tables of the three corps wars into common types, and applies the
 * rules for war techs, entry fees and rewards. Rewards pass through warRewardBands, which picks
 * the table for a war and a kind of reward; warReward then finds the band that holds a rank. Techs
 * are kept as a plain list of keys with one key per branch, which learnWarTech maintains.
 */
#include "kite/rule/corps/war.h"

#include "kite/config/table.h"
#include "kite/rule/bands.h"

namespace kite {
namespace {

using Bands = std::vector<WarRewardBand>;

template <class Row>
Bands bandsOf() {
  Bands bands;
  for (const auto& row : config<Row>()) bands.push_back({row.mingci, row.reward});
  return bands;
}

Bands localCorpsBands() {
  auto bands = bandsOf<JunTuanPaiMingJiangLiCfg>();
  // The champion's prize is the same on every server, whatever the table says.
  if (!bands.empty()) bands.front().reward = {{24000058, 1}, {24000054, 30}, {24000055, 20}};
  return bands;
}

Bands localLeaderBands() {
  Bands bands;
  for (const auto& row : config<LingxiuJiangliCfg>())
    bands.push_back({{row.id}, row.reward, row.title});
  return bands;
}

Bands championServerBand() {
  // The table's first row rewards the whole server, so there is a single band for rank 1, or none
  // without the row.
  const auto* row = config<QuanFuJiangLiCfg>().find(1);
  return row ? Bands{{{1}, row->reward, "kf_battle_server_reward"}} : Bands{};
}

std::vector<ItemCount> needsOf(const std::vector<WeaponUnit>& troop) {
  std::vector<ItemCount> needs;
  for (const auto& units : troop) {
    auto need = std::ranges::find(needs, units.id, &ItemCount::id);
    if (need == needs.end()) need = needs.insert(need, {units.id, 0});
    // Rounds to the nearest hundred for each entry, before adding up: 149 units cost 1 and 150
    // cost 2. Two entries of 40 cost nothing, though 80 in one entry would cost 1.
    need->count += (units.amount + 50) / 100;
  }
  return needs;
}

}  // namespace

std::optional<ZhanZhengKeJiCfg> warTech(CorpsWarKind war, std::int32_t key) {
  if (war != ContestWar) {
    const auto* row = config<ZhanZhengKeJiCfg>().find(key);
    return row ? std::optional(*row) : std::nullopt;
  }
  const auto* row = config<JTJZZhanXZhengKeJiCfg>().find(key);
  if (!row) return {};
  // Copied field by field into the type of the other wars, which is why the function returns a
  // value and not a pointer. The order must match the fields of ZhanZhengKeJiCfg.
  return ZhanZhengKeJiCfg{row->id,   row->name,  row->miaoshu, row->icon,
                          row->kind, row->bonus, row->cost,    row->chenggong};
}

std::int32_t learnedWarTech(const std::vector<std::int32_t>& learned, std::int32_t branch) {
  for (const auto key : learned)
    if (key / warTechStep == branch) return key;
  return branch * warTechStep;
}

void learnWarTech(std::vector<std::int32_t>& learned, std::int32_t key) {
  // A branch not learned yet gives its level 0 key, which is normally not in the list, so the new
  // key is appended. Otherwise it overwrites the old one: 2004 replaces 2003.
  const auto held = std::ranges::find(learned, learnedWarTech(learned, key / warTechStep));
  (held == learned.end() ? learned.emplace_back() : *held) = key;
}

std::vector<ItemCount> warEntryFee(const std::vector<WeaponUnit>& troop,
                                   const std::vector<WeaponUnit>& last) {
  auto fee = needsOf(troop);
  for (const auto& paid : needsOf(last))
    for (auto& need : fee) need.count -= need.id == paid.id ? paid.count : 0;
  std::erase_if(fee, [](auto& need) { return need.count <= 0; });
  return fee;
}

Bands warRewardBands(CorpsWarKind war, WarRewards table) {
  // The contest has rewards for corps alone; its other tables are empty.
  if (war == ContestWar) return table == WarRewards::Corps ? bandsOf<ContestRewardCfg>() : Bands{};
  const bool isLocal = war == LocalWar;
  switch (table) {
    case WarRewards::Corps:
      return isLocal ? localCorpsBands() : championServerBand();
    case WarRewards::Member:
      return isLocal ? bandsOf<ShaLuJiangLiCfg>() : bandsOf<KFShaLuJiangLiCfg>();
    case WarRewards::Leader:
      return isLocal ? localLeaderBands() : bandsOf<KFLingxiuJiangliCfg>();
  }
  return {};
}

std::vector<ItemCount> warReward(CorpsWarKind war, WarRewards table, std::int32_t rank) {
  // The bands need a local variable, as the pointer found below must outlive the search.
  const auto bands = warRewardBands(war, table);
  const auto* band = bandOf(bands, rank, &WarRewardBand::ranks);
  return band ? band->reward : std::vector<ItemCount>();
}

WeaponFormation formationOf(const CorpsWarTroop& troop) {
  return {.unitList = troop.unitList,
          .shipIndex = troop.shipIndex,
          .generalUnitList = troop.generalUnitList,
          .ammoInfo = troop.ammoInfo,
          .growth = troop.growth};
}

}  // namespace kite
