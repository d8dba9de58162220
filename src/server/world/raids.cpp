/*
 * Carries out attacks on players' bases. checkBase fixes the target when the troop leaves, and
 * defendersOf checks it again later and names those who defend it. On arrival the garrisons fight
 * first and then the owner's line-up; a win on the world map goes on to plunder. Other features
 * join in through raidWatchers, which are called before the fight is concluded.
 */
#include <algorithm>

#include "kite/rule/bag/item.h"
#include "kite/rule/commander/prosperity.h"
#include "kite/rule/common.h"
#include "kite/rule/rates.h"
#include "kite/rule/role/role.h"
#include "kite/rule/world/raid.h"
#include "server/answer.h"
#include "server/campaign/fight.h"
#include "server/deeds.h"
#include "server/service/mail.h"
#include "server/service/reports.h"
#include "server/troop/formations.h"
#include "server/world/map.h"
#include "server/world/map_events.h"
#include "server/world/map_war.h"
#include "server/world/site.h"

// Attacks on bases. Garrisons fight first, then the base's own defense; the winner plunders.
namespace server {
namespace {

using namespace GameDef;

constexpr std::int32_t plundered[] = {ITEM_GEM, ITEM_IRON, ITEM_PETROLEUM, ITEM_COPPER,
                                      ITEM_SILICON};

// A share of each resource, of what lies above the amount that is always safe.
std::vector<ItemCount> exposedOf(const Role& role) {
  std::vector<ItemCount> exposed;
  for (const auto id : plundered) {
    // With a safe amount of 1000 and a rate of 10%, a stock of 1555 exposes 55 and a stock of 800
    // exposes nothing.
    const auto above = role.*resourceItem(id)->attribute - commonCfg("raidSafeAmount");
    exposed.push_back(
        {id, part(std::max<std::int64_t>(0, above), commonCfg("raidLootRate"), Round::Down)});
  }
  return exposed;
}

// Why the base on that tile can't be attacked; 0: it can.
std::int32_t obstacleTo(const World& world, const MarchingTroop& march, RoleId victim) {
  // Comes first, because the checks below look up the victim's role and 0 stands for no base.
  if (victim == 0 || victim == march.roleId) return Code::TargetGone;
  // The alliance is checked before the shield. defendersOf may overlook a shield, and this order
  // keeps it from overlooking an alliance as well.
  if (areAllies(roleAt(world, march.roleId), roleAt(world, victim))) return Code::TargetIsAlly;
  if (isShielded(look(world, victim), march.mapId)) return Code::TargetShielded;
  return obstacleOnMap(world, march.mapId, victim);
}

void checkBase(Player& p, MarchingTroop& march, const AddTaskTroopReq&) {
  const RoleId victim = baseAt(p.world, march.mapId, march.target);
  if (const auto obstacle = obstacleTo(p.world, march, victim)) refuse(obstacle);
  // The victim is remembered by id, so that defendersOf notices when the base has left the tile.
  march.targetId = victim;
  march.targetName = roleAt(p.world, victim).jueSeMing;
  march.targetLv = std::int32_t(levelOf(roleAt(p.world, victim)));
  march.endsShield = true;
}

// The owner and whoever guards the base. Nobody while the attack would turn back there: the base
// may have moved away, be shielded or belong to an ally by now. An own attack that is fought
// earlier ends the shield.
std::vector<RoleId> defendersOf(const World& world, const MarchingTroop& march) {
  if (basePos(look(world, march.targetId), march.mapId) != march.target) return {};
  const auto obstacle = obstacleTo(world, march, march.targetId);
  // If the victim's own attack is due at 500 and this march ends at 600, the shield will be gone
  // by then, so the defenders count already.
  const bool outlastsShield = obstacle == Code::TargetShielded &&
                              nextOwnAttack(world, march.targetId, march.mapId) < march.until;
  if (obstacle != 0 && !outlastsShield) return {};
  auto ids = enemiesAt(world, march);
  // The owner is put first and is there even without garrisons, so an empty list can only mean
  // that the attack turns back.
  ids.insert(ids.begin(), march.targetId);
  return ids;
}

enum class Resistance : bool { None, Met };  // whether anybody defended the base

void plunder(Player& p, MarchingTroop& march, Player& victim, Clash& fought,
             Resistance resistance) {
  // Never more than the troop can carry. The resources leave the victim at once and reach the
  // attacker as spoils.
  const auto loot = withinLoad(exposedOf(victim.role), loadOf(p.world, march));
  for (const auto& [id, count] : loot) {
    victim.role.*resourceItem(id)->attribute -= count;
    did(p, Deed::Looted, count, id);
  }
  describeLoot(loot, fought.report);
  addSpoils(march, fought, loot);
  // An undefended base gives no experience, so raiding deserted bases yields resources alone.
  if (resistance == Resistance::Met)
    addSpoils(march, fought, {{ITEM_EXPERIENCE, raidExperience(levelOf(p.role), march.targetLv)}});

  const auto before = victim.role.fanRong;
  const auto damage = part(victim.role.fanRongMax, commonCfg("raidProsperityRate"), Round::Up);
  setProsperity(victim.role, before - damage, victim.role.fanRongLv);
  // Reports the prosperity really lost, which can be less than the damage. With 30 left and damage
  // of 50, a fall to 0 is reported as 30.
  fought.report.fanRong = before - victim.role.fanRong;
  // Requires that this raid brought the prosperity down to 0; a base that was already a ruin stays
  // where it is.
  if (before > 0 && victim.role.fanRong == 0) {  // a ruin is driven off its tile
    constexpr std::int32_t drivenOffMail = 11;
    placeBase(victim, WorldMap, randomFreeTile(p.world));
    victim.push(BeatFlyNotify{1, p.role.jueSeMing});
    // Read after placeBase, so the mail names the new tile.
    const auto [x, y] = WorldUtil::numToTile(std::int32_t(victim.role.zuoBiao));
    sendMail(victim, {.cfgId = drivenOffMail, .args = {p.role.jueSeMing, x, y}});
  }
}

void arriveAtBase(Player& p, MarchingTroop& march) {
  // The situation may have changed since departure, so the target is checked once more before
  // anything is counted.
  if (defendersOf(p.world, march).empty()) refuse(Code::TargetGone);
  did(p, Deed::BaseAttacked);
  // Has to be asked before the garrisons fight, as beaten ones may be gone afterwards.
  const bool hadGarrison = !enemiesAt(p.world, march).empty();
  // A troop stopped by the garrisons goes no further: the base's own line-up stays out of it and
  // nothing is plundered.
  if (!beatDefenders(p, march)) return;
  Player victim(p.world, march.targetId);
  const auto defence = defenceLineUp(victim.state(), march.mapId);
  // Judged before the fight, because losses would change the state it is measured by.
  const bool wasWeak = isOutgrown(victim.state(), defence, Muster::AtHome);
  auto fought = clash(p, march, troopOf(victim.state(), defence));
  // Noted in the report before wearAmmo uses up the ammunition and possibly the last of it.
  if (hasAmmo(victim.state(), defence)) fought.report.fight.defAmmo = {defence.ammoInfo.key, 1};
  wearAmmo(victim, defence);
  if (fought.won && wasWeak)
    fought.report.fight.loseReason = OutgrownDefence;
  else if (fought.defenders.empty())
    fought.report.fight.loseReason = NobodyAtHome;
  if (fought.won) did(p, Deed::BaseBeaten);
  // Garrisons count as resistance even when the base's own line-up was empty.
  const auto resistance = Resistance(hadGarrison || !fought.defenders.empty());
  if (fought.won && march.mapId == WorldMap) plunder(p, march, victim, fought, resistance);
  // Watchers get the fight after the plunder and may still change it, since conclude comes last.
  for (const auto& seen : raidWatchers()) seen(p, victim, march, fought);
  conclude(p, fought);
}

void scoutBase(Player& p, ScoutReportDetail& report) {
  const State& base = look(p.world, report.targetId);
  if (report.targetId == p.id) refuse(Code::Impossible);
  if (isShielded(base, report.mapId)) refuse(Code::TargetShielded);
  // Unlike an attack, scouting is not refused for allies, because this asks obstacleOnMap instead
  // of obstacleTo.
  if (const auto obstacle = obstacleOnMap(p.world, report.mapId, report.targetId)) refuse(obstacle);
  describeDefender(p.world, defenceOf(base, report.mapId), report);
  // Resources are described just for the world map, the one place where arriveAtBase plunders.
  if (report.mapId == WorldMap) describeLoot(exposedOf(base.get<Role>()), report);
  describeGarrisons(p.world, troopsAt(p.world, report.mapId, report.pos), report);
}

const Feature raids([] {
  marchKind(TROOP_PLAYER, {.check = checkBase, .arrive = arriveAtBase, .threatens = defendersOf});
  mapObjectKind(TROOP_PLAYER, {.scout = scoutBase});
});

}  // namespace

std::vector<RaidWatcher>& raidWatchers() {
  // Created on the first call, so features in other files can add themselves during startup, in
  // whatever order the files are initialized.
  static std::vector<RaidWatcher> all;
  return all;
}

}  // namespace server
