/*
 * Prices and yields of marches, scouting, gathering and raids are worked out here from config
 * tables and the few numbers passed in, with no state kept between calls. Several tables are read
 * as bands through rowFrom, so a key between two rows, or outside of the table, still finds a row.
 * Losses take two steps: lossRowOf picks the row for a march and its target, then lossRate reads
 * the rate.
 */
#include "kite/rule/world/raid.h"

#include <algorithm>
#include <cmath>

#include "kite/config/table.h"
#include "kite/config/troop/march.h"
#include "kite/core/number.h"
#include "kite/data/digest.h"
#include "kite/message/world/troop_kind.h"
#include "kite/message/world/world.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/common.h"
#include "kite/rule/rates.h"
#include "kite/rule/role/role.h"
#include "kite/rule/service/vip.h"
#include "kite/rule/ship/ship.h"
#include "kite/rule/world/map_events.h"
#include "kite/rule/world/tile_map.h"

namespace kite {

using namespace GameDef;

namespace {

// The last row whose id is not above the key, else the first one. An empty table gives a blank row.
template <class Row>
Row rowFrom(std::int64_t key) {
  // Needs a table that iterates by ascending id, as a later match replaces an earlier one. With
  // ids 1, 10 and 20, key 15 gives row 10 and key 0 gives row 1.
  const Row* found = nullptr;
  for (const auto& row : config<Row>())
    if (!found || row.id <= key) found = &row;
  return found ? *found : Row{};
}

}  // namespace

std::int64_t marchPlaces(const Role& role) {
  return upLevelCfg(levelOf(role)).xingJunDL + vipGives(role.vip, MarchPlaces);
}

LossRow lossRowOf(std::int32_t kind, std::int32_t mapId, std::int32_t wzzd) {
  // Must come before the fallback by zone: a player's march elsewhere has no entry in the list and
  // takes the losses of its zone.
  if (kind == TROOP_PLAYER && mapId == CrossServerMap) return WarlordLosses;
  constexpr std::pair<TroopType, LossRow> byKind[] = {
      {TROOP_MONSTER, MonsterLosses}, {TROOP_TRADE_ATTACK, ConvoyLosses},
      {TROOP_MANOR, ManorLosses},     {TROOP_MANOR_KUANG, NoMansLandLosses},
      {TROOP_PIRATE, PirateLosses},   {TROOP_ROBBER, RobberLosses},
      {TROOP_CITY, CityLosses},       {TROOP_YANXI, DrillLosses},
      {TROOP_RESCUE, WarlordLosses}};
  for (const auto& [type, row] : byKind)
    if (type == kind) return row;
  // Reached only by kinds that are not listed, so a robber march keeps RobberLosses even in no
  // man's land.
  return wzzd == NoMansLand ? NoMansLandLosses : wzzd == SafeMineZone ? SafeMineLosses : MapLosses;
}

std::int32_t lossRate(LossRow row) {
  const auto* found = config<SunBingLvCfg>().find(row);
  return found ? found->sunbinglv : 0;
}

std::int64_t scoutPrice(std::int32_t level) { return rowFrom<ZhenchaXiaohaoCfg>(level).baoshi; }

std::string scoutKey(std::int64_t time) {
  return md5(std::to_string(time) + "harbor-watch-tower7");
}

std::int64_t marchSpeedUpPrice(double secondsLeft) {
  // Fractions are rounded up first, so 60.2 seconds count as 61 and reach into a second minute.
  return perStarted(fitted<std::int64_t>(std::ceil(secondsLeft)), 60);
}

// Relies on resource items being numbered from ITEM_GOLD in the order of `leixing`.
std::int32_t resourceOf(const KuangDianCfg& mine) { return ITEM_GOLD + mine.leixing; }

std::vector<WeaponUnit> guardsOf(const KuangDianCfg& mine) { return placedUnits(mine.guards); }

std::int32_t fairMineLevel(std::int64_t playerLevel) {
  // Levels 0 to 9 give 1, and level 35 gives 4. The setting must be at least 1, or the bounds of
  // the clamp would cross.
  return std::int32_t(
      std::clamp<std::int64_t>(1 + playerLevel / 10, 1, commonCfg("highestMineLevel")));
}

std::int32_t gatherBonus(std::int64_t gatherers) {
  // The count is held within the array before it becomes an index: 0 counts as one gatherer, and 5
  // get the 50 of three.
  return GATHER_SPEED_RATE[std::clamp<std::int64_t>(gatherers, 1, std::ssize(GATHER_SPEED_RATE)) -
                           1];
}

std::int64_t raidExperience(std::int64_t ownLevel, std::int32_t targetLevel) {
  // The second key is negative when the target is stronger than the raider, so that table may hold
  // negative ids.
  return part(rowFrom<GongchengJiangliCfg>(targetLevel).exp,
              rowFrom<GongchengShuaijianCfg>(ownLevel - targetLevel).shuaijian, Round::Down);
}

std::int32_t getPirateRate(std::int32_t attackers) {
  // The rate stands in the column `name`. Attackers beyond the last row keep its rate.
  return rowFrom<RenShuXiuZhengCfg>(attackers).name;
}

std::int32_t baseSizeOf(std::int32_t prosperityLevel) {
  return std::clamp(rowFrom<WanJiaJiDiCfg>(prosperityLevel).size, 0, 2);
}

std::int32_t getInviteType(std::int32_t kind) {
  // The stages of one march share an invitation, so it stays the same while the troop travels,
  // fights or gathers.
  switch (kind) {
    case TROOP_RES:
    case TROOP_GATHER:
      return InviteToMine;
    case TROOP_PIRATE:
    case TROOP_FIGHT:
    case TROOP_ATTACK:
      return InviteToPirate;
    case TROOP_PLAYER:
      return InviteToPlayer;
    case TROOP_ROBBER:
    case TROOP_ROBBER_FIGHT:
    case TROOP_ROBBER_ATTACK:
      return InviteToRobber;
    case TROOP_MANOR_KUANG:
    case TROOP_MANOR_KUANG_GATHER:
      return InviteToManorMine;
    default:
      return 0;
  }
}

}  // namespace kite
