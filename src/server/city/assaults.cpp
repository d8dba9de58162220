/*
 * Handles marches against cities from departure to outcome. checkAssault fixes the target and
 * takes the payment; arrive judges the city again, since much can change on the way, and then
 * raids it, captures it or stations the troop in a factory city. An occupation ends in
 * finishOccupation, if the troop held out, or in endOccupation, if it left early. The state they
 * share is the CityRecord, whose occupier and occupyingTroop tie a city to one march. While a
 * siege is on, its own rules replace the check and the arrival.
 */
#include <algorithm>

#include "kite/rule/bag/item.h"
#include "kite/rule/role/role.h"
#include "server/bag/bag.h"
#include "server/city/cities.h"
#include "server/deeds.h"
#include "server/rows.h"
#include "server/service/mail.h"
#include "server/world/map.h"

// Attacks on cities. In a war the troop that beats the last defender takes the city, or starts to
// occupy a factory city. Between two wars it raids the city and goes home.
namespace server {
namespace {

using namespace GameDef;

constexpr std::int64_t captureDamage = 30, raidDamage = 10;  // percent of the full prosperity
constexpr std::int64_t powerPerMerit = 50, leastMerit = 10, captureMeritPerLevel = 50;
constexpr double abandonPause = 600;  // seconds
constexpr std::int32_t calledOffMail = 1502;

// A corps that has given up a factory city must wait before it attacks one.
struct FactoryPause {
  std::int64_t id = 0;
  double until = 0;
};

// A corps without an entry gets 0, which lies before any time it is compared with.
double pauseOf(const World& world, std::int64_t corpsId) {
  const auto* pause = world.all<FactoryPause>().find(corpsId);
  return pause ? pause->until : 0;
}

// Why a troop of this corps can't attack the city at that time; 0: it can.
std::int32_t obstacleTo(const World& world, const ChengShiCfg& city, std::int64_t corpsId,
                        double time) {
  // The occupier counts before the holder, so a corps can attack its own factory city to drive an
  // occupier out. The test for 0 keeps a player without a corps from passing as an ally of a city
  // that nobody holds.
  const auto& record = cityRecord(world, city.id);
  const auto inside = record.occupier != 0 ? record.occupier : record.holder;
  if (inside != 0 && inside == corpsId) return Code::TargetIsAlly;
  if (isCityClosed(world, city)) return Code::CityClosed;
  if (record.protectedUntil > time) return Code::CityProtected;
  // Outside a war just a raid is possible: on the world map, and where there is loot. lootOf is
  // empty for a city without a holder, so such a city can't be raided.
  if (!isCityWar(world, city.kuafu))
    return city.kuafu != WorldMap || lootOf(world, city).empty() ? Code::CityWarNotOn : 0;
  // This comes after the branch for raids, because a raider needs no corps.
  if (corpsId == 0) return Code::NotInCorps;
  return city.zhongli == 1 && pauseOf(world, corpsId) > time ? Code::CityFactoryBarred : 0;
}

// Whether a troop that arrives at that time has to turn back, because the war has ended on the way
// or the city has been taken.
bool isTooLate(const World& world, const MarchingTroop& march, const ChengShiCfg& city,
               double arrival) {
  const auto corpsId = roleAt(world, march.roleId).junTuanId;
  // Call this only when no siege is on. A march that set out for a siege is then late by
  // definition, since its siege has ended. A raid that arrives after a war has begun is not late
  // for that reason; obstacleTo judges it by the rules of the war.
  return march.isForSiege || (march.isForWar && !isCityWar(world, march.mapId)) ||
         (isStandIn(march.roleId) && city.zhongli == 1 && factoryOf(world, corpsId)) ||
         obstacleTo(world, city, corpsId, arrival) != 0;
}

void checkAssault(Player& p, MarchingTroop& march, const AddTaskTroopReq&) {
  if (levelOf(p.role) < cityWarLevel) refuse(Code::CityLevelTooLow);
  const auto* city = cityOnTile(march.mapId, march.target);
  if (!city) refuse(Code::TargetGone);
  // A siege check replaces obstacleTo altogether. It sees isForSiege already set, but the target
  // fields of the march are filled in afterwards.
  const auto* siege = siegeOf(p.world, *city);
  march.isForSiege = siege != nullptr;
  if (siege) {
    siege->check(p, march);
  } else if (const auto obstacle = obstacleTo(p.world, *city, p.role.junTuanId, p.world.now)) {
    refuse(obstacle);
  }
  march.targetId = city->id;
  march.targetName = city->name;
  march.targetLv = city->lvl;
  march.isForWar = isCityWar(p.world, march.mapId);
  // Of the three kinds of attack, this marks just the raid.
  march.endsShield = !siege && !march.isForWar;
  if (isStandIn(p)) return;
  auto& warEnergy = warEnergyOf(p, march.mapId);
  // Payment comes after the checks, so a refused march costs nothing. Attacks left for the map's
  // war are used up first, and then the item pays.
  warEnergy > 0 ? void(--warEnergy) : take(p, ITEM_ENERGY, 1);
}

// For the corps that holds the city, if there is one.
void addLossNews(const Player& by, const ChengShiCfg& city, CorpsNewsId news) {
  // Reads the holder from the record, so it has to run before passCity puts the new corps there.
  if (const auto id = cityRecord(by.world, city.id).holder; by.world.all<Corps>().find(id))
    addCorpsNews(by.world, id, news, {by.role.jueSeMing, MailArgument::nameOf(city.id).encoded});
}

void damage(World& world, const ChengShiCfg& city, std::int64_t percent) {
  // The loss is a share of the full prosperity, not of what is left, and stops at the full value.
  // With 2000 in full and 1600 missing, a capture adds 600, which is cut to 2000.
  auto& missing = changeCity(world, city.id).damage;
  missing = std::min(city.prosperity, missing + city.prosperity * percent / 100);
}

void raid(Player& p, MarchingTroop& march, const ChengShiCfg& city) {
  // The loot is worked out before the fight and before damage lowers the prosperity that lootOf
  // scales it by.
  const auto loot = lootOf(p.world, city);
  if (!storm(p, march, city, loot)) return;
  auto& record = changeCity(p.world, city.id);
  for (const auto& item : withinLoad(loot, loadOf(p.world, march))) {
    record.robbed += item.count;
    did(p, Deed::Looted, item.count, item.id);
  }
  // The time in the record is what bars attacks; the event is set to come due at the same moment.
  record.protectedUntil = p.world.now + cityProtection;
  p.world.later(cityProtection, "cityProtectionEnds", city.id);
  damage(p.world, city, raidDamage);
  addLossNews(p, city, NewsCityRaided);
  // storm has used up the guards and the militia, so they are restored for the next attacker.
  musterDefenders(p.world, city);
  showCity(p.world, city);
}

// Serves a corps that holds the city as well as one that is still occupying it. For an occupier
// the record is not passed on here: its troop is recalled, and endOccupation clears the occupier
// once the troop has left.
void giveUp(Player& p, const ChengShiCfg& city) {
  const auto corpsId = p.role.junTuanId;
  tellOfLoss(p, {corpsId, city.id, city.kuafu, {tileOf(city)}});
  const auto there = troopsAt(p.world, city.kuafu, tileOf(city));
  recall(p.world, [&](auto& march) {
    return std::ranges::count(there, march.id) > 0 &&
           roleAt(p.world, march.roleId).junTuanId == corpsId;
  });
  if (cityRecord(p.world, city.id).holder == corpsId) passCity(p.world, city, 0);
}

void capture(Player& p, const ChengShiCfg& city) {
  while (const auto* held = city.zhongli == 1 ? factoryOf(p.world, p.role.junTuanId) : nullptr) {
    if (isStandIn(p)) return;
    giveUp(p, *held);
  }
  // Damage, merit and news come before passCity, because the news goes to the corps that still
  // holds the city. A city of level 4 brings 50 * 4 = 200 merit.
  damage(p.world, city, captureDamage);
  addCityMerit(p, city.kuafu, captureMeritPerLevel * city.lvl);
  addLossNews(p, city, NewsPlaceTaken);
  passCity(p.world, city, p.role.junTuanId, p.id);
}

void setOccupier(World& world, const ChengShiCfg& city, std::int64_t corpsId,
                 std::int64_t troopId) {
  // Zero for both ids ends an occupation. The record has to be written before updateSite, which
  // reads the occupier from it.
  auto& record = changeCity(world, city.id);
  record.occupier = corpsId;
  record.occupyingTroop = troopId;
  record.occupiedSince = world.now;
  updateSite(world, city);
  showCity(world, city);
}

std::int64_t defendingPower(const World& world, const ChengShiCfg& city) {
  std::int64_t sum = 0;
  for (const auto& each : defendersOf(world, city)) sum += each.troop.power();
  return sum;
}

void arrive(Player& p, MarchingTroop& march) {
  const auto& city = requiredRow<ChengShiCfg>(std::int32_t(march.targetId));
  if (const auto* siege = siegeOf(p.world, city)) return siege->arrive(p, march);
  if (isTooLate(p.world, march, city, p.world.now)) {
    // Somebody was faster, so the attack is given back. Stand-ins pay for none.
    if (march.isForWar && isCityWar(p.world, march.mapId) && !isStandIn(p))
      ++warEnergyOf(p, march.mapId);
    return sendMail(p, {.cfgId = calledOffMail, .args = {MailArgument::nameOf(city.id)}});
  }
  if (!isCityWar(p.world, march.mapId)) return raid(p, march, city);
  const auto before = defendingPower(p.world, city);
  const bool won = storm(p, march, city, {});
  // Measured before capture, because passCity musters fresh defenders and would hide the loss.
  // From 12000 down to 7000 is 5000 destroyed, worth 10 + 5000 / 50 = 110 merit; a lost attack
  // earns by the same formula.
  const auto destroyed = std::max<std::int64_t>(0, before - defendingPower(p.world, city));
  addCityMerit(p, march.mapId, leastMerit + destroyed / powerPerMerit, destroyed, won);
  if (!won) return showCity(p.world, city);
  if (city.zhongli != 1) return capture(p, city);
  if (cityRecord(p.world, city.id).holder == p.role.junTuanId) return;  // it has been relieved
  // The troop becomes an occupier of kind TROOP_FIGHT_CITY before the record names it.
  // endOccupation relies on that kind when the event of a beaten former occupier comes due.
  station(p.world, march, TROOP_FIGHT_CITY, factoryOccupation);
  setOccupier(p.world, city, p.role.junTuanId, march.id);
}

// Whoever defends a city in a war earns as much for the power destroyed as those who attack.
void rewardDefender(World& world, const Clash& clash) {
  const auto& report = clash.report;
  // Watchers hear of other fights too. The type is tested first, since cityOnTile is dereferenced
  // and needs the tile of a city. Defenders without a role have nobody to pay. An attacker's loss
  // of 2500 earns 50, without the minimum that attackers get.
  if (report.type != TROOP_CITY || !isCityWar(world, report.mapId) ||
      siegeOf(world, *cityOnTile(report.mapId, report.pos)) || !findRole(world, report.defId))
    return;
  Player defender(world, report.defId);
  addCityMerit(defender, report.mapId, clash.attackerLoss / powerPerMerit, clash.attackerLoss,
               !clash.won);
}

// Those whose troops stand in the city, and the members of its corps who may defend it.
std::vector<RoleId> threatenedBy(const World& world, const MarchingTroop& march) {
  const auto& city = requiredRow<ChengShiCfg>(std::int32_t(march.targetId));
  const auto own = roleAt(world, march.roleId).junTuanId;
  const auto* siege = siegeOf(world, city);
  // Nobody is warned of a march that will join those inside or turn back. Lateness is judged for
  // the time of arrival, not for now.
  if (siege ? siege->isInside(world, own) : isTooLate(world, march, city, march.until)) return {};
  auto ids = enemiesAt(world, march);
  const auto& record = cityRecord(world, city.id);
  const auto* corps = world.all<Corps>().find(record.occupier ? record.occupier : record.holder);
  // Branch cities take no garrisons. During a siege the attackers come without a pause, and its
  // window shows how it goes.
  if (!corps || siege || !getCityShuXingCfg(city.id)) return ids;
  // Members whose troops stand in the city are in the list already, so they are skipped here.
  for (const auto& seat : corps->members)
    if (isHuman(seat.roleId) && levelOf(roleAt(world, seat.roleId)) >= cityWarLevel &&
        std::ranges::count(ids, seat.roleId) == 0)
      ids.push_back(seat.roleId);
  return ids;
}

void finishOccupation(Player& p, MarchingTroop& march) {
  const auto& city = requiredRow<ChengShiCfg>(std::int32_t(march.targetId));
  const auto& record = cityRecord(p.world, city.id);
  // Both must still match: another troop may have taken over the occupation, or the occupation may
  // have been cleared.
  if (record.occupyingTroop == march.id && record.occupier == p.role.junTuanId) capture(p, city);
}

// This comes after the fight in which the occupier may have fallen, so its garrisons fight first.
void endOccupation(World& world, std::int64_t cityId) {
  const auto& city = requiredRow<ChengShiCfg>(std::int32_t(cityId));
  const auto& record = cityRecord(world, city.id);
  const auto* troop = world.all<MarchingTroop>().find(record.occupyingTroop);
  // Does nothing after a capture, which has cleared the occupier, or when a new occupier has moved
  // in. If corps B drives out corps A, the event for A finds B's troop of the right kind and
  // leaves it there.
  if (record.occupier != 0 && (!troop || troop->kind != TROOP_FIGHT_CITY))
    setOccupier(world, city, 0, 0);
}

ZlCityAtkInfoRsp attackInfo(const Player& p, std::int32_t cityId) {
  constexpr std::int32_t holdsAnother = 1, takesAnother = 2;
  ZlCityAtkInfoRsp info{cityId, std::int64_t(pauseOf(p.world, p.role.junTuanId))};
  for (const auto& city : config<ChengShiCfg>()) {
    if (city.zhongli != 1 || city.id == cityId || p.role.junTuanId == 0) continue;
    const auto& record = cityRecord(p.world, city.id);
    // Taking another factory outranks holding one. The maximum keeps a held city that comes later
    // in the table from turning a 2 back into a 1.
    if (record.holder == p.role.junTuanId) info.type = std::max(info.type, holdsAnother);
    if (record.occupier == p.role.junTuanId) info.type = takesAnother;
  }
  return info;
}

CityAbandonRsp abandon(Player& p, std::int32_t cityId) {
  const auto corpsId = corpsOf(p, CORPS_POS_2).id;
  const auto& city = requiredRow<ChengShiCfg>(cityId);
  if (city.zhongli != 1) refuse(Code::Impossible);
  // An occupier may give up what it doesn't hold yet; anybody else must hold the city, which
  // ownCity checks.
  if (cityRecord(p.world, cityId).occupier != corpsId) ownCity(p, cityId, CORPS_POS_2);
  giveUp(p, city);
  // The pause is set here and not in giveUp, so a corps that swaps factories in capture doesn't
  // have to wait.
  p.world.all<FactoryPause>().put(corpsId).until = p.world.now + abandonPause;
  return {cityId};
}

const Feature assaults([] {
  marchKind(TROOP_CITY,
            {.check = checkAssault, .arrive = arrive, .threatens = threatenedBy, .energy = 0});
  // The delay of 0 queues the event, so endOccupation runs after the step in which the troop left.
  marchKind(TROOP_FIGHT_CITY, {.arrive = finishOccupation, .leave = [](World& world, auto& march) {
                                 world.later(0, "occupationEnds", march.targetId);
                               }});
  due("occupationEnds", endOccupation);
  fightWatchers().push_back(rewardDefender);
  // No troop stays in a city for a side that its owner has left.
  onLeavingCorps([](Player& p, auto) {
    recall(p.world,
           [&](auto& march) { return march.roleId == p.id && march.kind == TROOP_FIGHT_CITY; });
  });
  answer<ZlCityAtkInfoReq>([](Player& p, auto& m) { return attackInfo(p, m.cityId); });
  answer<CityAbandonReq>([](Player& p, auto& m) { return abandon(p, m.cityId); });
});

}  // namespace

// Losses of the city outlast a failed attack: beaten guards leave the record and the militia keeps
// its survivors, so the next attacker goes on from there until musterDefenders restores them.
bool storm(Player& p, MarchingTroop& march, const ChengShiCfg& city,
           const std::vector<ItemCount>& spoils) {
  if (!beatDefenders(p, march)) return false;
  auto& record = changeCity(p.world, city.id);
  while (!record.guards.empty()) {
    // The guard's troop is looked up at the moment of the fight. One with no troop standing is
    // dropped without a fight; one who wins stays first in the list.
    if (const auto guard = strongestTroopOf(look(p.world, record.guards.front().roleId));
        guard.stands()) {
      const auto fought = clash(p, march, guard);
      conclude(p, fought);
      if (!fought.won) return false;
    }
    record.guards.erase(record.guards.begin());
  }
  // The militia has to be read before the flag is set. With the flag already set, militiaOf would
  // return the stored list, which is empty after a muster.
  record.militia = militiaOf(p.world, city);
  record.hasMilitiaFought = true;
  for (auto& troop : record.militia) {
    if (!troop.stands()) continue;
    auto fought = clash(p, march, troop);
    // The spoils go into the clash before conclude gets it. The address tells the last troop
    // apart, so the loop has to run by reference.
    if (fought.won && &troop == &record.militia.back())
      addSpoils(march, fought, withinLoad(spoils, loadOf(p.world, march)));
    conclude(p, fought);
    // A beaten troop leaves an empty one in its place. It no longer stands, and the others keep
    // the index by which defendersOf finds their full power.
    troop = fought.won ? Troop() : fought.survivors;
    if (!fought.won) return false;
  }
  return true;
}

}  // namespace server
