/*
 * Gathers the rules of the world map's events: prizes by rank, bosses, pirates, corps territories,
 * prisoners and the shooting game. Most functions turn config rows into a common form, so that
 * callers need not know which table a kind of event uses. In the shooting game, isTargetHit takes
 * a target's place from targetPlace and passes it to one of the two collision tests. Nothing is
 * stored between calls, so a target's place follows from the time alone.
 */
#include "kite/rule/world/map_events.h"

#include "kite/config/armory/armory.h"
#include "kite/message/world/world_boss.h"
#include "kite/rule/bands.h"
#include "kite/rule/common.h"
#include "kite/rule/world/tile_map.h"

namespace kite {

// Places are numbered from 1 in the order of the list.
std::vector<WeaponUnit> placedUnits(const std::vector<ItemCount>& units) {
  std::vector<WeaponUnit> placed;
  for (const auto& [id, count] : units)
    placed.push_back({std::int32_t(placed.size()) + 1, id, count});
  return placed;
}

std::vector<ItemCount> prizeOfRank(const RankPrizes& prizes, std::int64_t rank) {
  const auto* prize = bandOf(prizes, rank, &RankPrize::band);
  return prize ? prize->reward : std::vector<ItemCount>();
}

// The n-th band of bossRankBands belongs to the n-th entry of the boss's reward lists. The lists
// are checked separately, so a shorter one just ends earlier.
EventPrizes bossPrizes(std::int32_t kind, std::int32_t level) {
  const auto boss = bossAt(kind, level);
  EventPrizes prizes;
  std::size_t group = 0;
  for (const auto& [first, last] : commonItems("bossRankBands")) {
    const RankBand band{first, std::int32_t(last)};
    if (group < boss.reward.size()) prizes.players.push_back({band, boss.reward[group]});
    if (group < boss.teamreward.size()) prizes.corps.push_back({band, boss.teamreward[group]});
    ++group;
  }
  return prizes;
}

EventPrizes piratePrizes() {
  using Row = HaiDaoTopRewardCfg;
  return {rankPrizes(&Row::top, &Row::pirate_personal_reward),
          rankPrizes(&Row::top, &Row::pirate_legion_reward)};
}

EventPrizes siegePrizes() {
  return {rankPrizes(&HDWCpersonalrankCfg::rank), rankPrizes(&HDWCteamrankCfg::rank)};
}

EventPrizes zonePrizes(std::int32_t wzzd) {
  if (wzzd == NoMansLand)
    return {rankPrizes(&WZZDGeRenJiangLiCfg::mingci), rankPrizes(&WZZDJunTuanJiangLiCfg::mingci)};
  return {rankPrizes(&ZXZDGeRenJiangLiCfg::mingci), rankPrizes(&ZXZDJunTuanJiangLiCfg::mingci)};
}

// A level that the table lacks takes the last row, and an empty table gives a default boss. Both
// tables are copied into one row type to let callers treat the kinds alike.
BossShuXingCfg bossAt(std::int32_t kind, std::int32_t level) {
  const auto from = [level](const auto& table) {
    const auto* row = table.find(level) ? table.find(level) : table.last();
    return row ? BossShuXingCfg{row->id, row->units, row->reward, row->teamreward}
               : BossShuXingCfg();
  };
  return kind == SuperBoss ? from(config<SuperBossShuXingCfg>()) : from(config<BossShuXingCfg>());
}

std::vector<BossZhanShuCfg> bossTactics(std::int32_t kind) {
  const auto from = [](const auto& table) {
    std::vector<BossZhanShuCfg> tactics;
    for (const auto& row : table)
      tactics.push_back({row.id, row.style, row.rate, row.maxLv, row.cost});
    return tactics;
  };
  return kind == SuperBoss ? from(config<SuperBossZhanShuCfg>()) : from(config<BossZhanShuCfg>());
}

std::int64_t bossSpeedUpPrice(std::int32_t kind, std::int32_t used) {
  // Rows are numbered by use, so the next one is used + 1. Past the end of the table the last
  // price goes on.
  const auto* row = config<BossSpeedCostCfg>().find(used + 1);
  if (!row) row = config<BossSpeedCostCfg>().last();
  if (!row) return 0;
  return kind == SuperBoss ? row->SuperBossjinbicost : row->jinbicost;
}

// The row with the highest openday that has been reached, whatever the order of the table.
// Negative days count as 0; null means that no row has started yet.
const ZengYuanBuDuiCfg* getZengYuanCfg(std::int32_t openDays) {
  const ZengYuanBuDuiCfg* latest = nullptr;
  for (const auto& row : config<ZengYuanBuDuiCfg>())
    if (row.openday <= std::max(openDays, 0) && (!latest || row.openday > latest->openday))
      latest = &row;
  return latest;
}

std::vector<RankBand> pirateBands() {
  std::vector<RankBand> bands;
  for (const auto& [low, high] : commonItems("piratelevel_interval"))
    bands.push_back({low, std::int32_t(high)});
  return bands;
}

// Bands are numbered from 1, which leaves 0 for a level outside them.
std::int32_t pirateBandOf(std::int32_t level) {
  const auto index = bandIndex(pirateBands(), level);
  return index ? std::int32_t(*index) + 1 : 0;
}

std::vector<ItemCount> getHaidaojiangli(std::int32_t pirateId, std::int32_t paiming) {
  for (const auto& row : config<HaiDaoPaiMingCfg>())
    if (row.haidao == pirateId && row.paiming == paiming) return row.quanzhong;
  return {};
}

const JunTuanLingDiCfg* territoryAt(std::int32_t pos) {
  const auto [x, y] = WorldUtil::numToTile(pos);
  for (const auto& row : config<JunTuanLingDiCfg>()) {
    const auto& area = row.range;
    // The far edges are excluded: x = 10 with w = 5 covers 10 to 14. tilesOfTerritory uses the
    // same bounds, and the two must agree.
    if (x >= area.x && x < area.x + area.w && y >= area.y && y < area.y + area.h) return &row;
  }
  return nullptr;
}

std::int32_t towerOf(const JunTuanLingDiCfg& territory) {
  return WorldUtil::tileToNum(territory.tower.x, territory.tower.y);
}

std::vector<std::int32_t> tilesOfTerritory(const JunTuanLingDiCfg& territory) {
  const auto& area = territory.range;
  std::vector<std::int32_t> tiles;
  for (int y = area.y; y < area.y + area.h; ++y)
    for (int x = area.x; x < area.x + area.w; ++x) tiles.push_back(WorldUtil::tileToNum(x, y));
  return tiles;
}

// The last row in table order whose id is reached wins, so ids have to ascend. Below the first one
// a default row comes back.
ZFYkaiqiCfg prisonAt(std::int32_t level) {
  ZFYkaiqiCfg reached;
  for (const auto& row : config<ZFYkaiqiCfg>())
    if (row.id <= level) reached = row;
  return reached;
}

// The row goes by the unit's pinzhi; an unknown unit or pinzhi takes the last row. Time and cost
// grow with the amount: 3 seconds and 20 of the cost item for one make 30 and 200 for ten.
ZHYquanhuaCfg capitulationOf(std::int32_t unitId, std::int64_t amount) {
  const auto* unit = config<WuQiCfg>().find(unitId);
  const auto* row = unit ? config<ZHYquanhuaCfg>().find(unit->pinzhi) : nullptr;
  if (!row) row = config<ZHYquanhuaCfg>().last();
  if (!row) return {};
  return {row->id, std::int32_t(row->seconds * amount), {row->cost.id, row->cost.count * amount}};
}

bool checkCollision(FieldPoint monsterPt, FieldPoint imgCenPt, FieldPoint targetPt,
                    FieldPoint hurtLeftPt, FieldPoint hurtRightPt, double r) {
  // Moves the target into the coordinates of the monster's image, in which the hurt box is given.
  const double x = targetPt.x - monsterPt.x + imgCenPt.x, y = targetPt.y - monsterPt.y + imgCenPt.y;
  const auto [left, bottom] = hurtLeftPt;
  const auto [right, top] = hurtRightPt;
  const double toCorner = std::hypot(std::min(std::abs(x - left), std::abs(x - right)),
                                     std::min(std::abs(y - bottom), std::abs(y - top)));
  // A circle meets the box if it covers the nearest corner or its centre lies in the box widened
  // by r along one axis. With a box of 0 to 20 and r = 5, (23, 10) hits but (24, 24) misses, its
  // corner being 5.66 away. Mere touching does not count.
  return toCorner < r || (left - r < x && x < right + r && bottom < y && y < top) ||
         (left < x && x < right && bottom - r < y && y < top + r);
}

// hurtPt is a point of the image, and imgCenPt is the image point that lies at monsterPt. Unlike
// in checkCollision, touching counts as a hit.
bool checkCircleCollision(FieldPoint monsterPt, FieldPoint imgCenPt, FieldPoint hurtPt,
                          double hurtR, FieldPoint targetPt, double targetR) {
  return std::hypot(monsterPt.x + hurtPt.x - imgCenPt.x - targetPt.x,
                    monsterPt.y + hurtPt.y - imgCenPt.y - targetPt.y) <= hurtR + targetR;
}

FieldPoint targetPlace(const MoniZcMonster& monster, double time) {
  constexpr double outside = 80;
  const auto* row = config<MNZCMonsterCfg>().find(monster.cfgId);
  // Targets start 80 outside the field. Two seconds after entering at speed 100, one is at 120
  // from the left edge, or from the right edge if its direction is not positive. Without a config
  // row the speed is 0, so it stays outside.
  const double way = (time - monster.enters) * (row ? row->speed : 0) - outside;
  return {monster.direction > 0 ? way : shootingWidth - way, double(monster.y)};
}

bool isTargetHit(const MoniZcMonster& monster, FieldPoint shot, double time) {
  const auto* row = config<MNZCMonsterCfg>().find(monster.cfgId);
  if (!row) return false;
  const double radius = settingsOf<MNZCCommonCfg>().radius;
  const FieldPoint size{double(row->width), double(row->height)}, center{size.x / 2, size.y / 2};
  const auto place = targetPlace(monster, time);
  // A row with a radius is tested as a circle, others as a box of the full image size. Passing the
  // centre as both image centre and hurt point cancels out, which puts the circle right at the
  // target's place.
  return row->radius > 0 ? checkCircleCollision(place, center, center, row->radius, shot, radius)
                         : checkCollision(place, center, shot, {}, size, radius);
}

}  // namespace kite
