/*
 * Settles the fights of marches at their targets and keeps track of which corps holds which place.
 * Each fight runs through fightAt(), which lets the registered bonuses change copies of both
 * troops, holds the duel, books the losses and leaves the attacker's survivors in the march. The
 * caller gets a Clash whose report isn't filed yet; it may add spoils and then has to call
 * conclude(). Places are Site rows keyed by map and tile, and a missing row means that nobody
 * holds the place.
 */
#include "server/world/site.h"

#include <set>

#include "kite/rule/activity/task/ids.h"
#include "kite/rule/world/raid.h"
#include "kite/rule/world/tile_map.h"
#include "server/answer.h"
#include "server/campaign/fight.h"
#include "server/chat/chat.h"
#include "server/corps/corps.h"
#include "server/deeds.h"
#include "server/names.h"
#include "server/officer/officers.h"
#include "server/service/mail.h"
#include "server/service/merit.h"
#include "server/service/reports.h"
#include "server/world/map.h"

namespace server {

using namespace GameDef;

namespace {

// For these kinds the holder is a corps and is kept in a Site.
bool canBeHeld(std::int32_t type) {
  return type == TROOP_CITY || type == TROOP_MANOR || type == TROOP_JUDIAN;
}

// Tile 345 of map 2 gets the key 2000345. Keys stay distinct as long as positions are below
// 1000000.
std::int64_t siteId(std::int32_t mapId, std::int32_t pos) { return mapId * 1'000'000LL + pos; }

// Gives the survivors the strength that they have away from the place of the fight.
void dropBonuses(Troop& survivors, const Troop& before) {
  // Goes by index, so the duel has to leave the entries of an army in their order, even those that
  // have lost all their units.
  for (std::size_t i = 0; i < before.army.size(); ++i)
    survivors.army[i].strength = before.army[i].strength;
}

Clash fightAt(Player& p, MarchingTroop& march, const Troop& held, UnitsAre defenders) {
  if (march.endsShield) dropShield(p, march.mapId);  // which may have gone up on the way
  Troop attacker = march.troop, defender = held;
  // The bonuses change only the copies, so march.troop and held keep the plain strengths that are
  // restored below.
  for (const auto& bonus : fightBonuses()) bonus(p.world, march, attacker, defender);
  Duel result = duel(p.world, attacker, defender, {.purpose = march.kind});
  const auto target = getCfgById(march.targetId, march.mapId);
  const auto* robbers = config<JLShuXingCfg>().find(std::int32_t(march.targetId));
  const auto losses = robbers && robbers->box == 1
                          ? RobberBoxLosses
                          : lossRowOf(march.kind, march.mapId, target ? target->wzzd : NoZone);
  constexpr std::int64_t allAtAnyMorale = 20000;  // low morale lowers the rate
  const auto lostForGood = lossRate(losses);
  // Rates are parts of 10000: if 3000 are lost for good, 7000 can be repaired.
  const auto repairRate = lostForGood > 0 ? 10000 - lostForGood : allAtAnyMorale;
  // The report describes the duel with the bonuses in it, so this has to come before they are
  // dropped.
  auto fight = describeDuel(p.world, attacker, defender, result);
  did(p, Deed::DestroyedOnMap, unitsIn(defender.army) - unitsIn(result.defender.army));
  dropBonuses(result.attacker, march.troop);
  dropBonuses(result.defender, held);
  // From here on attacker is the troop as it was before the fight, without bonuses, and
  // march.troop holds its survivors. Losses and power are thus compared at plain strength on both
  // sides.
  attacker = std::exchange(march.troop, result.attacker);
  defender = held;
  bookLosses(p, attacker.army, result.attacker.army, repairRate, UnitsAre::Away);
  fight.atkAmmo = march.ammo;
  std::int64_t merit = 0;
  // Without a role behind the defender, as with monsters, there are no losses to book for it and
  // merit stays 0.
  if (findRole(p.world, defender.owner)) {
    Player other(p.world, defender.owner);
    bookLosses(other, defender.army, result.defender.army, repairRate, defenders);
    if (isHuman(other.id))
      did(other, Deed::DestroyedOnMap, unitsIn(attacker.army) - unitsIn(result.attacker.army));
    merit = meritFor(defender.power() - result.defender.power());
    gainMerit(p, merit);
  } else {
    fight.defLv = march.targetLv;
  }
  if (result.attackerWon()) earnMerit(p);
  return {result.attackerWon(),
          result.defender,
          {.type = march.kind,
           .atkId = p.id,
           .atkName = fight.atkerName,
           .atkJTName = fight.atkerJTName,
           .defId = defender.owner,
           .defName = fight.defName,
           .defJTName = fight.defJTName,
           .battleFieldId = march.targetId,
           .battleFieldName = nameToday(p.world, march.targetId, march.targetName),
           .pos = march.target,
           .mapId = march.mapId,
           .exploit = merit,
           .fight = fight},
          defender.units(),
          attacker.power() - result.attacker.power(),
          defender.power() - result.defender.power()};
}

}  // namespace

const Site* findSite(const World& world, std::int32_t mapId, std::int32_t pos) {
  return world.all<Site>().find(siteId(mapId, pos));
}

Site& changeSite(World& world, std::int32_t mapId, std::int32_t pos) {
  auto& site = world.all<Site>().put(siteId(mapId, pos));
  site.mapId = mapId;
  site.pos = pos;
  return site;
}

// The result is a corps for a place that can be held and a player for everything else. It is 0 if
// nobody is there or the tile has no object.
std::int64_t whoIsAt(const World& world, std::int32_t mapId, std::int32_t pos,
                     std::int64_t seenId) {
  const auto object = objectAt(world, mapId, pos);
  if (!object) return 0;
  if (object->type == TROOP_RES) {
    RoleId there = 0;
    for (const auto id : troopsAt(world, mapId, pos)) {
      const auto gatherer = world.all<MarchingTroop>().at(id).roleId;
      // With gatherers 5, 8 and 9 on the mine, seenId 8 gives 8, while seenId 3 gives 5, the
      // first.
      if (there == 0 || gatherer == seenId) there = gatherer;
    }
    return there;
  }
  if (!canBeHeld(object->type)) return object->playerId;
  const auto* site = findSite(world, mapId, pos);
  return site ? site->holder : 0;
}

void checkSeen(const Player& p, std::int32_t mapId, std::int32_t pos, std::int64_t seenId) {
  if (seenId == anybody) return;
  const auto object = objectAt(p.world, mapId, pos);
  // An empty tile passes, so a caller that needs an object there has to check for it.
  if (!object) return;
  const auto now = whoIsAt(p.world, mapId, pos, seenId);
  // At a mine the id is a player, so the test is for an ally; at a held place it is a corps and is
  // compared directly.
  const bool isOwnMine =
      object->type == TROOP_RES && now != 0 && areAllies(p.role, roleAt(p.world, now));
  const bool isOwnSite = canBeHeld(object->type) && now != 0 && now == p.role.junTuanId;
  if (now != seenId && !isOwnMine && !isOwnSite)
    refuse(now == 0 ? Code::TargetGone : Code::TargetChanged);
}

void tellOfLoss(Player& by, const LostPlace& lost) {
  constexpr std::int32_t givenUpNotice = 11, takenNotice = 12, givenUpMail = 1412, takenMail = 1413;
  const bool isGivenUp = lost.corpsId == by.role.junTuanId;
  const auto& name = by.role.jueSeMing;
  const auto place = MailArgument::nameOf(lost.placeId);
  if (by.world.all<Corps>().find(lost.corpsId)) {
    addCorpsNews(by.world, lost.corpsId, isGivenUp ? NewsPlaceGivenUp : NewsPlaceTaken,
                 {name, place.encoded});
    announce(by.world, {TopicKind::Corps, lost.corpsId}, isGivenUp ? givenUpNotice : takenNotice,
             {name, lost.placeId});
  }
  // A set, so that a player with several troops there gets one mail. Only troops that are still
  // stationed count, so they mustn't have been recalled yet.
  std::set<RoleId> owners;
  for (const auto& march : by.world.all<MarchingTroop>())
    if (!march.isMoving && march.mapId == lost.mapId &&
        std::ranges::count(lost.tiles, march.target) > 0 &&
        roleAt(by.world, march.roleId).junTuanId == lost.corpsId)
      owners.insert(march.roleId);
  owners.erase(by.id);  // the player who did it needs no mail
  for (const auto id : owners)
    sendMail(by.world, id, {.cfgId = isGivenUp ? givenUpMail : takenMail, .args = {name, place}});
}

Clash clash(Player& p, MarchingTroop& march, const Troop& defender) {
  return fightAt(p, march, defender, UnitsAre::InStock);
}

Clash clashWithTroop(Player& p, MarchingTroop& march, MarchingTroop& defender) {
  auto fought = fightAt(p, march, defender.troop, UnitsAre::Away);
  fought.report.fight.defAmmo = defender.ammo;
  defender.troop = fought.survivors;
  Player owner(p.world, defender.roleId);
  // Has to follow the assignment above, so that the survivors are counted and not the troop from
  // before the fight.
  countUnitsAway(owner);
  return fought;
}

std::vector<ItemCount> withinLoad(std::vector<ItemCount> loot, std::int64_t load) {
  std::int64_t total = 0;
  for (const auto& item : loot) total += item.count;
  // With a load of 1000, loot of 900 and 600 becomes 600 and 400. Fractions are cut off, so a
  // small item may end at 0, which addSpoils() skips. The product is formed in double because two
  // large 64-bit integers could overflow.
  if (total > load)
    for (auto& item : loot)
      item.count = std::int64_t(double(item.count) * double(load) / double(total));
  return loot;
}

void addSpoils(MarchingTroop& march, Clash& clash, const std::vector<ItemCount>& items) {
  for (const auto& item : items) {
    if (item.count <= 0) continue;
    march.carried.push_back(item);
    clash.report.fight.itemList.push_back({item.id, item.count});
  }
}

// A static inside a function exists from its first use, so features can register during static
// initialization, whichever file comes first.
std::vector<FightBonus>& fightBonuses() {
  static std::vector<FightBonus> all;
  return all;
}

std::vector<FightWatcher>& fightWatchers() {
  static std::vector<FightWatcher> all;
  return all;
}

void conclude(Player& p, const Clash& clash) {
  for (const auto& watcher : fightWatchers()) watcher(p.world, clash);
  fileFightReport(p.world, clash.report);
  p.push(ArmyBattleResultNotify{clash.report.type, clash.won});
}

bool beatDefenders(Player& p, MarchingTroop& march) {
  for (const auto id : troopsAt(p.world, march.mapId, march.target)) {
    if (const auto& held = p.world.all<MarchingTroop>().at(id); !held.defends || held.isMoving)
      continue;
    auto& defender = p.world.all<MarchingTroop>().change(id);
    // The march keeps its losses from one fight to the next, so a later defender meets only the
    // survivors.
    const auto fought = clashWithTroop(p, march, defender);
    conclude(p, fought);
    if (!fought.won) {
      showTroop(p.world, defender);
      return false;
    }
    sendHome(p.world, defender);
  }
  // Also reached if nobody defends the place.
  return true;
}

void describeGarrisons(const World& world, const std::vector<std::int64_t>& ids,
                       ScoutReportDetail& report) {
  for (const auto id : ids) {
    const auto& march = world.all<MarchingTroop>().at(id);
    if (march.defends) addDefender(march.troop, report);
  }
}

void addDefender(const Troop& troop, ScoutReportDetail& report) {
  ++report.garrisons;
  report.targetPower += troop.power();
}

}  // namespace server
