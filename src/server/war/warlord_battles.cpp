/*
 * Fits the warlord war into the ordinary marches of the cross-server map. The functions given to
 * mapWar describe a base, refuse what the war forbids, and handle pace, shields and repairs;
 * without a war most of them step aside. settleRaid and scoreDefense look at fights that are over,
 * and the rescue is a kind of march with one check at its start and another at its arrival.
 * Prosperity changes only through restoreProsperity and damageProsperity, which also look after
 * the ruin timer.
 */
#include <algorithm>

#include "kite/config/table.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/officer/officer.h"
#include "kite/rule/rates.h"
#include "kite/rule/role/role.h"
#include "kite/rule/world/tile_map.h"
#include "server/answer.h"
#include "server/armory/armory.h"
#include "server/bag/bag.h"
#include "server/officer/officers.h"
#include "server/rows.h"
#include "server/service/mail.h"
#include "server/topics.h"
#include "server/troop/formations.h"
#include "server/war/warlord.h"
#include "server/world/map.h"
#include "server/world/map_events.h"
#include "server/world/map_war.h"
#include "server/world/site.h"

// The marches of the warlord war: attacks, which are ordinary ones with other spoils, and rescues.
namespace server {
namespace {

using namespace GameDef;

constexpr std::int32_t rescueMail = 1724, rescuedMail = 1725;

JunFaFenZhengCfg settings() { return settingsOf<JunFaFenZhengCfg>(); }
bool isWar(const World& world) { return warlordState(world) != 0; }

void describeBase(const World& world, MapViewData& shown) {
  const auto& base = warlordBase(world, shown.playerId);
  if (!isWar(world) || !base.hasJoined) return;
  shown.fanRong = base.fanRong;
  shown.fanRongMax = settings().fanrong;
  shown.isProtected = isShieldedWarlord(world, base);
  shown.outState = base.isOut;
  shown.value = base.rescues;
}

std::int32_t obstacleTo(const World& world, RoleId victim) {
  const auto& base = warlordBase(world, victim);
  // 0 means that nothing is in the way, so without a war this adds no obstacle. In a war, attacks
  // are refused in all stages but the fighting.
  if (!isWar(world)) return 0;
  if (warlordState(world) != WarlordFighting) return Code::WarlordNotFighting;
  if (!base.hasJoined) return Code::TargetGone;
  if (base.isOut) return Code::WarlordTargetOut;
  return isShieldedWarlord(world, base) ? Code::TargetShielded : 0;
}

// Units that defend the base stay there, and low prosperity leaves less room for the others.
void checkTroop(const Player& p, const MarchingTroop& march) {
  const auto& base = warlordBase(p.world, p.id);
  const auto& serving = p.read<Officers>().serving;
  std::int64_t capacity = p.role.daiBing;
  for (const auto& placed : march.troop.officers)
    if (const auto officer = officerView(required(serving, std::int32_t(placed.id))))
      capacity += kite::capacityOf(*officer);
  // Low prosperity shrinks the whole sum, the role's own capacity and that of the officers alike.
  capacity = warlordCapacity(capacity, base.fanRong, settings().fanrong);

  const auto& defences = p.read<Formations>().defences;
  const auto defence = defences.find(CrossServerMap);
  // Capacity limits each place of the troop, but the defense needs the sum of each kind of unit.
  // Two places with 300 of the same kind pass a capacity of 400, and then 600 are compared with
  // what the defense leaves over.
  std::map<std::int32_t, std::int64_t> wanted;
  for (const auto& [place, id, amount] : march.troop.units()) {
    if (amount > capacity) refuse(Code::OverCapacity);
    wanted[id] += amount;
  }
  for (const auto& [id, amount] : wanted) {
    const auto stock = required(p.read<Armory>().stock, id);
    // A defense that grows makes do with what stays at home.
    if (defence != defences.end() && defence->second.growth != GrowsWithArmy &&
        amount > besideDefense(stock, id, defence->second.unitList))
      refuse(Code::WarlordUnitsDefend);
  }
}

void checkMarch(Player& p, const MarchingTroop& march) {
  if (!isWar(p.world)) return;
  activeWarlord(p);
  // activeWarlord lets the preparation of the war pass too, so the fighting has to be asked for
  // separately.
  if (warlordState(p.world) != WarlordFighting) refuse(Code::WarlordNotFighting);
  // A march can also go to something other than a player's base; then only the player's own base
  // and troop are checked.
  const bool isToBase = findRole(p.world, march.targetId) != nullptr;
  if (isToBase && warlordBase(p.world, march.targetId).isOut) refuse(Code::WarlordTargetOut);
  checkTroop(p, march);
}

void dropWarlordShield(Player& p) {
  if (!isWar(p.world) || !isShieldedWarlord(p.world, warlordBase(p.world, p.id))) return;
  changeWarlordBase(p).shieldedUntil = 0;
  // Otherwise the owner would be told later that a shield has ended which was dropped long before.
  p.cancel("warlordShield");
  tellWarlord(p);
}

void hasten(const World& world, March& pace) {
  if (warlordState(world) != WarlordFighting) return;
  pace.warlordFactor = pace.to == MarchTo::Rescue   ? settings().jiuyuansudu
                       : pace.to == MarchTo::Target ? settings().yidongsudu
                                                    : 0;
}

bool payForMove(Player& p) {
  if (isWarlordOpen(warlordState(p.world))) refuse(Code::Impossible);  // a skill does it
  return false;
}

void repair(Player& p, const ProsperRecoverReq& m) {
  auto& base = activeWarlord(p);
  const auto lost = warlordRecovery(base.fanRong, settings().fanrong);
  // Comes before the payment and the count, so a base with nothing to restore loses neither.
  if (lost.points == 0) refuse(Code::Impossible);
  if (base.repairs >= settings().self_recovery) refuse(Code::WarlordNoUses);
  m.type == 1 ? take(p, ITEM_GOLD, lost.gold) : take(p, ITEM_GEM, lost.gems);
  // Counted before restoreProsperity, which tells the owner the state of the base, this number
  // included.
  ++base.repairs;
  restoreProsperity(p, lost.points);
}

// A share of each resource, or of each the same part if the troop can't carry all.
std::vector<std::int64_t> rob(Player& p, Player& victim, std::int64_t load) {
  auto& from = changeWarlordBase(victim);
  auto& to = changeWarlordBase(p);
  // Must be taken before the loop, which shrinks the resources it is computed from.
  const auto exposed = part(from.wealth(), settings().lveduo, Round::Down);
  std::vector<std::int64_t> loot;
  for (std::size_t i = 0; i < from.resources.size(); ++i) {
    auto taken = part(from.resources[i], settings().lveduo, Round::Down);
    // Suppose the share is a tenth and the base holds 1000 and 3000, so 400 are exposed. A troop
    // that carries 200 takes 50 of the first 100 and 150 of the 300. As each part is rounded down,
    // the sum never exceeds the load. The division can't be by 0, because exposed is greater than
    // the load here.
    if (exposed > load) taken = divided(taken * load, exposed, Round::Down);
    from.resources[i] -= taken;
    to.resources[i] += taken;
    from.lost += taken;
    to.robbed += taken;
    loot.push_back(taken);
  }
  return loot;
}

void settleRaid(Player& p, Player& victim, MarchingTroop& march, Clash& fought) {
  if (!fought.won || march.mapId != CrossServerMap || warlordState(p.world) != WarlordFighting)
    return;
  // The leader before the robbery, for the comparison at the end.
  const RoleId leader = warlordBoard(p.world, WarlordRank::Players).entries.front().id;
  const auto loot = rob(p, victim, loadOf(p.world, march));
  auto& report = fought.report;
  // Loot is told by position: the first resource goes into the first field, and so on. The order
  // must follow that of the resources in a base, and another resource would need a field here.
  std::int64_t* const told[] = {&report.baoshi, &report.tie, &report.you, &report.tong,
                                &report.gui};
  std::int64_t sum = 0;
  for (std::size_t i = 0; i < loot.size(); ++i) sum += *told[i] = loot[i];
  addWarlordScore(p, settings().jifen);
  // Only the raider needs this call; the victim is told by damageProsperity.
  tellWarlord(p);

  const auto before = warlordBase(p.world, victim.id).fanRong;
  damageProsperity(victim, part(settings().fanrong, settings().sunhuai, Round::Up));
  // The loss that really happened, as prosperity stops at 0: a base with 30 left that is hit for
  // 50 reports 30.
  report.fanRong = before - warlordBase(p.world, victim.id).fanRong;
  victim.push(
      KfzShowTipNotify{KfzShowTipNotify::BaseRobbed, {p.role.jueSeMing, std::to_string(sum)}});
  // Both bases hold their new amounts by now, so the boards made from here on are right.
  showRichest(p.world);
  tellOfLeader(p.world, leader);
}

// Whoever beats off an attack on a base scores: its owner, or a comrade who guards it. Their battle
// report tells them whom they have beaten.
void scoreDefense(World& world, const Clash& fought) {
  const auto& report = fought.report;
  const bool isRaid = report.type == TROOP_PLAYER && report.mapId == CrossServerMap;
  // The fight is seen from the attacker's side: won means that the raid succeeded, and then the
  // defender gets no points.
  if (fought.won || !isRaid || warlordState(world) != WarlordFighting) return;
  Player defender(world, report.defId);
  addWarlordScore(defender, settings().jifen / 2);
  tellWarlord(defender);
}

// Why the base of that player can't be rescued; 0: it can.
std::int32_t obstacleToRescue(const Player& p, RoleId id) {
  const auto& base = warlordBase(p.world, id);
  if (!base.hasJoined) return Code::TargetGone;
  if (!areAllies(p.role, roleAt(p.world, id))) return Code::TargetNoAlly;
  return base.fanRong >= settings().fanrong || base.rescues >= settings().other_recovery
             ? Code::WarlordNoRescue
             : 0;
}

void checkRescue(Player& p, MarchingTroop& march, const AddTaskTroopReq&) {
  const auto id = march.mapId == CrossServerMap ? baseAt(p.world, march.mapId, march.target) : 0;
  if (id == 0 || id == p.id || !isWar(p.world)) refuse(Code::TargetGone);
  if (const auto obstacle = obstacleToRescue(p, id)) refuse(obstacle);
  // Kept so that arriveToRescue can tell whether the base on the tile is still the one that the
  // march set out for.
  march.targetId = id;
  march.targetName = roleAt(p.world, id).jueSeMing;
  march.targetLv = std::int32_t(levelOf(roleAt(p.world, id)));
}

void arriveToRescue(Player& p, MarchingTroop& march) {
  const auto there = baseAt(p.world, march.mapId, march.target);
  // Much can change on the way: the base may have moved, been knocked out, recovered or used up
  // its rescues, or its owner may have left the corps. So everything is checked again before the
  // rescue counts.
  if (there != march.targetId || warlordState(p.world) != WarlordFighting ||
      warlordBase(p.world, there).isOut || obstacleToRescue(p, there) != 0)
    refuse(Code::TargetGone);
  const auto rate = rescueCure(loadOf(p.world, march), settings().load, settings().other_cure);
  const auto before = warlordBase(p.world, there).fanRong;
  Player rescued(p.world, there);
  // Counted first, so that the message sent by restoreProsperity already has the new number.
  ++changeWarlordBase(rescued).rescues;
  restoreProsperity(rescued, part(settings().fanrong, rate, Round::Up));
  // A base that had lost little takes less than the troop has brought.
  const auto restored = warlordBase(p.world, there).fanRong - before;
  // At least 1, so that a small help isn't told as nothing. With a full prosperity of 1000, 4
  // points would round to 0 and are told as 1 percent, while 126 points give 13.
  const auto percent =
      std::max<std::int64_t>(1, divided(100 * restored, settings().fanrong, Round::Nearest));
  addWarlordScore(p, settings().jifen / 2);
  tellWarlord(p);
  rescued.push(
      KfzShowTipNotify{KfzShowTipNotify::BaseRescued, {p.role.jueSeMing, std::to_string(percent)}});
  sendMail(p, {rescueMail, {percent, rescued.role.jueSeMing}});
  sendMail(rescued, {rescuedMail, {p.role.jueSeMing, percent}});
}

const Feature warlordBattles([] {
  mapWar(CrossServerMap, {.describe = describeBase,
                          .obstacle = obstacleTo,
                          .check = checkMarch,
                          .dropShield = dropWarlordShield,
                          .hasten = hasten,
                          .payForMove = payForMove,
                          .repair = repair});
  // These two are called for other fights as well, so each checks the map and the stage by itself.
  raidWatchers().push_back(settleRaid);
  fightWatchers().push_back(scoreDefense);
  marchKind(TROOP_RESCUE,
            {.check = checkRescue, .arrive = arriveToRescue, .pace = MarchTo::Rescue, .energy = 0});
});

}  // namespace
}  // namespace server
