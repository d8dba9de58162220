#include <algorithm>

#include "kite/core/random.h"
#include "kite/rule/role/role.h"
#include "server/city/cities.h"
#include "server/main/guide.h"
#include "server/rows.h"
#include "server/stand_ins.h"
#include "server/troop/formations.h"
#include "server/world/map.h"

// The corps of the stand-ins hold the greater cities from the start, and fight for them in each
// war. The smallest cities are left to newcomers for as long as nobody holds them.
namespace server {
namespace {

using namespace GameDef;

constexpr std::int32_t newcomerGrade = 5;
constexpr int attacksAtOnce = 3;
constexpr auto chiefAttacks = "chiefAttacksCity";

// The first corps, which most players join, has all its cities still to win.
std::vector<std::int64_t> landedCorps(const World& world, std::int32_t mapId) {
  constexpr std::size_t most = 8;
  std::vector<std::int64_t> ids;
  for (const auto& corps : world.all<Corps>())
    if (isStandIn(chiefOf(world, corps)) && (corps.server == homeServer) == (mapId == WorldMap))
      ids.push_back(corps.id);
  if (mapId == WorldMap && !ids.empty()) ids.erase(ids.begin());
  ids.resize(std::min(ids.size(), most));
  return ids;
}

void handOutCities(World& world) {
  for (const auto mapId : {WorldMap, CrossServerMap}) {
    const auto corps = landedCorps(world, mapId);
    std::size_t next = 0;
    for (const auto& city : config<ChengShiCfg>()) {
      if (corps.empty() || city.kuafu != mapId || city.jibie >= newcomerGrade ||
          isCityClosed(world, city) || cityRecord(world, city.id).holder != 0)
        continue;
      passCity(world, city, corps[next++ % corps.size()]);
      for (const auto facility : {FacilityHall, FacilityTax, FacilityPub})
        if (hasFacility(city, facility)) changeCity(world, city.id).facilities[facility] = 2;
    }
    for (const auto id : corps) fillOffices(world, world.all<Corps>().at(id));
  }
  seatRegulars(world);
}

template <class List>
auto anyOf(const List& list) {
  return list[std::size_t(random(0, std::ssize(list) - 1))];
}

bool canTake(const World& world, std::int64_t corpsId, const ChengShiCfg& city) {
  if (city.zhongli == 1 && factoryOf(world, corpsId)) return false;
  const auto& record = cityRecord(world, city.id);
  return record.holder != corpsId && record.occupier == 0 && record.protectedUntil <= world.now &&
         !isCityClosed(world, city);
}

// Stand-ins pick on cities that match their level.
std::vector<const ChengShiCfg*> targetsFor(const World& world, std::int32_t mapId,
                                           const Role& role) {
  constexpr std::int64_t highestCity = 10;
  const auto matching = std::min(levelOf(role) / 6, highestCity);
  std::vector<const ChengShiCfg*> targets;
  for (const auto& city : config<ChengShiCfg>()) {
    if (city.kuafu == mapId && canTake(world, role.junTuanId, city) &&
        (cityRecord(world, city.id).holder != 0 || city.jibie < newcomerGrade) &&
        std::abs(matching - city.lvl) <= 2)
      targets.push_back(&city);
  }
  return targets;
}

void attackCity(Player& standIn, std::int32_t mapId, const ChengShiCfg& city) {
  if (mapId == CrossServerMap) joinCrossServerMap(standIn, tileOf(city));
  auto march = marchRequest(TROOP_CITY, tileOf(city), strongestLineUp(standIn.state()));
  march.mapId = mapId;
  act(standIn, march);
}

bool canAttackCity(const World& world, RoleId id) {
  return isStandIn(id) && levelOf(roleAt(world, id)) >= cityWarLevel && canMarch(world, id);
}

// Every Saturday the chief of the player's corps calls everybody to the nearest city that suits the
// player. Those who are at home set out a little later, so that the player can be there in time.
void rally(Player& human) {
  constexpr int saturday = 6;
  constexpr double enoughTime = 900;  // for the way there
  constexpr double headStart = 180;
  if (human.role.junTuanId == 0 || levelOf(human.role) < cityWarLevel || isGuided(human) ||
      weekdayOf(dayOf(human.world)) != saturday || !isCityWar(human.world, WorldMap) ||
      stageOf(human.world, cityWarOn(WorldMap)).until < human.world.now + enoughTime)
    return;
  const auto& corps = corpsOf(human);
  const RoleId id = chiefOf(human.world, corps);
  const auto canAttack = [&](auto& seat) { return canAttackCity(human.world, seat.roleId); };
  const auto targets = targetsFor(human.world, WorldMap, human.role);
  if (!isStandIn(id) || std::ranges::none_of(corps.members, canAttack) || targets.empty()) return;
  Player chief(human.world, id);
  if (std::exchange(ofToday<CorpsDay>(chief).hasCalled, true)) return;
  const auto distance = [&](const ChengShiCfg* city) {
    return WorldUtil::squaredDistance(std::int32_t(human.role.zuoBiao), tileOf(*city));
  };
  const auto& city = **std::ranges::min_element(targets, {}, distance);
  act(chief, CityWarArmyAssemblyReq{city.id});
  chief.later(headStart, chiefAttacks, city.id);
}

// Another corps was faster, so the players are called to the next city that suits them.
void rallyElsewhere(Player& chief) {
  ofToday<CorpsDay>(chief).hasCalled = false;
  for (const auto& seat : std::vector(corpsOf(chief).members)) {
    if (!isHuman(seat.roleId) || !isOnline(chief.world, seat.roleId)) continue;
    Player human(chief.world, seat.roleId);
    rally(human);
  }
}

void attackTogether(Player& chief, std::int64_t cityId) {
  const auto* city = config<ChengShiCfg>().find(std::int32_t(cityId));
  const auto corpsId = chief.role.junTuanId;
  if (!city || !isCityWar(chief.world, WorldMap) || corpsId == 0) return;
  const auto& record = cityRecord(chief.world, city->id);
  if (record.holder == corpsId || record.occupier == corpsId) return;
  if (!canTake(chief.world, corpsId, *city)) return rallyElsewhere(chief);
  int places = 4;
  const auto attack = [&](RoleId id) {
    if (places == 0 || !canAttackCity(chief.world, id)) return;
    Player member(chief.world, id);
    attackCity(member, WorldMap, *city);
    --places;
  };
  attack(chief.id);
  for (const auto& seat : corpsOf(chief).members)
    if (seat.roleId != chief.id) attack(seat.roleId);
}

void contest(World& world, std::int32_t mapId) {
  if (!isCityWar(world, mapId)) return;
  auto ids = standIns(world, mapId == WorldMap ? homeServer : 0);
  std::erase_if(ids, [&](RoleId id) {
    return roleAt(world, id).junTuanId == 0 || levelOf(roleAt(world, id)) < cityWarLevel;
  });
  for (int i = 0; i < attacksAtOnce && !ids.empty(); ++i) {
    const auto id = anyOf(ids);
    const auto targets = targetsFor(world, mapId, roleAt(world, id));
    if (targets.empty() || !canMarch(world, id)) continue;
    Player attacker(world, id);
    attackCity(attacker, mapId, *anyOf(targets));
  }
}

const Feature standInCities([] {
  afterPopulating(handOutCities);
  // On their own, since a war on the cross-server map can forbid the marches there.
  serverHabit("cityAssault", 120, [](World& world) { contest(world, WorldMap); });
  serverHabit("crossCityAssault", 120, [](World& world) { contest(world, CrossServerMap); });
  habit("cityRally", 600, rally);
  due(chiefAttacks, attackTogether);
  // takeCity CITY gives it to the player's corps.
  command("takeCity", [](Player& p, const Words& words) {
    passCity(p.world, requiredRow<ChengShiCfg>(words.number(0)), corpsOf(p).id, p.id);
  });
});

}  // namespace
}  // namespace server
