/*
 * Keeps the pirate camps of the world map. A march is checked and pays one of the day's attacks
 * when it leaves, and the fight takes place when it arrives. The survivors and each attacker's
 * damage stay in a record shared by all players until a timer erases it. When the last guards
 * fall, every player in the damage table is credited and rewarded by rank. The same victories feed
 * the player's daily tasks and the weekly ranking, and changes to a camp are told to the players
 * who watch it.
 */
#include "server/world/pirates.h"

#include "kite/config/role/role.h"
#include "kite/message/world/pirate.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/common.h"
#include "kite/rule/item_sum.h"
#include "kite/rule/rates.h"
#include "kite/rule/role/role.h"
#include "kite/rule/service/vip.h"
#include "kite/rule/world/raid.h"
#include "server/activity/ranks.h"
#include "server/activity/special/benefits.h"
#include "server/campaign/fight_office.h"
#include "server/claims.h"
#include "server/corps/corps.h"
#include "server/deeds.h"
#include "server/rows.h"
#include "server/service/mail.h"
#include "server/service/merit.h"
#include "server/service/rankings.h"
#include "server/service/reports.h"
#include "server/service/unclaimed.h"
#include "server/stand_ins.h"
#include "server/world/map.h"
#include "server/world/map_events.h"
#include "server/world/site.h"

// Pirates keep their losses for a while, so that several troops can wear them down. Everybody who
// has hurt them shares the reward.
namespace server {
namespace {

using namespace GameDef;

constexpr auto recovers = "pirateCampRecovers";
constexpr EventId rankingWeek = 1214;
constexpr std::int32_t shareMail = 1215;
// All open pirate lists share this one topic, whatever level band they show, so showCamp reaches
// them without knowing the band.
constexpr Topic listWindow{TopicKind::PirateList, rankingWeek};

// Only a camp that has been attacked has a record. Its id is the tile.
struct PirateCamp {
  // A camp has three states: no record means full strength, a record with units means weakened,
  // and a record without units means defeated.
  std::int64_t id = 0;
  std::vector<WeaponUnit> units;  // empty: it is defeated
  // The power each player has destroyed, summed over all attacks since the record was made. Its
  // size is also the number of attackers that sets the reward rate.
  std::map<RoleId, std::int64_t> damage;
  // Shown to players once the camp is defeated. The timer started in arriveAtCamp does the actual
  // recovery.
  double recoversAt = 0;
};

// The counters of one player for one day. Attacks left are the daily allowance plus bought minus
// used, so used may exceed the plain allowance.
struct PirateDay {
  std::int32_t day = 0;
  std::int32_t used = 0, bought = 0;
  std::map<std::int32_t, std::int32_t> kills;  // by level band
  // Ids of the task rows whose reward has been taken today; tasksOf reports these with status 2.
  std::vector<std::int32_t> claimed;
  std::vector<ItemCount> loot;
};

// Breaks ties in the weekly ranking, where victories compares players with equal counts by this
// time.
struct PirateWeek {
  double lastVictoryAt = 0;
};

struct PirateMerit {
  std::int64_t merit = 0;
};

// Finds the pirates from the fixed object on the tile, so it also works for a camp without a
// record. A tile without pirates ends in a refusal, which callers that walk over records must
// avoid.
const HaiDaoCfg& pirateAt(std::int32_t pos) {
  const auto* row = config<HaiDaoCfg>().find(tileMap().objectAt(pos));
  if (!row) refuse(Code::TargetGone);
  return *row;
}

// Returns a copy, so changing the result does not change the world. Without a record the camp gets
// its full guards; a defeated camp has a record and keeps its empty units.
PirateCamp campAt(const World& world, std::int32_t pos) {
  const auto* camp = world.all<PirateCamp>().find(pos);
  return camp ? *camp : PirateCamp{pos, placedUnits(pirateAt(pos).guards)};
}

Troop guardsAt(const World& world, std::int32_t pos) {
  return monsterTroop(pirateAt(pos).id, pirateAt(pos).name, campAt(world, pos).units);
}

Board attackersOf(const PirateCamp& camp) {
  std::vector<Ranked> entries;
  for (const auto& [id, damage] : camp.damage) entries.push_back({id, damage});
  return boardOf(std::move(entries));
}

PirateTimesBuyRsp attacksOf(const Player& p) {
  const auto today = readToday<PirateDay>(p);
  // The allowance can shrink during the day, for example with the player's rank. With an allowance
  // of 5, 2 bought and 8 used the sum is -1, and the player sees 0.
  return {std::max(0, pirateAttacksADay(p) + today.bought - today.used), today.bought};
}

PirateEntry entryOf(const World& world, std::int32_t pos) {
  return {pirateAt(pos).id, pos, campAt(world, pos).units.empty(), pirateAt(pos).hdType};
}

MapPirateWarSituationRsp situationAt(const World& world, std::int32_t pos) {
  const auto camp = campAt(world, pos);
  // The current power comes from the survivors and the maximum from the full guards. The recovery
  // time is sent as 0 unless the camp is defeated.
  return {pos, powerOf(armyOf(camp.units)), powerOf(armyOf(placedUnits(pirateAt(pos).guards))),
          camp.units.empty() ? std::int64_t(camp.recoversAt) : 0,
          rankRowsOf(world, attackersOf(camp).entries)};
}

// The map shows a camp's strength as its prosperity.
MapViewData viewOf(const World& world, std::int32_t pos) {
  const auto& pirate = pirateAt(pos);
  const auto situation = situationAt(world, pos);
  return {.pos = pos,
          .playerId = pirate.id,
          .playerName = pirate.name,
          .type = TROOP_PIRATE,
          .lv = pirate.lvl,
          .fanRong = situation.hp,
          .fanRongMax = situation.hpMax};
}

// Must run after the camp's record has been changed or erased, because all messages are built from
// the stored state. Camps with hdType 1 are also announced to everybody on the world map's topic.
void showCamp(World& world, std::int32_t pos, PirateStateTipsNotify::Type news) {
  tellAround(world, WorldMap, pos, MapViewPlayerNotify{WorldMap, {viewOf(world, pos)}});
  tell(world, {TopicKind::PirateBattle, pos}, situationAt(world, pos));
  tell(world, listWindow, PirateListNotify{{entryOf(world, pos)}});
  if (pirateAt(pos).hdType == 1)
    tell(world, {TopicKind::Map, WorldMap}, PirateStateTipsNotify{pirateAt(pos).id, news});
}

// Of this week, which ends a minute before the next one begins.
Board victories(const World& world) {
  const Stage week = stageOf(world, rankingWeek);
  const auto last = dayOf(week.from);
  // While the week runs, days count from its start. In state 0 the closing stage begins on the
  // last day itself, so a stage from day 107 covers days 101 to 107.
  const Days days = week.state != 0 ? since(week.runFrom) : Days{last - 6, last};
  return firstComeFirst(
      board(world, onServer(),
            [&](const State& role) { return counted(role, Deed::MonsterBeaten, days); }),
      [&](RoleId id) { return readRun<PirateWeek>(world, id, rankingWeek).lastVictoryAt; });
}

std::vector<PirateTask> tasksOf(const Player& p) {
  const auto today = readToday<PirateDay>(p);
  std::vector<PirateTask> tasks;
  for (const auto& row : config<HaiDaoShouJiCfg>()) {
    std::int32_t kills = 0;
    // Kills in higher bands count too. For a row of band 3, the kills {2: 4, 3: 1, 5: 2} add up to
    // 3.
    for (const auto& [band, count] : today.kills) kills += band >= row.band ? count : 0;
    // Status 0 is unfinished, 1 can be claimed and 2 has been claimed; the comparison supplies the
    // 0 or 1.
    tasks.push_back({row.id, contains(today.claimed, row.id) ? 2 : kills >= row.count});
  }
  return tasks;
}

// Runs before the troop leaves. The attack is used up here rather than on arrival, so several
// troops on the way can't share the last one.
void checkPirate(Player& p, MarchingTroop& march, const AddTaskTroopReq&) {
  const auto& pirate = pirateAt(march.target);
  if (march.mapId != WorldMap || campAt(p.world, march.target).units.empty())
    refuse(Code::TargetGone);
  if (pirate.lvl > openMineLevel(p.world)) refuse(Code::PiratesNotOpen);
  // A player may have one troop at a time on the way to the same camp; other players' troops don't
  // matter.
  for (const auto& other : p.world.all<MarchingTroop>())
    if (other.roleId == p.id && other.kind == TROOP_PIRATE && other.target == march.target)
      refuse(Code::AlreadyThere);
  march.targetId = pirate.id;
  march.targetName = pirate.name;
  march.targetLv = pirate.lvl;
  if (isStandIn(p)) return;
  if (levelOf(p.role) < commonCfg("haidao_level")) refuse(Code::LevelTooLow);
  if (attacksOf(p).hdNum <= 0) refuse(Code::NoPirateAttacks);
  ++ofToday<PirateDay>(p).used;
  p.push(attacksOf(p));
  hastenForWarOffice(p, march, FightOfficeCfg::Pirates);
}

// Books the victory for one attacker and returns the items without handing them over, because the
// caller decides between spoils and mail.
std::vector<ItemCount> creditVictory(Player& p, const HaiDaoCfg& pirate, std::int32_t rank,
                                     std::int32_t attackers) {
  // Ranks from 2 upwards are treated alike: rank 5 gets the same reward as rank 2.
  auto items = getHaidaojiangli(pirate.id, std::min(rank, 2));
  // Rounding up keeps a small reward from vanishing when the rate is low. The bonus below is added
  // to the amounts already scaled.
  for (auto& item : items) item.count = part(item.count, getPirateRate(attackers), Round::Up);
  if (!isStandIn(p)) addPirateBonus(p, items);
  auto& today = ofToday<PirateDay>(p);
  // Everybody who hurt the camp gets this kill, not just the player whose troop finished it. It
  // must be counted before tasksOf is pushed.
  ++today.kills[pirateBandOf(pirate.lvl)];
  addItems(today.loot, items);
  beatMonsters(p, pirate.lvl);
  reportToWarOffice(p, FightOfficeCfg::Pirates, pirate.lvl);
  p.push(PirateTaskNotify{tasksOf(p)});
  return items;
}

void arriveAtCamp(Player& p, MarchingTroop& march) {
  const auto& pirate = pirateAt(march.target);
  const Troop guards = guardsAt(p.world, march.target);
  if (!guards.stands()) {  // somebody was faster, so the attack is given back
    auto& used = ofToday<PirateDay>(p).used;
    used = std::max(0, used - 1);
    p.push(attacksOf(p));
    return tellCalledOff(p, march);
  }
  auto fought = clash(p, march, guards);
  // An existing record is continued, so damage from earlier attacks stays in place. A new one
  // starts empty and gets its units in the next step.
  auto& camp = p.world.all<PirateCamp>().put(march.target);
  camp.units = fought.won ? std::vector<WeaponUnit>() : fought.survivors.units();
  // Guards of power 900 with survivors of power 640 give 260 damage. The minimum of 1 lets even an
  // attack that destroyed nothing share in the reward.
  camp.damage[p.id] += std::max<std::int64_t>(1, guards.power() - fought.survivors.power());
  camp.recoversAt = p.world.now + pirate.seconds;
  p.world.later(pirate.seconds, recovers, march.target);
  if (fought.won) {
    for (const auto& [id, damage, rank] : attackersOf(camp).entries) {
      Player attacker(p.world, id);
      const auto items = creditVictory(attacker, pirate, rank, std::int32_t(camp.damage.size()));
      // The troop that struck last carries its items home as spoils, while the others have no
      // troop here and get theirs by mail.
      if (id == p.id) {
        addSpoils(march, fought, items);
      } else {
        sendMail(attacker, {.cfgId = shareMail, .args = {rank}, .items = items});
      }
    }
  }
  // Comes after the spoils, since addSpoils still works on this fight's result.
  conclude(p, fought);
  showCamp(p.world, march.target,
           fought.won ? PirateStateTipsNotify::Defeated : PirateStateTipsNotify::Attacked);
}

PirateListRsp listFor(Player& p, std::int32_t band) {
  constexpr std::size_t mostCamps = 12;
  watch(p, listWindow);
  std::vector<std::pair<std::int64_t, std::int32_t>> found;
  // Goes through the fixed map objects rather than the records, so camps nobody has attacked are
  // listed as well.
  for (const auto& [pos, id] : tileMap().objects())
    if (const auto* row = config<HaiDaoCfg>().find(id); row && pirateBandOf(row->lvl) == band)
      found.emplace_back(WorldUtil::squaredDistance(std::int32_t(p.role.zuoBiao), pos), pos);
  // Sorts by squared distance, which gives the same order as the distance itself; equally distant
  // camps follow by tile number.
  std::ranges::sort(found);
  PirateListRsp answer{band};
  for (const auto& [distance, pos] : found) {
    // The two lists fill up separately, each with at most 12 of the nearest camps.
    auto& list = pirateAt(pos).hdType == 1 ? answer.hdwInfo : answer.infoList;
    if (list.size() < mostCamps) list.push_back(entryOf(p.world, pos));
  }
  return answer;
}

// Either claims one task reward or turns in flags. Both ways end with the same answer of kill
// counters and total merit.
PirateCommitRsp commit(Player& p, const PirateCommitReq& m) {
  if (m.opType == m.ClaimTask) {
    if (std::ranges::none_of(tasksOf(p),
                             [&](auto& task) { return task.id == m.itemId && task.status == 1; }))
      refuse(Code::Impossible);
    claimOnce(ofToday<PirateDay>(p).claimed, m.itemId);
    giveAll(p, requiredRow<HaiDaoShouJiCfg>(m.itemId).reward);
    p.push(PirateTaskNotify{tasksOf(p)});
  } else {
    std::int64_t flags = 0;
    // Flags may lie in several stacks, so they are summed first; the whole sum is then turned in
    // at once.
    for (const auto& [pos, item] : p.read<Bag>().base)
      flags += item.itemId == ITEM_PIRATE_FLAG ? item.count : 0;
    if (m.itemId != ITEM_PIRATE_FLAG || flags == 0) refuse(Code::Impossible);
    take(p, ITEM_PIRATE_FLAG, flags);
    // This running total is what the panel shows, while gainMerit credits the same amount to the
    // player.
    p.get<PirateMerit>().merit += flags * commonCfg("pirateFlagMerit");
    gainMerit(p, flags * commonCfg("pirateFlagMerit"));
  }
  return {countersOf(readToday<PirateDay>(p).kills), p.read<PirateMerit>().merit};
}

void answerPanel() {
  answer<MapPirateWarSituationReq>([](Player& p, auto& m) {
    watch(p, {TopicKind::PirateBattle, m.pos});
    return situationAt(p.world, m.pos);
  });
  answer<PiratePanelCloseReq>([](Player& p, auto&) { unwatch(p, TopicKind::PirateBattle); });
  answer<PirateProfitStateReq>([](Player& p, auto& m) {
    auto attackers = campAt(p.world, m.pos).damage;
    // Adds the asking player unless already listed, so the rate is the one that would apply with
    // that player taking part. With two other attackers the rate is for three; if the player is
    // one of the two, it stays at two.
    attackers.emplace(p.id, 0);
    return PirateProfitStateRsp{m.pos, getPirateRate(std::int32_t(attackers.size()))};
  });
  answer<RobberRewardInfoReq>(
      [](Player& p, auto&) { return RobberRewardInfoRsp{readToday<PirateDay>(p).loot}; });
}

const Feature pirates([] {
  marchKind(TROOP_PIRATE, {.check = checkPirate, .arrive = arriveAtCamp});
  mapObjectKind(TROOP_PIRATE,
                {.list =
                     [](const World& world, std::int32_t mapId, std::vector<MapViewData>& all) {
                       // Lists only camps with a record. The lookup skips records whose tile no
                       // longer holds pirates, for which viewOf would refuse.
                       for (const auto& camp : world.all<PirateCamp>())
                         if (mapId == WorldMap &&
                             config<HaiDaoCfg>().find(tileMap().objectAt(std::int32_t(camp.id))))
                           all.push_back(viewOf(world, std::int32_t(camp.id)));
                     },
                 .scout =
                     [](Player& p, ScoutReportDetail& report) {
                       describeDefender(p.world, guardsAt(p.world, report.pos), report);
                     }});
  due(recovers, [](World& world, auto id) {
    constexpr double untilNextLook = 60;  // while a troop marches to pirates who are weakened
    const auto pos = std::int32_t(id);
    // A weakened camp waits another 60 seconds as long as a troop is on its way there. A defeated
    // camp recovers at once, even if it is a target.
    if (!campAt(world, pos).units.empty() && isTarget(world, WorldMap, pos))
      return world.later(untilNextLook, recovers, pos);
    // Without the record the camp is back at full strength. This comes before showCamp so that the
    // message shows the restored guards.
    world.all<PirateCamp>().erase(pos);
    showCamp(world, pos, PirateStateTipsNotify::Appeared);
  });
  onStage(rankingWeek, [](World& world, const Stage& stage) {
    if (stage.state == 0) mailPrizes(world, rankingWeek, victories(world), piratePrizes());
  });
  scoresForCorps(rankingWeek, victories);
  ranks(RankType::Pirates, {[](const Player& p) { return victories(p.world); }});
  furnishes([](Player& standIn, Dice& dice) {
    did(standIn, Deed::MonsterBeaten, dice.between(0, 1 + levelOf(standIn.role) / 12));
  });
  atLogin([](Player& p, PlayerLoginRes& record) {
    record.hdNum = attacksOf(p).hdNum;
    record.hdBuy = attacksOf(p).hdBuy;
  });
  // The daily allowance depends on junXian, so a change of it must be sent to the player.
  changed<Role>([](Player& p, const Role& before) {
    if (p.role.junXian != before.junXian && !isStandIn(p)) p.push(attacksOf(p));
  });
  answer<PirateTimesInfoReq>([](Player& p, auto&) { return attacksOf(p); });
  answer<PirateTimesBuyReq>([](Player& p, auto&) {
    // Counts first and compares afterwards: with a limit of 3, the fourth purchase makes 4 and is
    // refused before gold is taken.
    if (++ofToday<PirateDay>(p).bought > vipGives(p.role.vip, pirateAttacksVip))
      refuse(Code::MapLimitReached);
    take(p, ITEM_GOLD, commonCfg("pirateAttackPrice"));
    return PirateTimesBuyRsp{attacksOf(p).hdNum, attacksOf(p).hdBuy, 0};
  });
  answer<PirateListReq>([](Player& p, auto& m) { return listFor(p, m.index); });
  answer<PirateListCloseReq>([](Player& p, auto&) { unwatch(p, listWindow.kind); });
  answer<PirateInfoReq>([](Player& p, auto&) {
    return PirateInfoRsp{tasksOf(p), countersOf(readToday<PirateDay>(p).kills),
                         p.read<PirateMerit>().merit};
  });
  // Finished tasks that nobody claimed are claimed for the player when the day ends, before its
  // counters are lost. The loop runs over a finished list, so commit may change the claims
  // meanwhile.
  lastsUntil(Lasting::Day, [](Player& p, auto) {
    for (const auto& task : tasksOf(p))
      if (task.status == 1) commit(p, {.itemId = task.id, .opType = PirateCommitReq::ClaimTask});
  });
  answer<PirateCommitReq>([](Player& p, auto& m) { return commit(p, m); });
  answerPanel();
});

}  // namespace

std::int32_t pirateAttacksADay(const Player& p, BonusDay day) {
  const auto* rank = config<JunXianCfg>().find(p.role.junXian);
  // A player whose junXian has no row gets no extra attacks from it but keeps the common number
  // and the day's bonus.
  return std::int32_t(commonCfg("pirateAttacks")) + (rank ? rank->haidaocishu : 0) +
         extraPirateAttacks(p.world, day);
}

void beatMonsters(Player& p, std::int32_t level) {
  did(p, Deed::MonsterBeaten, 1, level);
  // Each victory moves the time forward, so it tells when the player reached the present count.
  ofRun<PirateWeek>(p, rankingWeek).lastVictoryAt = p.world.now;
}

}  // namespace server
