/*
 * Works out what players see of the cities from each city's record, who is inside and the stage of
 * the war, and keeps nothing itself. battleStatusOf also feeds stateOf, so battle info and city
 * list follow the same rules. tileInfoOf serves both the map view and showCity, which sends a tile
 * again after a change; the cityProtectionEnds timer calls showCity too, because protection runs
 * out without any change to the record.
 */
#include <algorithm>
#include <cmath>
#include <ranges>

#include "kite/rule/item_sum.h"
#include "server/city/cities.h"
#include "server/names.h"
#include "server/service/reports.h"
#include "server/world/map.h"
#include "server/world/site.h"

// What players are shown of the cities: on their tiles, in lists and on the overview map.
namespace server {
namespace {

using namespace GameDef;

std::string corpsName(const World& world, std::int64_t corpsId) {
  const auto* corps = world.all<Corps>().find(corpsId);
  return corps ? corps->name : "";
}

// Only the cross-server map tells where a corps comes from.
std::string holderServer(const World& world, const ChengShiCfg& city) {
  const auto* corps = world.all<Corps>().find(cityRecord(world, city.id).holder);
  return corps && city.kuafu == 1 ? serverNameOf(*corps) : "";
}

CityBattleStatus battleStatusOf(const World& world, const ChengShiCfg& city) {
  constexpr std::int32_t highestWarning = 3;
  const auto& record = cityRecord(world, city.id);
  const auto inside = insideOf(world, city);
  // An occupier counts as one attack, and each city march towards this city as another. An
  // occupier and four marches make 5, which the cap below sends as 3.
  std::int32_t attacks = record.occupier != 0;
  for (const auto& march : world.all<MarchingTroop>())
    attacks += march.kind == TROOP_CITY && march.targetId == city.id;
  const bool isWar = warOver(world, city).state != 0;
  // The first match wins. Closed counts only without a war; an empty city is MapOpen in war and
  // MapIdle otherwise. With somebody inside, the war no longer shows, and protection alone decides
  // between MapTaken and MapHeld.
  const auto status = isCityClosed(world, city) && !isWar ? MapClosed
                      : inside == 0                       ? (isWar ? MapOpen : MapIdle)
                      : record.protectedUntil > world.now ? MapTaken
                                                          : MapHeld;
  return {city.id, status, inside, corpsName(world, inside), std::min(attacks, highestWarning)};
}

// MapOpen itself needs a war, so ListOpen is left for a city at war with nobody inside whose
// warStatus is 0. For zhongli 1, time2 is the later of the end of protection and the start of
// holding: 900 and 500 give 900.
CityStateRecord stateOf(const World& world, const ChengShiCfg& city) {
  const auto& record = cityRecord(world, city.id);
  const auto battle = battleStatusOf(world, city);
  return {
      .cityId = city.id,
      .corpsId = record.holder,
      .corpsName = corpsName(world, record.holder),
      .corpsSrvName = holderServer(world, city),
      .status = battle.warStatus != 0 && warOver(world, city).state != 0 ? ListAtWar
                : battle.status == MapOpen                               ? ListOpen
                                                                         : ListSettled,
      .frCur = prosperityOf(world, city),
      .frMax = city.prosperity,
      .time2 = std::int64_t(city.zhongli == 1 ? std::max(record.protectedUntil, record.heldSince)
                                              : record.heldSince)};
}

template <class Describe>
auto eachCity(const World& world, std::int32_t mapId, Describe describe) {
  // The call inside decltype is never run; it only names the element type, so one loop serves each
  // describer.
  std::vector<decltype(describe(world, ChengShiCfg()))> list;
  for (const auto& city : config<ChengShiCfg>())
    if (city.kuafu == mapId) list.push_back(describe(world, city));
  return list;
}

CityScoutRsp scout(const Player& p, const CityScoutReq& m) {
  const auto* city = cityOnTile(m.mapId, m.pos);
  if (!city) refuse(Code::TargetGone);
  const auto& record = cityRecord(p.world, city->id);
  const auto capacity = capacityOf(p.world, *city);
  // An unheld city is tested first: its holder 0 would otherwise equal a junTuanId of 0 and pass
  // as the player's own. Without a holder, the city's id goes out as text in defCorpsName. nextAt
  // is rounded up, so 100.2 is sent as 101 and not as a moment too early.
  CityScoutRsp report{.mapId = m.mapId,
                      .pos = m.pos,
                      .status = record.holder == 0 || record.holder != p.role.junTuanId,
                      .atkCorpsName = corpsName(p.world, record.occupier),
                      .defCorpsName = record.holder != 0 ? corpsName(p.world, record.holder)
                                                         : std::to_string(city->id),
                      .channengLv = capacity.level,
                      .nextCNLvTime = std::int64_t(std::ceil(capacity.nextAt))};
  for (const auto& [troop, fullPower] : defendersOf(p.world, *city)) {
    const auto* owner = findRole(p.world, troop.owner);
    report.troopList.push_back({troop.owner, nameToday(p.world, troop.owner, troop.name),
                                std::int32_t(troop.head), owner ? owner->get<Role>().junTuan : "",
                                troop.power(), fullPower});
  }
  auto loot = lootOf(p.world, *city);
  // Has to see the whole loot, before the base resources are struck out; in the other order they
  // would be missing from the report.
  describeLoot(loot, report);
  std::erase_if(loot, [](auto& item) { return isBaseResource(item.id); });
  report.itemList = asRewardList(loot);  // what has no field of its own
  // During a war the hp fields carry time: a stage from 1000 until 4600, seen at 1900, gives 2700
  // left of 3600.
  if (const auto stage = warOver(p.world, *city); stage.state != 0) {
    report.remainTime = report.hpCur = std::int64_t(stage.until - p.world.now);
    report.hpMax = std::int64_t(stage.until - stage.from);
  }
  return report;
}

// A paid report shows the units of the first defender, and what a raid would take.
void sendScouts(Player& p, ScoutReportDetail& report) {
  const auto* city = cityOnTile(report.mapId, report.pos);
  if (!city) refuse(Code::TargetGone);
  // Loot is described only on map 0 and outside a war; the defenders below are reported in either
  // case.
  if (city->kuafu == 0 && warOver(p.world, *city).state == 0)
    describeLoot(lootOf(p.world, *city), report);
  const auto defenders = defendersOf(p.world, *city);
  if (defenders.empty()) return;
  describeDefender(p.world, defenders.front().troop, report);
  for (const auto& other : defenders | std::views::drop(1)) addDefender(other.troop, report);
}

void showCitiesInView(Player& p, std::int32_t viewed, MapViewPlayerRsp& answer) {
  MapCityInfoNotify shown{answer.mapId};
  for (const auto& city : config<ChengShiCfg>())
    if (city.kuafu == answer.mapId && isInView(viewed, tileOf(city)))
      shown.infoList.push_back(tileInfoOf(p.world, city));
  if (!shown.infoList.empty()) p.push(shown);
}

const Feature cityViews([] {
  mapObjectKind(TROOP_CITY, {.viewed = showCitiesInView, .scout = sendScouts});
  answer<CityScoutReq>([](Player& p, auto& m) { return scout(p, m); });
  answer<CityStateListReq>([](Player& p, auto& m) {
    return CityStateListRsp{m.mapId, eachCity(p.world, m.mapId, stateOf)};
  });
  answer<CityBattleInfoReq>([](Player& p, auto& m) {
    return CityBattleInfoRsp{m.mapId, eachCity(p.world, m.mapId, battleStatusOf)};
  });
  answer<CityCnInfoReq>([](Player& p, auto&) {
    CityCnInfoRsp levels;
    for (const auto& city : config<ChengShiCfg>())
      if (city.zhongli == 1) levels.infoList.push_back({city.id, capacityOf(p.world, city).level});
    return levels;
  });
  due("cityProtectionEnds", [](World& world, auto id) {
    if (const auto* city = config<ChengShiCfg>().find(std::int32_t(id))) showCity(world, *city);
  });
});

}  // namespace

MapCityInfo tileInfoOf(const World& world, const ChengShiCfg& city) {
  const auto& record = cityRecord(world, city.id);
  const auto inside = insideOf(world, city);
  MapCityInfo tile{.pos = tileOf(city),
                   .corpsId = inside,
                   .corpsName = corpsName(world, inside),
                   .corpsSrvName = holderServer(world, city),
                   .status = record.protectedUntil > world.now ? TileProtected : TileSettled,
                   .pTime = std::int64_t(record.protectedUntil),
                   .frCur = prosperityOf(world, city),
                   .frMax = city.prosperity,
                   .isAct = warOver(world, city).state != 0,
                   .zlCorpsId = record.occupier};
  // An occupier overrides the status chosen above, protection included. The hp fields then
  // describe progress: hpCur is the time since occupiedSince, hpMax the full span and hpSpeed the
  // growth, so 120 seconds in, hpCur is 120 and can be counted on from there.
  if (record.occupier != 0) {
    tile.status = TileRising;
    tile.hpCur = std::int64_t(world.present - record.occupiedSince);
    tile.hpMax = std::int64_t(factoryOccupation);
    tile.hpSpeed = 1;
  }
  return tile;
}

void showCity(World& world, const ChengShiCfg& city) {
  tell(world, {TopicKind::Map, city.kuafu},
       MapCityInfoNotify{city.kuafu, {tileInfoOf(world, city)}});
}

}  // namespace server
