/*
 * Runs the battles of a round in a fixed order: openPeakBattles() sets them up from the bracket,
 * beginPeakBattles() starts the clock and closePeakBattles() hands the result back. In between, a
 * march passes checkMarch() and then arrive(), which fights for the stronghold and changes its
 * holder. Scores do not tick: each battle stores them as of countedUntil, and peakScore() adds
 * what the present holders have earned since. So countScores() must run before a holder changes. A
 * countedUntil of 0 marks a battle that has not begun or is already closed.
 */
#include <algorithm>
#include <cmath>
#include <ranges>

#include "kite/core/random.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/item_sum.h"
#include "server/bag/bag.h"
#include "server/city/cities.h"
#include "server/names.h"
#include "server/rows.h"
#include "server/servers.h"
#include "server/service/reports.h"
#include "server/stand_ins.h"
#include "server/troop/formations.h"
#include "server/war/peak_war.h"
#include "server/world/map.h"
#include "server/world/map_war.h"
#include "server/world/site.h"

// The battles of the peak war: the fights for strongholds, the score for holding them, and the
// bases of both corps on the map.
namespace server {
namespace {

using namespace GameDef;

constexpr std::int64_t powerPerMerit = 50, leastMerit = 10;
// Indexed by the camp's place in PeakBattle::camps, as campOf() returns it.
constexpr std::int32_t campTiles[] = {WorldUtil::tileToNum(2, 2), WorldUtil::tileToNum(20, 21)};
constexpr int marchesAtOnce = 2;  // of the stand-ins of a corps
constexpr double betweenAssaults = 60, betweenUnseenAssaults = 300;
constexpr auto assault = "peakAssault";

// What a player has left for marches in one round. round holds the number that energyOf() makes of
// run and round, not the round alone.
struct PeakEnergy {
  std::int32_t round = 0;  // in which it was handed out
  std::int32_t count = 0, bought = 0;
};

const DFDJcommonCfg& constants() { return requiredRow<DFDJcommonCfg>(1); }

PeakBattle& changeBattle(World& world, std::int64_t id) {
  return world.all<PeakBattle>().change(id);
}
// Refuses for a battle that is not fought now.
const PeakBattle& battleWithId(const World& world, std::int64_t id) {
  const auto* battle = findPeakBattle(world, id);
  if (!battle) refuse(Code::PeakWarNotFighting);
  return *battle;
}
std::optional<std::size_t> campOf(const PeakBattle& battle, std::int64_t corpsId) {
  // Corps id 0 stands for no corps and must never match a camp.
  for (std::size_t camp = 0; camp < battle.camps.size(); ++camp)
    if (corpsId != 0 && battle.camps[camp].corpsId == corpsId) return camp;
  return {};
}

std::vector<CorpsSeat> membersOf(const World& world, std::int64_t corpsId) {
  const auto* corps = world.all<Corps>().find(corpsId);
  return corps ? corps->members : std::vector<CorpsSeat>{};
}

// Strongholds and scores.

struct Stronghold {
  std::int32_t pos = 0;
  const DFDJjudianCfg* row = nullptr;
};
std::vector<Stronghold> strongholds() {
  std::vector<Stronghold> all;
  // Map objects without a row in the stronghold table are something else and are left out.
  for (const auto& [pos, id] : tileMap(PeakWarMap).objects())
    if (const auto* row = config<DFDJjudianCfg>().find(id)) all.push_back({pos, row});
  std::ranges::sort(all, {}, [](auto& one) { return one.row->id; });
  return all;
}
const DFDJjudianCfg& strongholdAt(std::int32_t pos) {
  const auto* row = config<DFDJjudianCfg>().find(tileMap(PeakWarMap).objectAt(pos));
  if (!row) refuse(Code::TargetGone);
  return *row;
}
// 0 means that no corps holds it, also when there is no site there yet.
std::int64_t holderOf(const World& world, const PeakBattle& battle, std::int32_t pos) {
  const auto* site = findSite(world, std::int32_t(battle.id), pos);
  return site ? site->holder : 0;
}
// Points per minute: a corps holding strongholds worth 5 and 3 has a rate of 8.
std::int32_t scoreRate(const World& world, const PeakBattle& battle, std::size_t camp) {
  std::int32_t rate = 0;
  for (const auto& [pos, row] : strongholds())
    if (holderOf(world, battle, pos) == battle.camps.at(camp).corpsId) rate += row->score;
  return rate;
}

// Call it before a stronghold changes hands.
void countScores(World& world, std::int64_t id) {
  auto& battle = changeBattle(world, id);
  if (battle.countedUntil == 0) return;  // it has not begun
  // Both scores are worked out before countedUntil moves, because peakScore() reckons from it.
  // Moving it first would lose the points since the last count.
  for (std::size_t camp = 0; camp < battle.camps.size(); ++camp)
    battle.camps[camp].score = peakScore(world, battle, camp);
  battle.countedUntil = world.now;
}

// Reads the stored scores, so callers run countScores() first. Fractions are cut off for display:
// 12.9 is shown as 12.
PeakWarScoreNotfiy scoresOf(const World& world, const PeakBattle& battle) {
  const auto& [first, second] = std::tie(battle.camps.at(0), battle.camps.at(1));
  const auto nameOf = [&](std::int64_t corpsId) {
    const auto* side = peakBracket(world).find(corpsId);
    return side ? side->name : "";
  };
  return {.btlId = std::int32_t(battle.id),
          .corpsId1 = first.corpsId,
          .corpsId2 = second.corpsId,
          .corpsName1 = nameOf(first.corpsId),
          .corpsName2 = nameOf(second.corpsId),
          .score1 = std::int64_t(first.score),
          .score2 = std::int64_t(second.score),
          .rate1 = scoreRate(world, battle, 0),
          .rate2 = scoreRate(world, battle, 1),
          .leftMoveNum1 = first.moves,
          .leftMoveNum2 = second.moves};
}

void tellScores(World& world, std::int64_t id) {
  countScores(world, id);
  tell(world, {TopicKind::Map, id}, scoresOf(world, battleWithId(world, id)));
}

MapCityInfo tileOf(const World& world, const PeakBattle& battle, std::int32_t pos) {
  const auto holder = holderOf(world, battle, pos);
  const auto* side = peakBracket(world).find(holder);
  return {.pos = pos,
          .corpsId = holder,
          .corpsName = side ? side->name : "",
          .corpsSrvName = side ? serverName(side->server) : "",
          .isAct = battle.countedUntil > 0};
}

void showStronghold(World& world, const PeakBattle& battle, std::int32_t pos) {
  const auto id = std::int32_t(battle.id);
  tell(world, {TopicKind::Map, id}, MapPeakWarCityInfoNotify{id, {tileOf(world, battle, pos)}});
}

bool hasDisbanded(const World& world, const PeakCamp& camp) {
  return !world.all<Corps>().find(camp.corpsId);
}

// Frees what the corps holds in the battles fought now. The scores are counted first, so it keeps
// the points earned up to this moment, and told again at the end with the lower rate.
void giveUpStrongholds(World& world, std::int64_t corpsId) {
  for (auto id = firstPeakBattle; id <= lastPeakBattle; ++id) {
    const auto* battle = findPeakBattle(world, id);
    if (!battle || !campOf(*battle, corpsId)) continue;
    countScores(world, id);
    for (const auto& [pos, row] : strongholds()) {
      if (holderOf(world, battleWithId(world, id), pos) != corpsId) continue;
      changeSite(world, id, pos).holder = 0;
      showStronghold(world, battleWithId(world, id), pos);
    }
    tellScores(world, id);
  }
}

// Marches.

PeakEnergy& energyOf(Player& p, std::int32_t round) {
  auto& energy = p.get<PeakEnergy>();
  // The factor is one more than the number of rounds, so no two rounds share a number. With 4
  // rounds, run 3 gives 17 for round 2 and 19 for round 4, and run 4 starts at 20.
  const auto now = stageOf(p.world, peakWarEvent).run * (peakWarRounds + 1) + round;
  // Energy is handed out at the first look in a round. The whole record is replaced, so what was
  // left over lapses and the purchases start again from 0.
  if (std::exchange(energy.round, now) != now) energy = {now, constants().energy};
  return energy;
}

void tellEnergy(Player& p) {
  const auto& energy = energyOf(p, peakStage(p.world).sub);
  p.push(PeakWarSpecialEnergyRsp{energy.count, energy.bought});
}

// Refuses for whoever does not fight there, and until the battle has begun.
const PeakBattle& foughtBattle(const Player& p, std::int32_t id) {
  const auto& battle = battleWithId(p.world, id);
  if (!campOf(battle, p.role.junTuanId)) refuse(Code::PeakWarNotInBattle);
  // During the muster battleWithId() already finds the battle, so this is the check that holds
  // marches back until the fighting starts.
  if (battle.countedUntil == 0) refuse(Code::PeakWarNotFighting);
  return battle;
}

void checkMarch(Player& p, MarchingTroop& march, const AddTaskTroopReq&) {
  const auto& battle = foughtBattle(p, march.mapId);
  const auto& row = strongholdAt(march.target);
  march.targetId = row.id;
  march.targetName = row.name;
  march.targetLv = row.lvl;
  if (isStandIn(p)) return;
  // With 1 left the march goes and leaves 0; the next one is refused.
  if (--energyOf(p, battle.round).count < 0) refuse(Code::PeakWarNoEnergy);
  tellEnergy(p);
}

// Guards that have been attacked are kept in the battle with their losses. Before that they are
// made from the stronghold's row, with units numbered from 1.
Troop guardsAt(const PeakBattle& battle, std::int32_t pos) {
  if (battle.guards.contains(pos)) return battle.guards.at(pos);
  const auto& row = strongholdAt(pos);
  std::vector<WeaponUnit> units;
  for (const auto& [id, count] : row.guards)
    units.push_back({std::int32_t(units.size()) + 1, id, count});
  return monsterTroop(row.id, row.name, units);
}

// The stationed troops come first and the guards last, the order in which arrive() has them
// fought. Troops that no longer stand are dropped.
std::vector<Troop> defendersAt(const World& world, const PeakBattle& battle, std::int32_t pos) {
  std::vector<Troop> all;
  for (const auto id : troopsAt(world, std::int32_t(battle.id), pos))
    all.push_back(world.all<MarchingTroop>().at(id).troop);
  all.push_back(guardsAt(battle, pos));
  std::erase_if(all, [](const Troop& troop) { return !troop.stands(); });
  return all;
}

bool beatGuards(Player& p, MarchingTroop& march, PeakBattle& battle) {
  // The right side is evaluated first, so at the first attack guardsAt() finds no entry and builds
  // full guards. Were the entry made before, it would return an empty troop.
  auto& guards = battle.guards[march.target] = guardsAt(battle, march.target);
  if (!guards.stands()) return true;
  const auto fought = clash(p, march, guards);
  conclude(p, fought);
  // The losses stay even when the attack fails, so the next one meets weaker guards. Once beaten,
  // they do not come back in this battle.
  guards = fought.survivors;
  return fought.won;
}

void arrive(Player& p, MarchingTroop& march) {
  // The battle is checked again on arrival, since it may have ended or the player changed corps on
  // the way.
  const auto id = foughtBattle(p, march.mapId).id;
  const auto corpsId = p.role.junTuanId;
  if (holderOf(p.world, battleWithId(p.world, id), march.target) != corpsId) {
    // The guards are fought only after the stationed defenders have been beaten, and only a
    // victory over both takes the stronghold.
    const bool won = beatDefenders(p, march) && beatGuards(p, march, changeBattle(p.world, id));
    if (!won) return;
    // The time up to now must be counted for the old holder before the new one is entered.
    countScores(p.world, id);
    changeSite(p.world, march.mapId, march.target).holder = corpsId;
    showStronghold(p.world, battleWithId(p.world, id), march.target);
    tellScores(p.world, id);
  }
  station(p.world, march, TROOP_JUDIAN_ATTACK);
  // Whoever holds it has taken part, also without a fight. Those who joined the corps during the
  // battle must have fought.
  if (sharesIn(p, peakStage(p.world).from)) addPeakMerit(p, battleWithId(p.world, id).round, 0);
}

void earnMeritIn(World& world, const Clash& clash) {
  const auto& report = clash.report;
  // The watcher is told of fights in general, so those on maps without a peak battle are passed
  // over here.
  const auto* battle = findPeakBattle(world, report.mapId);
  if (!battle) return;
  const auto round = battle->round;
  Player attacker(world, report.atkId);
  // The attacker earns by the defender's loss plus a fixed 10: a loss of 2,000 gives 2,000 / 50 +
  // 10 = 50. The defender gets no fixed part, and one without a role, such as a guard, earns
  // nothing.
  addPeakMerit(attacker, round, clash.defenderLoss / powerPerMerit + leastMerit);
  if (!findRole(world, report.defId)) return;
  Player defender(world, report.defId);
  addPeakMerit(defender, round, clash.attackerLoss / powerPerMerit);
}

// Bases on the map.

void moveIn(Player& p, const PeakBattle& battle) {
  const auto mapId = std::int32_t(battle.id);
  const auto camp = campOf(battle, p.role.junTuanId);
  // Does nothing for outsiders or where a base already stands, so it can be called again at will.
  if (camp && !basePos(p.state(), mapId))
    placeBase(p, mapId, freeTileNear(p.world, mapId, campTiles[*camp]));
}

PeakWarSceneEnterRsp enter(Player& p, std::int32_t id) {
  const auto& battle = battleWithId(p.world, id);
  moveIn(p, battle);
  constexpr auto centre = WorldUtil::tileToNum(11, 12);
  // Someone who does not fight there has no base and looks at the centre of the map instead.
  return {basePos(p.state(), id).value_or(centre), id};
}

// Both sides of a battle share their relocations among all members.
bool payForMove(Player& p) {
  const auto id = peakBattleOf(p.world, p.id);
  if (id == 0) refuse(Code::PeakWarNotInBattle);
  auto& camps = changeBattle(p.world, id).camps;
  // This always finds a camp, because peakBattleOf() chose the battle by the same corps id.
  const auto camp = std::ranges::find(camps, p.role.junTuanId, &PeakCamp::corpsId);
  if (--camp->moves < 0) refuse(Code::PeakWarNoMoves);
  tellScores(p.world, id);
  return true;
}

// Stand-ins of both corps march for the strongholds, rather for those that they do not hold.
void contest(World& world, std::int32_t id) {
  const auto* battle = findPeakBattle(world, id);
  if (!battle || battle->countedUntil == 0) return;
  for (const auto& camp : std::vector(battle->camps)) {
    std::vector<RoleId> ready;
    for (const auto& seat : membersOf(world, camp.corpsId))
      if (isStandIn(seat.roleId) && canMarch(world, seat.roleId)) ready.push_back(seat.roleId);
    // The targets are gathered once for each corps. A fighter is taken off the list after being
    // chosen but a target is not, so both marches may go to the same stronghold. A corps that
    // holds everything sends nobody.
    std::vector<std::int32_t> targets;
    for (const auto& [pos, row] : strongholds())
      if (holderOf(world, *findPeakBattle(world, id), pos) != camp.corpsId) targets.push_back(pos);
    for (int i = 0; i < marchesAtOnce && !ready.empty() && !targets.empty(); ++i) {
      const auto chosen = ready.begin() + random(0, std::ssize(ready) - 1);
      Player fighter(world, *chosen);
      ready.erase(chosen);
      moveIn(fighter, battleWithId(world, id));
      auto march =
          marchRequest(TROOP_JUDIAN, targets[std::size_t(random(0, std::ssize(targets) - 1))],
                       strongestLineUp(fighter.state()));
      march.mapId = id;
      act(fighter, march);
    }
  }
}

// Answers.

PeakWarCityScoutRsp scout(const World& world, const PeakWarCityScoutReq& m) {
  PeakWarCityScoutRsp report{m.btlId, m.pos};
  for (const auto& troop : defendersAt(world, battleWithId(world, m.btlId), m.pos)) {
    const auto* owner = findRole(world, troop.owner);
    report.troopList.push_back({troop.owner, nameToday(world, troop.owner, troop.name),
                                std::int32_t(troop.head), owner ? owner->get<Role>().junTuan : "",
                                troop.power(), troop.power()});
  }
  return report;
}

// A paid report shows the units of the first defender.
void sendScouts(Player& p, ScoutReportDetail& report) {
  const auto defenders = defendersAt(p.world, battleWithId(p.world, report.mapId), report.pos);
  // With nobody left to describe, the report stays as it came.
  if (defenders.empty()) return;
  describeDefender(p.world, defenders.front(), report);
  for (const auto& other : defenders | std::views::drop(1)) addDefender(other, report);
}

void showStrongholds(Player& p, std::int32_t, MapViewPlayerRsp& view) {
  const auto* battle = findPeakBattle(p.world, view.mapId);
  if (!battle) return;
  MapPeakWarCityInfoNotify shown{view.mapId};
  for (const auto& [pos, row] : strongholds())
    shown.infoList.push_back(tileOf(p.world, *battle, pos));
  p.push(shown);
}

void answerBattle() {
  answer<PeakWarSceneEnterReq>([](Player& p, auto& m) { return enter(p, m.mapId); });
  answer<PeakWarBattleFieldPosReq>([](Player& p, auto& m) {
    return PeakWarBattleFieldPosRsp{basePos(p.state(), m.btlId).value_or(0)};
  });
  answer<PeakWarBattleFieldInfoReq>([](Player& p, auto& m) {
    const auto& battle = battleWithId(p.world, m.btlId);
    return PeakWarBattleFieldInfoRsp{m.btlId, battle.round, std::int64_t(peakStage(p.world).until),
                                     peakMeritOf(p.world, p.id, battle.round)};
  });
  answer<PeakWarCampInfoReq>([](Player& p, auto& m) {
    const auto& battle = battleWithId(p.world, m.btlId);
    return PeakWarCampInfoRsp{m.btlId,
                              peakFighters(p.world, battle.round, battle.camps.at(0).corpsId),
                              peakFighters(p.world, battle.round, battle.camps.at(1).corpsId)};
  });
  answer<PeakWarCityStateInfoReq>([](Player& p, auto& m) {
    PeakWarCityStateInfoRsp answer{m.btlId};
    for (const auto& [pos, row] : strongholds())
      answer.list.push_back({row->id, holderOf(p.world, battleWithId(p.world, m.btlId), pos),
                             std::int32_t(troopsAt(p.world, m.btlId, pos).size())});
    return answer;
  });
  answer<PeakWarCityScoutReq>([](Player& p, auto& m) { return scout(p.world, m); });
  answer<PeakWarScoreReq>([](Player& p, auto& m) {
    // Called only for its refusal: countScores() changes the battle by its id without asking
    // whether it is being fought.
    battleWithId(p.world, m.btlId);
    countScores(p.world, m.btlId);
    return scoresOf(p.world, battleWithId(p.world, m.btlId));
  });
}

void answerEnergy() {
  answer<PeakWarSpecialEnergyReq>([](Player& p, auto&) { tellEnergy(p); });
  answer<PeakWarSpecialEnergyBuyReq>([](Player& p, auto&) {
    if (peakBattleOf(p.world, p.id) == 0) refuse(Code::PeakWarNotInBattle);  // it would be lost
    auto& energy = energyOf(p, peakStage(p.world).sub);
    // The offers are numbered by purchase: after two in this round the third row sets price and
    // amount. When there is no such row, everything is sold.
    const auto* offer = config<DFDJnengliangCfg>().find(energy.bought + 1);
    if (!offer) refuse(Code::PeakWarSoldOut);
    take(p, ITEM_GOLD, offer->cost);
    ++energy.bought;
    energy.count += offer->count;
    tellEnergy(p);
    return PeakWarSpecialEnergyBuyRsp{};
  });
}

const Feature peakBattles([] {
  // The march kind itself costs no energy; checkMarch() takes one of PeakEnergy instead.
  marchKind(TROOP_JUDIAN,
            {.check = checkMarch, .arrive = arrive, .threatens = enemiesAt, .energy = 0});
  mapObjectKind(TROOP_JUDIAN, {.viewed = showStrongholds, .scout = sendScouts});
  fightWatchers().push_back(earnMeritIn);
  // Bases are only where troops march from; the fights are for the strongholds.
  mapWar(PeakWarMap, {.obstacle = [](const World&, RoleId) { return Code::Impossible; },
                      .payForMove = payForMove});
  onLeavingCorps([](Player& p, std::int64_t corpsId) {
    // Whoever leaves takes their bases along, but the strongholds stay with the corps unless it
    // has ceased to exist.
    for (auto id = firstPeakBattle; id <= lastPeakBattle; ++id)
      if (basePos(p.state(), id)) leaveMap(p, id);
    if (!p.world.all<Corps>().find(corpsId)) giveUpStrongholds(p.world, corpsId);
  });
  // In all battles, whether anybody looks on or not. Two handlers, so that a refusal ends neither
  // the battle nor the others.
  due(assault, [](World& world, auto id) {
    const auto* battle = findPeakBattle(world, id);
    // Each assault orders the next one, and the chain ends by itself once countedUntil is back at
    // 0. With nobody online the pause is five times as long.
    if (battle && battle->countedUntil != 0)
      world.later(world.online.empty() ? betweenUnseenAssaults : betweenAssaults, assault, id);
  });
  due(assault, [](World& world, auto id) { contest(world, std::int32_t(id)); });
  answerBattle();
  answerEnergy();
});

}  // namespace

// Battles stay in the table after their round, so one counts only if its run and round are those
// of the present stage, and only during muster or fighting.
const PeakBattle* findPeakBattle(const World& world, std::int64_t id) {
  const auto* battle = world.all<PeakBattle>().find(id);
  const auto stage = peakStage(world);
  const bool isOn = stage.state == PeakMuster || stage.state == PeakFighting;
  return battle && isOn && battle->run == stage.run && battle->round == stage.sub ? battle
                                                                                  : nullptr;
}

double peakScore(const World& world, const PeakBattle& battle, std::size_t camp) {
  const auto counted = battle.camps.at(camp).score;
  if (battle.countedUntil == 0) return counted;
  // When the server was stopped meanwhile, the battle has ended long ago.
  const Stage stage = peakStage(world);
  // The end of the stage caps the time while fighting; in a later stage its beginning does. At a
  // rate of 8, 90 seconds since the last count add 8 * 1.5 = 12 points.
  const auto until = stage.state == PeakFighting ? std::min(world.now, stage.until) : stage.from;
  const auto minutes = std::max(0.0, until - battle.countedUntil) / 60;
  return counted + scoreRate(world, battle, camp) * minutes;
}

// Returns 0 when the role's corps has no battle now. A battle counts from the muster on, not just
// from its beginning.
std::int32_t peakBattleOf(const World& world, RoleId id) {
  for (auto battleId = firstPeakBattle; battleId <= lastPeakBattle; ++battleId)
    if (const auto* battle = findPeakBattle(world, battleId))
      if (campOf(*battle, roleAt(world, id).junTuanId)) return battleId;
  return 0;
}

void openPeakBattles(World& world, std::int32_t round) {
  std::int64_t id = firstPeakBattle;
  for (const auto& match : peakBracket(world).matchesOf(round)) {
    // A match without an opponent gets no battle and uses up no id, so the ids run on without
    // gaps.
    if (match.second == 0) continue;
    auto& battle = world.all<PeakBattle>().put(id);
    battle = {.id = id++,
              .run = peakStage(world).run,
              .round = round,
              .match = match.id,
              .camps = {{match.first, 0, constants().moves}, {match.second, 0, constants().moves}}};
    // Sites are found by battle id and position, and the ids are used again each round, so holders
    // of an earlier battle must be cleared.
    for (const auto& [pos, row] : strongholds())
      changeSite(world, std::int32_t(battle.id), pos).holder = 0;
    for (const auto& camp : battle.camps)
      for (const auto& seat : membersOf(world, camp.corpsId)) {
        if (!isHuman(seat.roleId)) continue;
        Player p(world, seat.roleId);
        moveIn(p, battle);
      }
  }
}

void beginPeakBattles(World& world) {
  for (auto id = firstPeakBattle; id <= lastPeakBattle; ++id)
    if (findPeakBattle(world, id)) {
      // Setting the time is what starts the battle: from now on marches are let through and points
      // add up.
      changeBattle(world, id).countedUntil = world.now;
      world.later(betweenAssaults, assault, id);
    }
}

void closePeakBattles(World& world, Tournament& bracket) {
  for (std::int32_t id = firstPeakBattle; id <= lastPeakBattle; ++id) {
    // Reads the table directly, because findPeakBattle() no longer finds the battle once the stage
    // has moved on. One that never began or is already closed is skipped.
    const auto* battle = world.all<PeakBattle>().find(id);
    if (!battle || battle->countedUntil == 0) continue;
    countScores(world, id);
    const double lead = battle->camps.at(0).score - battle->camps.at(1).score;
    auto first = std::int32_t(battle->camps.at(0).score),
         second = std::int32_t(battle->camps.at(1).score);
    // A lead of less than a point decides as well.
    if (first == second && lead != 0) ++(lead > 0 ? first : second);
    // A corps that has disbanded can't win, however well it stood.
    const bool firstGone = hasDisbanded(world, battle->camps.at(0)),
               secondGone = hasDisbanded(world, battle->camps.at(1));
    // The remaining corps needs at least 1 to win: 300 to 0 becomes 0 to 1 when the first has
    // disbanded. If both are gone, the scores stand.
    if (firstGone && !secondGone) first = 0, second = std::max(second, 1);
    if (secondGone && !firstGone) second = 0, first = std::max(first, 1);
    // An exact tie is not decided here.
    if (first != second) bracket.decide(battle->match, first, second);
    // The roles are gathered first, so that leaveMap() does not work on the world while its roles
    // are being walked through.
    std::vector<RoleId> there;
    for (const auto& [role, state] : world.roles)
      if (basePos(state, id)) there.push_back(role);
    for (const auto role : there) {
      Player p(world, role);
      leaveMap(p, id);
    }
    // Closes the battle: its score stands still, the assaults end, and a second call passes over
    // it.
    changeBattle(world, id).countedUntil = 0;
  }
}

}  // namespace server
