/*
 * Answers who holds and defends a city, what it yields and which war is on there, mostly from its
 * CityRecord and the config tables. Reading makes no record: a city that has not changed yet is
 * seen as a blank one. passCity is the path by which a city changes hands; it resets the record,
 * musters defenders, updates the site, spreads the news and then calls the handlers from
 * onCityPassed. A siege registered with besieges takes precedence over the city war while its
 * stage is on.
 */
#include "server/city/cities.h"

#include <algorithm>

#include "kite/config/campaign/chapter.h"
#include "kite/core/clashes.h"
#include "kite/rule/item_sum.h"
#include "kite/rule/role/role.h"
#include "server/chat/chat.h"
#include "server/open_days.h"
#include "server/rows.h"
#include "server/servers.h"

namespace server {
namespace {

using PassHandler = std::function<void(World&, const ChengShiCfg&, std::int64_t)>;
// A static inside the function exists from the first call on, so handlers can register during
// startup in any order.
std::vector<PassHandler>& passHandlers() {
  static std::vector<PassHandler> all;
  return all;
}

std::map<std::int32_t, SiegeRules>& sieges() {
  static std::map<std::int32_t, SiegeRules> all;
  return all;
}

Troop cityTroop(const ChengShiCfg& city, const std::vector<ItemCount>& places) {
  std::vector<WeaponUnit> units;
  for (const auto& [id, count] : places)
    units.push_back({std::int32_t(units.size()) + 1, id, count});
  return monsterTroop(city.id, city.name, units);
}

// Barracks offer the same kinds at each level. After an upgrade they station the better units of
// the kind that was chosen before.
ItemCount stationedIn(const CityRecord& record) {
  const auto* barracks = config<CityEpBarbackCfg>().find(record.level(FacilityDefense));
  for (const auto& row : config<CityEpBarbackCfg>()) {
    // The choice may have been made at another level, so each row is searched for it, and its
    // position is then used in the row of the present level. The third choice has offset 2 and is
    // passed to entryFor as 3. Without barracks or a choice the result is empty.
    const auto chosen = std::ranges::find(row.choices, record.defense.id, &ItemCount::id);
    if (barracks && chosen != row.choices.end())
      return entryFor(barracks->choices, std::int32_t(chosen - row.choices.begin()) + 1);
  }
  return {};
}

std::vector<Troop> fullMilitia(const World& world, const ChengShiCfg& city) {
  constexpr std::size_t places = 6;
  std::vector<Troop> troops{cityTroop(city, city.guards)};
  const auto stationed = stationedIn(cityRecord(world, city.id));
  if (const auto* lineUp = config<GuaiWuCfg>().find(stationed.id))
    troops.push_back(cityTroop(city, {places, ItemCount{lineUp->weizhi1_ID, stationed.count}}));
  return troops;
}

// The greater the city, the more stand-ins guard it, and the stronger they are.
std::vector<CityGuard> guardsFor(const World& world, const ChengShiCfg& city, const Corps& corps) {
  std::vector<RoleId> ids;
  for (const auto& seat : corps.members)
    if (isStandIn(seat.roleId)) ids.push_back(seat.roleId);
  std::ranges::stable_sort(
      ids, {}, [&](RoleId id) { return std::abs(levelOf(roleAt(world, id)) - 6 * city.lvl); });
  ids.resize(std::min(ids.size(), std::size_t(1 + city.lvl / 4)));
  std::vector<CityGuard> guards;
  for (const auto id : ids) guards.push_back({id, strongestTroopOf(look(world, id)).power()});
  return guards;
}

const Feature cities([] {
  // The last member to leave ends the corps, which then holds nothing.
  onLeavingCorps([](Player& p, std::int64_t corpsId) {
    dismissGarrisons(p.world, p.id);  // first, or passCity would mail the player about them
    const auto* corps = p.world.all<Corps>().find(corpsId);
    const auto isGuard = [&](const CityGuard& guard) { return guard.roleId == p.id; };
    // The list is made before the loop and points at config rows, so passCity can change holders
    // meanwhile.
    for (const auto* city : citiesOf(p.world, corpsId)) {
      if (!corps || corps->members.empty()) passCity(p.world, *city, 0);
      // A corps that lives on keeps its city and loses just this guard; no replacement is mustered
      // here.
      std::erase_if(changeCity(p.world, city->id).guards, isGuard);
    }
  });
  onCorpsRenamed([](World& world, const Corps& corps) {
    for (const auto* city : citiesOf(world, corps.id)) showCity(world, *city);
  });
});

}  // namespace

bool isCityWar(const World& world, std::int32_t mapId) {
  // The stage that counts as fighting differs by map: 1 on the world map, 2 on the other.
  return stageOf(world, cityWarOn(mapId)).state == fightingStage(mapId);
}

void besieges(std::int32_t cityId, SiegeRules rules, std::source_location where) {
  claimName("siege of city " + std::to_string(cityId), placeText(where));
  sieges()[cityId] = std::move(rules);
}

const SiegeRules* siegeOf(const World& world, const ChengShiCfg& city) {
  // The rules stay registered for good; a stage other than 0 is what makes them count.
  const auto found = sieges().find(city.id);
  return found != sieges().end() && found->second.stage(world).state != 0 ? &found->second
                                                                          : nullptr;
}

std::int64_t insideOf(const World& world, const ChengShiCfg& city) {
  const auto* siege = siegeOf(world, city);
  // An occupier is left out here. updateSite puts it before this result.
  return siege ? siege->holder(world) : cityRecord(world, city.id).holder;
}

Stage warOver(const World& world, const ChengShiCfg& city) {
  if (const auto* siege = siegeOf(world, city)) return siege->stage(world);
  const bool isOn = isCityWar(world, city.kuafu) && !isCityClosed(world, city);
  return isOn ? stageOf(world, cityWarOn(city.kuafu)) : Stage();
}

std::int32_t cityMap(std::int32_t mapId) {
  if (mapId != WorldMap && mapId != CrossServerMap) refuse(Code::Impossible);
  return mapId;
}

const CityRecord& cityRecord(const World& world, std::int32_t cityId) {
  // A reference to the blank record doesn't follow later changes: after the first changeCity for a
  // city, it has to be fetched again.
  static const CityRecord blank;
  const auto* record = world.all<CityRecord>().find(cityId);
  return record ? *record : blank;
}

const ChengShiCfg& ownCity(Player& p, std::int32_t cityId, std::int32_t lowestPost) {
  const auto& city = requiredRow<ChengShiCfg>(cityId);
  if (corpsOf(p, lowestPost).id != cityRecord(p.world, cityId).holder) refuse(Code::CityNotOurs);
  return city;
}

std::vector<const ChengShiCfg*> citiesOf(const World& world, std::int64_t corpsId) {
  std::vector<const ChengShiCfg*> held;
  for (const auto& record : world.all<CityRecord>())
    if (corpsId != 0 && record.holder == corpsId)
      if (const auto* city = config<ChengShiCfg>().find(std::int32_t(record.id)))
        held.push_back(city);
  return held;
}

const ChengShiCfg* factoryOf(const World& world, std::int64_t corpsId) {
  for (const auto* city : citiesOf(world, corpsId))
    if (city->zhongli == 1) return city;
  return nullptr;
}

std::string serverNameOf(const Corps& corps) { return serverName(corps.server); }

bool isCityClosed(const World& world, const ChengShiCfg& city) {
  return isCityClosed(city, openDays(world));
}

std::int64_t prosperityOf(const World& world, const ChengShiCfg& city) {
  return std::max<std::int64_t>(0, city.prosperity - cityRecord(world, city.id).damage);
}

FactoryCapacity capacityOf(const World& world, const ChengShiCfg& city) {
  const auto& record = cityRecord(world, city.id);
  if (city.zhongli != 1 || record.holder == 0) return {};
  // Growth counts from heldSince, so a change of holder starts again at level 1. Held since 1000
  // with steps of 600 and 900, the factory reaches level 2 at 1600 and level 3 at 2500; at 2000
  // the answer is level 2 with nextAt 2500.
  FactoryCapacity capacity{1, record.heldSince};
  for (; capacity.level < city.maxlevel; ++capacity.level) {
    const auto* next = config<GcChanNengCfg>().find(capacity.level + 1);
    if (!next) break;
    capacity.nextAt += double(next->upgrade);
    if (capacity.nextAt > world.now) return capacity;
  }
  // At the highest level, or where the table ends, nextAt stays 0.
  return {capacity.level};
}

std::vector<ItemCount> lootOf(const World& world, const ChengShiCfg& city) {
  const auto& record = cityRecord(world, city.id);
  if (record.holder == 0) return {};
  // During the war on the world map the tax office adds nothing to the loot.
  const auto taxOffice = isCityWar(world, WorldMap) ? 0 : record.level(FacilityTax);
  return scaledItems(cityOutput(city, taxOffice),
                     getCityShuaiJian(prosperityOf(world, city), city.prosperity));
}

std::vector<Troop> militiaOf(const World& world, const ChengShiCfg& city) {
  const auto& record = cityRecord(world, city.id);
  // Until its first fight the militia is built anew at each call and so follows the barracks.
  // After that the stored remainder counts.
  return record.hasMilitiaFought ? record.militia : fullMilitia(world, city);
}

std::vector<CityDefense> defendersOf(const World& world, const ChengShiCfg& city) {
  std::vector<CityDefense> all;
  for (const auto id : troopsAt(world, city.kuafu, tileOf(city)))
    if (const auto& march = world.all<MarchingTroop>().at(id); march.defends)
      all.push_back({march.troop});
  for (const auto& guard : cityRecord(world, city.id).guards)
    all.push_back({strongestTroopOf(look(world, guard.roleId)), guard.fullPower});
  // Stored and full militia are matched by index. The stored list may be the longer one, so the
  // index is checked.
  const auto full = fullMilitia(world, city), left = militiaOf(world, city);
  for (std::size_t i = 0; i < left.size(); ++i)
    all.push_back({left[i], i < full.size() ? full[i].power() : 0});
  std::erase_if(all, [](auto& each) { return !each.troop.stands(); });
  // Garrisons come without a full power, and a guard may have grown since the muster. Either way
  // the full power is at least the present one.
  for (auto& each : all) each.fullPower = std::max(each.fullPower, each.troop.power());
  return all;
}

void musterDefenders(World& world, const ChengShiCfg& city) {
  // A city without a record has its full militia and no guards anyway, so no record is made for
  // it.
  if (!world.all<CityRecord>().find(city.id)) return;
  auto& record = changeCity(world, city.id);
  const auto* corps = world.all<Corps>().find(record.holder);
  record.guards = corps ? guardsFor(world, city, *corps) : std::vector<CityGuard>{};
  record.hasMilitiaFought = false;
  // militiaOf builds the militia again when it is next asked for.
  record.militia.clear();
}

void updateSite(World& world, const ChengShiCfg& city) {
  const auto& record = cityRecord(world, city.id);
  // The holder of the site is set first, since the garrisons to dismiss and the alarms to renew
  // depend on it.
  changeSite(world, city.kuafu, tileOf(city)).holder =
      record.occupier != 0 ? record.occupier : insideOf(world, city);
  dismissGarrisonsAt(world, city.kuafu, tileOf(city));
  renewAlarmsAt(world, city.kuafu, tileOf(city));
}

void passCity(World& world, const ChengShiCfg& city, std::int64_t corpsId, RoleId leader) {
  // Prosperity damage and facilities stay with the city, but the choice for the barracks is
  // cleared. A leader must come with a corps, because announceCapture looks the holder up and
  // needs to find one.
  auto& record = changeCity(world, city.id);
  const auto former = std::exchange(record.holder, corpsId);
  record.leader = leader;
  record.heldSince = world.now;
  record.protectedUntil = leader != 0 ? world.now + cityProtection : 0;
  record.robbed = 0;
  record.defense = {};
  // This completes the corps's own occupation. Another corps that is occupying the city goes on
  // doing so.
  if (record.occupier == corpsId) record.occupier = record.occupyingTroop = 0;
  // Guards are picked from the new holder's members, so the holder has to be set by now.
  musterDefenders(world, city);
  updateSite(world, city);
  if (leader != 0) {
    world.later(cityProtection, "cityProtectionEnds", city.id);
    // All hear of the great cities and of players. Other cities change hands many times in a war.
    const bool isNews = isHuman(leader) || (city.leix == 1 && city.kuafu == WorldMap);
    const Topic readers =
        isNews ? Topic{TopicKind::Server, homeServer} : Topic{TopicKind::Corps, corpsId};
    announceCapture(world, city, readers);
    // News for the whole server reaches the former corps anyway. Otherwise it is told separately,
    // if it still exists and isn't the new holder.
    if (!isNews && former != corpsId && world.all<Corps>().find(former))
      announceCapture(world, city, {TopicKind::Corps, former});
  }
  tell(world, {TopicKind::Server, homeServer},
       MapCityInfoNotify{city.kuafu, {tileInfoOf(world, city)}});
  // Handlers run last, so they find the record, the guards and the site in their new state. The
  // former holder is 0 if there was none.
  for (const auto& handler : passHandlers()) handler(world, city, former);
}

void announceCapture(World& world, const ChengShiCfg& city, Topic readers) {
  constexpr std::int32_t captureNotice = 5;
  // Names the corps that the record shows as holder, so the city has to be passed before this is
  // called.
  const auto& corps = world.all<Corps>().at(cityRecord(world, city.id).holder);
  announce(world, readers, captureNotice, {corps.name, city.id});
}

void onCityPassed(PassHandler handler) { passHandlers().push_back(std::move(handler)); }

}  // namespace server
