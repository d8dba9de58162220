// The drill boss on the world map, its escorts, and the marches against them.
#include "kite/config/campaign/chapter.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/campaign/chapter.h"
#include "kite/rule/common.h"
#include "server/bag/bag.h"
#include "server/corps/drill.h"
#include "server/rows.h"
#include "server/troop/formations.h"
#include "server/world/map.h"
#include "server/world/site.h"

namespace server {
namespace {

using namespace GameDef;

constexpr auto minuteDue = "drillMinute";
constexpr int fightsPerMarch = 3;

// The pointer leads into the stored rows, so it must not be used after the drill is erased.
const Drill* drillAt(const World& world, std::int32_t pos) {
  for (const Drill& drill : world.all<Drill>())
    if (drill.pos == pos) return &drill;
  return nullptr;
}

const Drill& requiredDrillAt(const World& world, std::int32_t pos) {
  const auto* drill = drillAt(world, pos);
  if (!drill) refuse(Code::DrillNotSet);
  return *drill;
}

std::int64_t unitsOf(const Troop& troop) {
  std::int64_t sum = 0;
  for (const auto& units : troop.units()) sum += units.amount;
  return sum;
}

// Each level adds half of the first level's units. An escort has half as many as a guard.
DrillDefender defenderOf(std::int32_t lineUpId, std::int32_t level, std::int32_t stage = 0) {
  auto units = lineUp(lineUpId);
  // Multiplies before dividing to lose less to rounding. A place of 100 at level 3 holds 200 for a
  // guard and 100 for an escort; a place of 1 at level 1 would give an escort 0, hence the minimum
  // of 1.
  for (auto& place : units)
    place.amount = std::max<std::int64_t>(1, place.amount * (level + 1) / (stage == 0 ? 2 : 4));
  const Troop troop = monsterTroop(lineUpId, requiredRow<GuaiWuCfg>(lineUpId).name, units);
  return {troop, unitsOf(troop), stage};
}

MapViewData viewOf(const World& world, const Drill& drill) {
  const auto* corps = world.all<Corps>().find(drill.id);
  return {.pos = drill.pos,
          .playerId = drill.bossId,
          .type = TROOP_YANXI,
          .lv = drill.level,
          .junTuan = corps ? corps->name : "",
          .junTuanID = drill.id};
}

YanxiBossJDNotify progressOf(const Drill& drill) {
  return {{{drill.pos, drill.guardsLeft(), drill.guards}}};
}

// The escorts that are left get away, and each of them strengthens the boss.
void failBranch(Drill& drill, YanxiBranch& branch) {
  branch.result = YanxiBranch::Failed;
  // Only escorts still standing are removed and counted; those already beaten have left the list.
  const auto escaped = std::int64_t(
      std::erase_if(drill.defenders, [&](auto& one) { return one.stage == branch.id; }));
  const auto& effect = requiredRow<JTYXJieDuanCfg>(branch.id).lose_effect;
  // Without a full pair in the table the escorts just vanish.
  if (effect.size() < 2) return;
  // The effect is per escort: 3 that escape with a value of 5 add 15 percent piercing, or 15 more
  // guards.
  const auto amount = escaped * effect[1];
  if (effect[0] == piercingProperty) {
    drill.piercing += amount;
  } else {
    // Reinforcements join at the back with stage 0, so they count as guards. The total must grow
    // with them, or guardsLeft could exceed it.
    drill.defenders.insert(drill.defenders.end(), std::size_t(amount),
                           defenderOf(effect[0], drill.level));
    drill.guards += amount;
  }
}

// The stage was deployed with summon_num escorts, so its branch is completed when the last of them
// falls. A stage without a branch is ignored.
void countKill(Drill& drill, std::int32_t stage) {
  const auto branch = std::ranges::find(drill.branches, stage, &YanxiBranch::id);
  if (branch != drill.branches.end() &&
      ++branch->value >= requiredRow<JTYXJieDuanCfg>(stage).summon_num)
    branch->result = YanxiBranch::Completed;
}

// `except` leaves out the march being checked, which may already be among the marching troops.
bool isMarchingOnBoss(const World& world, RoleId id, std::int64_t except = 0) {
  return std::ranges::any_of(world.all<MarchingTroop>(), [&](const MarchingTroop& march) {
    return march.roleId == id && march.kind == TROOP_YANXI && march.id != except;
  });
}

void checkMarch(Player& p, MarchingTroop& march, const AddTaskTroopReq&) {
  if (march.mapId != WorldMap) refuse(Code::Impossible);
  if (requiredDrillAt(p.world, march.target).id != p.role.junTuanId) refuse(Code::DrillOfOthers);
  // The check above has shown that the drill at the target is that of the player's own corps, so
  // this is the same row.
  auto& drill = p.world.all<Drill>().change(p.role.junTuanId);
  if (p.world.now < drill.start) refuse(Code::DrillNotStarted);
  if (isMarchingOnBoss(p.world, p.id, march.id)) refuse(Code::DrillMarchUnderWay);
  // Judged before this march is counted: with an allowance of 2, the first two marches are free
  // and the third costs an item.
  if (drillEnergy(p.world, p.id) == 0 && !isStandIn(p)) take(p, ITEM_ENERGY, 1);
  // Besides using up energy, an entry here entitles the player to a reward in endDrill.
  ++drill.marches[p.id];
  p.push(CorpsBossNengLiangNotify{drillEnergy(p.world, p.id)});
  march.targetId = drill.bossId;
  march.targetLv = drill.level;
}

// The defender whom the next attack meets, with what escorts that got away have brought.
Troop nextDefender(const Drill& drill) {
  // Needs at least one defender. It is a copy, so the bonus never reaches the stored troop and
  // cannot build up from fight to fight.
  Troop next = drill.defenders.at(0).troop;
  // A piercing of 20 makes the strength 1.2 times as high.
  for (auto& squad : next.army) squad.strength *= 1 + double(drill.piercing) / 100;
  return next;
}

void attack(Player& p, MarchingTroop& march) {
  // Checked again on arrival, because the drill may have ended or the player changed corps on the
  // way.
  const auto* found = drillAt(p.world, march.target);
  if (!found || found->id != p.role.junTuanId || p.world.now < found->start)
    refuse(Code::DrillNotSet);
  auto& drill = p.world.all<Drill>().change(found->id);
  for (int fights = 0; fights < fightsPerMarch && !drill.defenders.empty(); ++fights) {
    auto& defender = drill.defenders.front();
    const Troop enemy = nextDefender(drill);
    const Clash fought = clash(p, march, enemy);
    conclude(p, fought);
    if (!fought.won) {
      // The defender keeps its losses for the next attacker. Only the units are copied back; the
      // strength in `enemy` includes the piercing bonus, which would otherwise be applied twice.
      for (std::size_t i = 0; i < enemy.army.size(); ++i)
        defender.troop.army[i].units = fought.survivors.army.at(i).units;
      break;
    }
    // Must precede the erase, after which `defender` no longer refers to the one that was beaten.
    countKill(drill, defender.stage);
    drill.defenders.erase(drill.defenders.begin());
  }
  tellAround(p.world, WorldMap, drill.pos, progressOf(drill));
  // Comes last, as endDrill erases the row that `drill` refers to.
  if (drill.defenders.empty()) endDrill(p.world, drill.id);
}

void passMinute(World& world, std::int64_t corpsId) {
  // Returning here without a new timer is what stops the chain of minutes.
  if (!world.all<Drill>().find(corpsId)) return;
  auto& drill = world.all<Drill>().change(corpsId);
  // Only running branches can fail, so a completed one stays so. The extra second allows for a
  // timer that fires early: a branch due at 1600 already fails at 1599.5.
  for (auto& branch : drill.branches)
    if (branch.result == YanxiBranch::Running && double(branch.time) <= world.now + 1)
      failBranch(drill, branch);
  tellAround(world, WorldMap, drill.pos, progressOf(drill));
  world.later(60, minuteDue, corpsId);
}

// Every other minute one stand-in joins in, and each of them only once.
void sendStandIn(World& world, std::int64_t corpsId) {
  const auto* drill = world.all<Drill>().find(corpsId);
  const auto* corps = world.all<Corps>().find(corpsId);
  // Rounds to the nearest minute, since timers are not exact: 125 seconds after the start is
  // minute 2 and sends someone, 179 is minute 3 and does not.
  if (!drill || !corps || std::llround((world.now - drill->start) / 60) % 2 != 0) return;
  for (auto seat = corps->members.rbegin(); seat != corps->members.rend(); ++seat) {
    const auto id = seat->roleId;
    if (!isStandIn(id) || drill->marches.contains(id) || !canMarch(world, id)) continue;
    Player standIn(world, id);
    return act(standIn, marchRequest(TROOP_YANXI, drill->pos, strongestLineUp(standIn.state())));
  }
}

YanxiDefensiveInfoRsp defenceOf(const Drill& drill) {
  YanxiDefensiveInfoRsp info{.hpCur = drill.guardsLeft(), .hpMax = drill.guards};
  // Lists escorts as well as guards, whereas hpCur and hpMax count guards only. `ext` is what a
  // troop has left, `ext2` its full strength.
  for (const auto& [troop, units, stage] : drill.defenders)
    info.troopList.push_back({.roleId = troop.owner, .ext = unitsOf(troop), .ext2 = units});
  if (drill.piercing > 0) info.buffList.push_back({piercingProperty, drill.piercing});
  return info;
}

void listBosses(const World& world, std::int32_t mapId, std::vector<MapViewData>& objects) {
  if (mapId != WorldMap) return;
  for (const Drill& drill : world.all<Drill>()) objects.push_back(viewOf(world, drill));
}

void showProgress(Player& p, std::int32_t pos, MapViewPlayerRsp&) {
  for (const Drill& drill : p.world.all<Drill>())
    if (isInView(pos, drill.pos)) p.push(progressOf(drill));
}

void scoutNextDefender(Player& p, ScoutReportDetail& report) {
  const Troop next = nextDefender(requiredDrillAt(p.world, report.pos));
  report.unitList = next.units();
  report.targetPower = next.power();
}

const Feature drillBattles([] {
  mapObjectKind(TROOP_YANXI, {listBosses, showProgress, scoutNextDefender});
  // The march itself costs no energy, because checkMarch keeps the drill's own count.
  marchKind(TROOP_YANXI,
            {.check = checkMarch, .arrive = attack, .pace = MarchTo::Drill, .energy = 0});
  answer<YanxiDefensiveInfoReq>(
      [](Player& p, auto& m) { return defenceOf(requiredDrillAt(p.world, m.pos)); });
  // Two handlers, so that the minutes go on even when a stand-in's march is refused.
  due(minuteDue, passMinute);
  due(minuteDue, sendStandIn);
});

}  // namespace

// Expects id, boss, level, position and start to be set and the defenders to be empty.
void deployDrill(World& world, Drill& drill) {
  const auto& boss = requiredRow<JunTuanYanXiCfg>(drill.bossId);
  // Stages are numbered from 1 without gaps; the first missing row ends the search.
  for (std::int32_t number = 1;; ++number) {
    const auto* stage = config<JTYXJieDuanCfg>().find(drillStageKey(boss.id, drill.level, number));
    if (!stage) break;
    // Each stage fails one interval after the one before. With 300 seconds a stage and a start at
    // 1000, the first fails at 1300 and the second at 1600.
    drill.branches.push_back(
        {.id = stage->id,
         .time = std::int64_t(drill.start) + number * commonCfg("drillStageSeconds")});
    drill.defenders.insert(drill.defenders.end(), std::size_t(stage->summon_num),
                           defenderOf(stage->lineUp, drill.level, stage->id));
  }
  drill.guards = boss.guards;
  // The guards go in behind the escorts. Attacks take the front defender, so the escorts must be
  // beaten or have escaped before a guard is met.
  drill.defenders.insert(drill.defenders.end(), std::size_t(boss.guards),
                         defenderOf(boss.guard, drill.level));
  world.later(drill.start + 60 - world.now, minuteDue, drill.id);
  tellAround(world, WorldMap, drill.pos, MapViewPlayerNotify{WorldMap, {viewOf(world, drill)}});
  tellAround(world, WorldMap, drill.pos, progressOf(drill));
}

void clearDrillFromMap(World& world, const Drill& drill) {
  constexpr std::int32_t emptied = 1;
  // Otherwise the minutes would run on into the next drill of the same corps, which uses the same
  // id.
  world.cancel(minuteDue, drill.id);
  tellAround(world, WorldMap, drill.pos,
             MapViewPlayerNotify{WorldMap, {{.pos = drill.pos, .type = emptied}}});
}

}  // namespace server
