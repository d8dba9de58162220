/*
 * Takes a troop through a mine from request to return, and keeps speeds, shares and map data in
 * step for all who gather there. checkMine vets the request; arriveAtMine judges the place anew,
 * has any fight and stations the troop under a gathering kind. From then on assignWork is the hub:
 * the march watcher, the sharesEnd timer and a change of corps all lead to it. What a troop holds
 * is not counted tick by tick but worked out from its progress, since, rate and quota, so
 * bookGathered has to run before a new rate or quota is set. leaveMine turns the final amount into
 * cargo and score.
 */
#include <algorithm>
#include <cmath>
#include <set>

#include "kite/message/world/manor.h"
#include "kite/message/world/world.h"
#include "kite/rule/activity/task/ids.h"
#include "kite/rule/rates.h"
#include "kite/rule/role/name.h"
#include "kite/rule/role/role.h"
#include "kite/rule/world/map_events.h"
#include "kite/rule/world/raid.h"
#include "server/activity/special/benefits.h"
#include "server/answer.h"
#include "server/campaign/fight_office.h"
#include "server/corps/corps.h"
#include "server/days.h"
#include "server/deeds.h"
#include "server/service/reports.h"
#include "server/topics.h"
#include "server/world/map.h"
#include "server/world/map_events.h"
#include "server/world/mines.h"
#include "server/world/site.h"

// Gathering. A troop beats a mine's guards, or whoever gathers there, and fills its load. In a
// shared mine up to three members of a corps work side by side, each of them faster. The mines of a
// territory belong to the corps that holds it, and run out every day.
namespace server {
namespace {

using namespace GameDef;

constexpr auto sharesEnd = "mineSharesEnd";

// What has been taken out of a mine that runs out. Its id is the tile.
struct MineYield {
  std::int64_t id = 0;
  // The day that `taken` counts for. Once it is over, leftAt ignores the entry and divideRest
  // starts it again from 0, so a mine that nobody visits refills without a timer.
  std::int32_t day = 0;
  // Only what has been booked. What troops have dug since then is extra, and leftAt subtracts it
  // separately.
  double taken = 0;
};

bool gathers(std::int32_t kind) { return kind == TROOP_GATHER || kind == TROOP_MANOR_KUANG_GATHER; }

// Refuses if the tile has no mine, which suits requests and arrivals. leaveMine, scoreGathered and
// assignWork ask mineAt themselves and do without the mine if it is gone.
const KuangDianCfg& mineOf(const MarchingTroop& march) {
  const auto* mine = tileMap(march.mapId).mineAt(march.target);
  if (!mine) refuse(Code::TargetGone);
  return *mine;
}

// Keeps the order of troopsAt, so front() is whoever set out first. welcomeFor and mineDataOf let
// that player stand for the whole group.
std::vector<RoleId> gatherersAt(const World& world, std::int32_t mapId, std::int32_t pos) {
  std::vector<RoleId> ids;
  for (const auto id : troopsAt(world, mapId, pos))
    ids.push_back(world.all<MarchingTroop>().at(id).roleId);
  return ids;
}

double gatheredBy(const World& world, const MarchingTroop& march) {
  // The rate is per minute, hence the 60. With progress 100, a rate of 120 and 30 seconds since
  // the last booking, the troop has 160, unless its load or its quota is lower.
  return std::min({double(loadOf(world, march)), march.quota,
                   march.progress + std::max(0.0, world.now - march.since) * march.rate / 60});
}

// 0 for a mine that never runs out.
double leftAt(const World& world, std::int32_t mapId, std::int32_t pos) {
  const auto* mine = mapId == WorldMap ? tileMap().mineAt(pos) : nullptr;
  if (!mine || mine->reserve == 0) return 0;
  const auto* yield = world.all<MineYield>().find(pos);
  double left = double(mine->reserve);
  if (yield && yield->day == dayOf(world)) left -= yield->taken;
  // Booked amounts are in `taken` already, so only the unbooked part of each troop goes off here.
  // A reserve of 1000 with 300 taken today and two troops that have dug 50 each since their
  // booking leaves 600.
  for (const auto id : troopsAt(world, mapId, pos)) {
    const auto& march = world.all<MarchingTroop>().at(id);
    left -= gatheredBy(world, march) - march.progress;
  }
  return std::max(0.0, left);
}

MapMineData mineDataOf(const World& world, std::int32_t mapId, std::int32_t pos) {
  MapMineData mine{pos, gatherersAt(world, mapId, pos)};
  mine.left = std::int64_t(leftAt(world, mapId, pos));
  if (mine.idList.empty()) return mine;
  mine.playerName = roleAt(world, mine.idList.front()).jueSeMing;
  mine.junTuanId = roleAt(world, mine.idList.front()).junTuanId;
  return mine;
}

enum class Welcome { Empty, Enemies, Allies, AlreadyThere, NoRoom };

// welcomeFor sees only stationed troops. This finds one that is still on its way, so that a player
// doesn't send two to the same mine.
bool hasSentAnother(const World& world, const MarchingTroop& wanted) {
  for (const auto& march : world.all<MarchingTroop>())
    if (march.roleId == wanted.roleId && march.isMoving && !march.isHomeward &&
        march.mapId == wanted.mapId && march.target == wanted.target)
      return true;
  return false;
}

// The player's own troop is looked for before allies, because areAllies is also true for two
// troops of one corps member. An ally's mine that isn't shared gives NoRoom, so comrades don't
// fight over it.
Welcome welcomeFor(const Player& p, const MarchingTroop& march) {
  const auto there = gatherersAt(p.world, march.mapId, march.target);
  if (there.empty()) return Welcome::Empty;
  if (std::ranges::count(there, p.id) > 0) return Welcome::AlreadyThere;
  if (!areAllies(p.role, roleAt(p.world, there.front()))) return Welcome::Enemies;
  const bool hasRoom = mineOf(march).zudui == KuangDianCfg::shared && there.size() < mostGatherers;
  return hasRoom ? Welcome::Allies : Welcome::NoRoom;
}

// Runs when the troop sets out and again when it arrives, since a territory can change hands in
// between.
void checkAccess(const Player& p, const MarchingTroop& march) {
  const auto& mine = mineOf(march);
  if (mine.wzzd != ManorZone) return checkZoneIsOpen(p.world, mine.wzzd);
  const auto* territory = territoryAt(march.target);
  const auto* tower = territory ? findSite(p.world, WorldMap, towerOf(*territory)) : nullptr;
  // The test for 0 matters: a player without a corps has 0 as well, and would otherwise match a
  // tower that nobody holds.
  if (!tower || tower->holder == 0 || tower->holder != p.role.junTuanId)
    refuse(Code::TerritoryOfOthers);
}

// Nothing is reserved here. Two allies can both set out for the last free place; arriveAtMine asks
// welcomeFor again, and whoever comes second is refused.
void checkMine(Player& p, MarchingTroop& march, const AddTaskTroopReq& m) {
  const auto& mine = mineOf(march);
  const bool isInTerritory = mine.wzzd == ManorZone;
  // Each kind of request has its own mines: TROOP_MANOR_KUANG those of a territory, TROOP_RES the
  // others.
  if (isInTerritory != (m.type == TROOP_MANOR_KUANG)) refuse(Code::Impossible);
  if (!isInTerritory && mine.lvl > openMineLevel(p.world)) refuse(Code::MineNotOpen);
  checkAccess(p, march);
  const auto welcome = welcomeFor(p, march);
  if (welcome == Welcome::AlreadyThere || hasSentAnother(p.world, march))
    refuse(Code::AlreadyThere);
  if (welcome == Welcome::NoRoom) refuse(Code::MineFull);
  if (welcome == Welcome::Allies) march.seenId = p.id;  // it attacks nobody, whoever comes later
  march.endsShield = welcome == Welcome::Enemies && march.mapId == WorldMap;
  march.targetId = mine.id;
  march.targetName = mine.name;
  march.targetLv = mine.lvl;
  if (!isInTerritory) hastenForWarOffice(p, march, FightOfficeCfg::Mines);
}

Troop guardsAt(const KuangDianCfg& mine) {
  return monsterTroop(mine.id, mine.name, guardsOf(mine));
}

bool beatGuards(Player& p, MarchingTroop& march) {
  const auto& mine = mineOf(march);
  auto fought = clash(p, march, guardsAt(mine));
  if (fought.won) addSpoils(march, fought, mine.item);
  conclude(p, fought);
  return fought.won;
}

// Those whom the troop came to attack, or who gather there for the same corps. Whoever else is in
// the mine by now has nothing to fear.
std::vector<RoleId> defendersOf(const World& world, const MarchingTroop& march) {
  auto ids = enemiesAt(world, march);
  // areOnOneSide is false for 0, so a march with seenId 0 finds no defenders. One that went to
  // join allies has its owner as seenId, and no enemy is on the owner's side, so it finds none
  // either.
  std::erase_if(ids, [&](RoleId id) { return !areOnOneSide(world, id, march.seenId); });
  return ids;
}

// Stand-ins soon make room for others, but in a shared mine they keep the players of their corps
// company. A player's own troop stays until it is recalled.
double standInShift(const Player& p, const KuangDianCfg& mine) {
  const auto* corps = p.world.all<Corps>().find(p.role.junTuanId);
  return mine.zudui == mine.shared && corps && hasHumans(*corps) ? 2 * secondsOfHour : 600;
}

// A refusal or a lost fight ends without station(), and so the troop goes home.
void arriveAtMine(Player& p, MarchingTroop& march) {
  checkAccess(p, march);
  const auto welcome = welcomeFor(p, march);
  if (welcome == Welcome::Enemies && defendersOf(p.world, march).empty()) refuse(Code::TargetGone);
  if (welcome == Welcome::AlreadyThere || welcome == Welcome::NoRoom) refuse(Code::MineFull);
  // The guards are back once the gatherers have left. Whoever set out to meet the gatherers has not
  // seen them, so the troop fights only if it is stronger.
  if (welcome == Welcome::Empty && march.seenId != 0 &&
      guardsAt(mineOf(march)).power() > march.troop.power())
    refuse(Code::TargetGone);
  if (welcome == Welcome::Empty) march.endsShield = false;  // it meets no player
  // At most one battle takes place: none among allies, the guards in an empty mine, the gatherers
  // in a hostile one. Winning against gatherers doesn't bring on the guards as well.
  if (welcome == Welcome::Allies || (welcome == Welcome::Empty && beatGuards(p, march)) ||
      (welcome == Welcome::Enemies && beatDefenders(p, march))) {
    // Read before station(), which gives the march its new kind.
    const bool isInTerritory = march.kind == TROOP_MANOR_KUANG;
    if (!isInTerritory) reportToWarOffice(p, FightOfficeCfg::Mines, march.targetLv);
    station(p.world, march, isInTerritory ? TROOP_MANOR_KUANG_GATHER : TROOP_GATHER,
            isStandIn(p) ? standInShift(p, mineOf(march)) : 0);
  }
}

// Brings what a troop has gathered up to date, and takes it out of the mine.
void bookGathered(World& world, MarchingTroop& march) {
  // The mine loses only the growth since the last booking: 160 now after 100 then adds 60 to
  // `taken`. Progress is raised after that, or the difference would be 0.
  const double amount = gatheredBy(world, march);
  if (march.kind == TROOP_MANOR_KUANG_GATHER)
    world.all<MineYield>().put(march.target).taken += amount - march.progress;
  march.progress = amount;
  march.since = world.now;
}

// Each gatherer may take an equal part of what is left. When a part is used up, what others could
// not carry is divided again; an empty mine refills at midnight.
void divideRest(World& world, std::int32_t pos, const std::vector<std::int64_t>& troops) {
  constexpr double nothing = 1;
  auto& yield = world.all<MineYield>().put(pos);
  const auto today = dayOf(world);
  // Relies on all troops having been booked just before. What they dug before midnight is then
  // part of the old total and goes with it; booked later, it would come off the new day's reserve.
  if (std::exchange(yield.day, today) != today) yield.taken = 0;
  const double left = double(tileMap().mineAt(pos)->reserve) - yield.taken;
  std::vector<MarchingTroop*> working;
  for (const auto id : troops) {
    auto& march = world.all<MarchingTroop>().change(id);
    // First every quota drops to what the troop already has. Those with a full load, and everybody
    // in an empty mine, thus stand still until the next division.
    march.quota = march.progress;
    if (march.progress < double(loadOf(world, march))) working.push_back(&march);
  }
  // All loads are full, so no part can run out. The next troop that comes or goes leads here again
  // and sets the timer if it is needed.
  if (working.empty()) return world.cancel(sharesEnd, pos);
  // Midnight is the latest moment to divide again, even if no part is used up by then.
  double seconds = timeOn(today + 1) - world.now;
  for (auto* march : working) {
    if (left < nothing) break;
    // Example: 900 are left for three troops, so each may take 300 more. At 60 a minute, one with
    // room for only 100 is full after 100 seconds and the timer fires. By then 300 are gone, and
    // the other two share the remaining 600, again 300 each.
    march->quota += left / double(working.size());
    const double most = std::min(march->quota, double(loadOf(world, *march)));
    const double ends = march->since + (most - march->progress) * 60 / march->rate;
    // At least a second, so that a rounding error can't make the timer fire over and over at the
    // same moment.
    seconds = std::min(seconds, std::max(1.0, ends - world.now));
  }
  world.later(seconds, sharesEnd, pos);
}

// What a troop has gathered since the last time scores for its owner, and for the corps that the
// owner is in or is just leaving.
void scoreGathered(Player& owner, MarchingTroop& march) {
  const auto* mine = tileMap(march.mapId).mineAt(march.target);
  // The tiny addition keeps a sum such as 299.9999999 from being cut to 299. `counted` then
  // prevents scoring twice: if 120 scored when the owner left a corps and the troop ends with 200,
  // only 80 score now.
  const auto amount = std::int64_t(march.progress + 1e-6);
  const auto gained = amount - std::exchange(march.counted, amount);
  if (!mine || gained <= 0) return;
  did(owner, Deed::Gathered, gained, resourceOf(*mine));
  scoreInZone(owner, mine->wzzd, gained);
}

void leaveMine(World& world, MarchingTroop& march) {
  const auto* mine = tileMap(march.mapId).mineAt(march.target);
  // Has to happen while the march still has its gathering kind, which tells bookGathered whether
  // to take the amount out of a reserve.
  bookGathered(world, march);
  const auto amount = std::int64_t(march.progress + 1e-6);
  march.progress = double(amount);  // for those who watch it leave
  if (!mine || amount <= 0) return;
  Player owner(world, march.roleId);
  const auto bonus = isStandIn(owner) ? 0 : gatheredLoadBonus(owner);
  // The bonus enlarges the cargo but not the score. With 1000 gathered and a bonus of 500, which
  // is in ten-thousandths, the owner gets 1050 and scores for 1000.
  march.carried.push_back({resourceOf(*mine), part(amount, 10000 + bonus, Round::Down)});
  scoreGathered(owner, march);
  did(owner, Deed::GatheringDone);
}

void describeGathering(const World& world, const MarchingTroop& march, TaskTroopInfo& info) {
  info.time = std::int64_t(std::ceil(march.since));  // so that it never looks full too early
  info.valueSpeed = std::int64_t(march.rate);
  info.valueMax = loadOf(world, march);
  info.valueCur = std::int64_t(march.progress);
  // True when the mine, not the load, has stopped the troop: with a quota of 300 and a load of
  // 500, it is over once progress is above 299. A full load is no reason to set it.
  info.isGatherOver = march.progress + 1 > march.quota && march.progress < double(info.valueMax);
  for (const auto id : troopsAt(world, march.mapId, march.target)) {
    const auto& other = world.all<MarchingTroop>().at(id);
    const auto& role = roleAt(world, other.roleId);
    // Counts the troop itself too, while the list below has only the others.
    ++info.corpsMemberTtl;
    if (id != march.id) {
      info.corpsMembers.push_back({std::int32_t(role.touXiang), role.jueSeMing,
                                   std::int32_t(levelOf(role)), other.troop.power()});
    }
  }
}

CorpsMineInfo corpsMineOf(const World& world, const Site& site) {
  return {site.pos, std::int32_t(troopsAt(world, site.mapId, site.pos).size()), site.name};
}

void passSite(World& world, std::int32_t pos, std::int64_t corpsId) {
  auto& site = changeSite(world, WorldMap, pos);
  // A new holder makes the old corps lose the entry, which goes out with nothing but its tile, and
  // the name that it gave. With the same holder the name stays and the corps just gets the current
  // entry.
  if (site.holder != corpsId) {
    tell(world, {TopicKind::Corps, site.holder}, CorpsMineListNotify{{{pos}}});
    site.holder = corpsId;
    site.name.clear();
  }
  tell(world, {TopicKind::Corps, corpsId}, CorpsMineListNotify{{corpsMineOf(world, site)}});
}

// Whenever somebody comes or goes, all who gather there get a new speed.
void assignWork(World& world, std::int32_t mapId, std::int32_t pos) {
  const auto* mine = tileMap(mapId).mineAt(pos);
  if (!mine) return;
  const auto troops = troopsAt(world, mapId, pos);
  for (const auto id : troops) {
    auto& march = world.all<MarchingTroop>().change(id);
    // A rate of 0 means that the troop has just come and has dug nothing yet. The others are
    // booked at their old speed before they get the new one.
    if (march.rate > 0) bookGathered(world, march);
    // The bonus for company is in percent, the other in ten-thousandths, and they multiply: a
    // speed of 100 with 20 and 1000 becomes 120 and then 132.
    const auto speed = mine->speed * (100 + gatherBonus(std::ssize(troops))) / 100;
    march.rate = double(part(speed, 10000 + gatheringSpeedBonus(world), Round::Down));
  }
  if (mine->reserve > 0) divideRest(world, pos, troops);
  // Comes after the division, because describeGathering compares progress with the new quota.
  for (const auto id : troops) showTroop(world, world.all<MarchingTroop>().at(id));
  const auto data = mineDataOf(world, mapId, pos);
  tellAround(world, mapId, pos, MapViewMineNotify{mapId, {data}});
  // In an empty mine data.junTuanId is 0, which frees the site and clears its name.
  if (mine->zudui == mine->shared && mapId == WorldMap) passSite(world, pos, data.junTuanId);
}

// Leaves out the mines of territories, so the handlers for a change of corps don't touch those
// troops. Returns ids, because the callers change marches while they go through the list.
std::vector<std::int64_t> gatheringFor(const Player& p) {
  std::vector<std::int64_t> working;
  for (const auto& march : p.world.all<MarchingTroop>())
    if (march.roleId == p.id && march.kind == TROOP_GATHER) working.push_back(march.id);
  return working;
}

// A mine goes with its only gatherer to the new corps. From a shared mine the gatherer's troop
// comes home.
void onNewCorps(Player& p) {
  for (const auto id : gatheringFor(p)) {
    auto& march = p.world.all<MarchingTroop>().change(id);
    // The role has its new corps by now, so former comrades count as strangers here. If there is
    // nobody else, assignWork passes the mine on to the new corps.
    const auto there = gatherersAt(p.world, march.mapId, march.target);
    const bool isShared = std::ranges::any_of(there, [&](RoleId other) {
      return other != p.id && !areAllies(p.role, roleAt(p.world, other));
    });
    if (isShared) {
      sendHome(p.world, march);
    } else {
      assignWork(p.world, march.mapId, march.target);
    }
  }
}

// Empty mines too, or the client would go on showing who gathered there at its last look.
void showMines(Player& p, std::int32_t viewed, MapViewPlayerRsp& answer) {
  std::set<std::int32_t> held;
  for (const auto& march : p.world.all<MarchingTroop>())
    if (gathers(march.kind) && march.mapId == answer.mapId) held.insert(march.target);
  const auto& tiles = tileMap(answer.mapId);
  for (const auto& [pos, id] : tiles.objects())
    if (isInView(viewed, pos) && tiles.mineAt(pos))
      answer.mapMineDataList.push_back(held.contains(pos) || tiles.mineAt(pos)->reserve > 0
                                           ? mineDataOf(p.world, answer.mapId, pos)
                                           : MapMineData{pos});
}

void scoutMine(Player& p, ScoutReportDetail& report) {
  const auto& mine = *tileMap(report.mapId).mineAt(report.pos);
  checkZoneIsOpen(p.world, mine.wzzd);
  const auto troops = troopsAt(p.world, report.mapId, report.pos);
  // With nobody there, the guards are what an attacker would meet. Otherwise the first troop is
  // described as the defender and the rest as its garrisons.
  if (troops.empty()) return describeDefender(p.world, guardsAt(mine), report);
  const auto& first = p.world.all<MarchingTroop>().at(troops.front());
  if (areOnOneSide(p.world, p.id, first.roleId)) refuse(Code::TargetIsAlly);
  report.head = std::int32_t(roleAt(p.world, first.roleId).touXiang);
  describeDefender(p.world, first.troop, report);
  describeGarrisons(p.world, {troops.begin() + 1, troops.end()}, report);
}

MapSearchKdRsp findMine(Player& p, const MapSearchKdReq& m) {
  // Troops on their way count too, so the search doesn't suggest a mine that somebody is about to
  // reach. Those going home no longer block their target.
  std::set<std::int32_t> taken;
  for (const auto& march : p.world.all<MarchingTroop>())
    if (!march.isHomeward && march.mapId == WorldMap) taken.insert(march.target);
  std::optional<std::pair<std::int64_t, std::int32_t>> nearest;
  for (const auto& [pos, id] : tileMap().objects()) {
    const auto* mine = tileMap().mineAt(pos);
    if (!mine || mine->lvl != m.level || (m.type != 0 && mine->leixing != m.type) ||
        mine->wzzd != NoZone || taken.contains(pos))
      continue;
    // Pairs compare by distance first and then by tile, so of two mines equally far away the lower
    // tile wins, whatever the order of the objects.
    const std::pair found{WorldUtil::squaredDistance(std::int32_t(p.role.zuoBiao), pos), pos};
    if (!nearest || found < *nearest) nearest = found;
  }
  return {nearest ? nearest->second : 0, m.isChangeScene};
}

CorpsMineNameRsp rename(Player& p, const CorpsMineNameReq& m) {
  const auto* held = findSite(p.world, WorldMap, m.pos);
  if (!held || held->holder == 0 || !tileMap().mineAt(m.pos) ||
      std::ranges::count(gatherersAt(p.world, WorldMap, m.pos), p.id) == 0 || m.name.empty() ||
      !fitsOnLine(m.name, longestMineName) || m.name.find_first_of("#<>|") != std::string::npos)
    refuse(Code::Impossible);
  changeSite(p.world, WorldMap, m.pos).name = m.name;
  // With an unchanged holder this keeps the new name and tells the corps about it.
  passSite(p.world, m.pos, held->holder);
  return {m.pos, m.name};
}

const Feature mines([] {
  for (const auto kind : {TROOP_RES, TROOP_MANOR_KUANG})
    marchKind(kind, {.check = checkMine, .arrive = arriveAtMine, .threatens = defendersOf});
  for (const auto kind : {TROOP_GATHER, TROOP_MANOR_KUANG_GATHER})
    marchKind(kind, {.leave = leaveMine, .describe = describeGathering});
  watchesMarches([](World& world, const MarchingTroop& changed, std::int32_t formerKind) {
    // The present kind catches those who arrive. Those who leave have another kind already, so
    // only the former one shows that they were gathering; their target still names the mine.
    if (gathers(changed.kind) || gathers(formerKind))
      assignWork(world, changed.mapId, changed.target);
  });
  changed<Role>([](Player& p, const Role& was) {
    if (was.junTuanId != p.role.junTuanId) onNewCorps(p);
  });
  // Settles the score while it can still go to the corps that is being left. The troop may go on
  // gathering; `counted` keeps this part from scoring again.
  onLeavingCorps([](Player& p, auto) {
    for (const auto id : gatheringFor(p)) {
      auto& march = p.world.all<MarchingTroop>().change(id);
      bookGathered(p.world, march);
      scoreGathered(p, march);
    }
  });
  // The id of the timer is the tile. assignWork books everybody and then divides anew.
  due(sharesEnd, [](World& world, auto pos) { assignWork(world, WorldMap, std::int32_t(pos)); });
  mapObjectKind(TROOP_RES, {.viewed = showMines, .scout = scoutMine});
  answer<MapSearchKdReq>([](Player& p, auto& m) { return findMine(p, m); });
  answer<CorpsMineNameReq>([](Player& p, auto& m) { return rename(p, m); });
  answer<CorpsMineListReq>([](Player& p, auto&) {
    CorpsMineListRsp answer;
    for (const auto& site : p.world.all<Site>())
      if (site.holder != 0 && site.holder == p.role.junTuanId && site.mapId == WorldMap &&
          tileMap().mineAt(site.pos))
        answer.infoList.push_back(corpsMineOf(p.world, site));
    return answer;
  });
});

}  // namespace

// Works from the current time without booking anything. gatheredBy never exceeds the load, so
// reaching it means full; a troop that an empty mine has stopped short doesn't count.
std::int64_t fullLoads(const Player& p) {
  std::int64_t loads = 0;
  for (const auto& march : p.world.all<MarchingTroop>())
    if (march.roleId == p.id && gathers(march.kind) &&
        gatheredBy(p.world, march) >= double(loadOf(p.world, march)))
      ++loads;
  return loads;
}

}  // namespace server
