/*
 * Keeps the state of one siege of the capital and hooks into the calendar, marches, fights and
 * city changes to move it on. When the stage opens, begin fixes the defending corps; arrive then
 * turns isTaken over with each successful storm, and fights and captures feed score. When the
 * stage closes, end hands over the city and settles with the human fighters. Sides are measured
 * against CapitalSiege::defender, while the city record keeps naming the holder even when the
 * besiegers are inside. Rankings, camps and targets are worked out from this state whenever a
 * client asks.
 */
#include "kite/rule/war/capital_war.h"

#include <algorithm>
#include <cmath>

#include "kite/core/random.h"
#include "kite/message/war/rewards.h"
#include "kite/rule/common.h"
#include "kite/rule/item_sum.h"
#include "kite/rule/role/role.h"
#include "server/activity/ranks.h"
#include "server/bag/bag.h"
#include "server/board.h"
#include "server/city/cities.h"
#include "server/rows.h"
#include "server/service/mail.h"
#include "server/service/unclaimed.h"
#include "server/stand_ins.h"
#include "server/troop/formations.h"
#include "server/war/targets.h"

// The siege of the capital. The corps that holds it when the siege begins defends it against all
// others. The capital may change hands between both sides until time runs out.
namespace server {
namespace {

using namespace GameDef;

// Scores count whole steps of 50 destroyed. leastPoints goes to whoever marches into a fight, even
// if nothing was destroyed, and capturePoints to whoever storms the capital.
constexpr std::int64_t powerPerPoint = 50, leastPoints = 10, capturePoints = 500;
constexpr int marchesAtOnce = 4;
constexpr std::int32_t targetsMail = 1702;
constexpr Topic everybody{TopicKind::Server, homeServer};

struct SiegeFighter {
  std::int64_t corpsId = 0;  // the first for which the player took part
  std::int64_t score = 0, destroyed = 0;
};
struct CapitalSiege {
  // Nonzero once somebody holds the capital, which decides what a storm does in arrive: turn
  // isTaken over, or make the winner the defender.
  std::int64_t defender = 0;  // a corps; 0: still nobody but the militia
  bool isTaken = false;       // by the attackers
  double begun = never;       // whoever joins a corps later has no share in what it holds
  std::map<RoleId, SiegeFighter> fighters;
  std::map<std::int64_t, std::int64_t> corpsScores;  // whoever leaves takes none of it along
};
struct CapitalHistory {
  std::int64_t id = 0;
  // 1 if the defenders kept the capital, 2 if the attackers had it at the end. describe sends 0 as
  // long as there is no entry.
  std::int32_t result = 0;  // as CityCapitalInfoRsp tells it
};

struct SiegeTargets {
  ClaimedTargets claimed;
};
// Belongs to the player and not to a run, so an unclaimed record is still there when the next
// siege ends. State 1 can be claimed, 2 has been claimed.
struct SiegeSettlement {
  CityCapitalSettlementRsp record;  // state 0: there is none
};

const ChengShiCfg& capital() { return requiredRow<ChengShiCfg>(CITY_CAPITAL_ID); }
const CapitalSiege& siege(const World& world) {
  return readRun<CapitalSiege>(world, capitalWarEvent);
}
CapitalSiege& changeSiege(World& world) { return ofRun<CapitalSiege>(world, capitalWarEvent); }

// The test for 0 matters while the capital is free: defender is 0 then too, and a player without a
// corps would otherwise count as a defender.
SiegeSide sideOf(const World& world, std::int64_t corpsId) {
  return corpsId != 0 && corpsId == siege(world).defender ? DefenceSide : AttackSide;
}
// The defenders are inside until isTaken, the attackers afterwards. With no defender and isTaken
// false this is false for every corps, so even the first to come has to storm.
bool isInside(const World& world, std::int64_t corpsId) {
  return siege(world).isTaken == (sideOf(world, corpsId) == AttackSide);
}
// While the besiegers are in, the city record still names the former holder, so they are reported
// under an id of their own.
std::int64_t holderOf(const World& world) {
  return siege(world).isTaken ? besiegersId : cityRecord(world, CITY_CAPITAL_ID).holder;
}

CityCapitalDefendCorpsNotify defender(const World& world) {
  const auto* corps = world.all<Corps>().find(siege(world).defender);
  return corps ? CityCapitalDefendCorpsNotify{corps->id, corps->name}
               : CityCapitalDefendCorpsNotify{};
}

CityCapitalInfoRsp describe(const World& world) {
  const auto asList = [](const char* key) { return asRewardList(commonItems(key)); };
  const auto* history = world.all<CapitalHistory>().find(capitalWarEvent);
  const auto* holder = world.all<Corps>().find(cityRecord(world, CITY_CAPITAL_ID).holder);
  // corpsName comes from the city record and holderId from insideOf, so the two can tell of
  // different sides while the besiegers are in the capital.
  return {.result = history ? history->result : 0,
          .state = isRunning(world, capitalWarEvent),
          .corpsName = holder ? holder->name : "",
          .defProperty = asList("siegeDefence"),
          .atkProperty = asList("siegeAttack"),
          .holderId = insideOf(world, capital())};
}

// Who defends the capital, and who is inside.
void tellSides(World& world) {
  tell(world, everybody, defender(world));
  tell(world, everybody, describe(world));
}

// Scores, rankings and targets.

std::int64_t scoreOf(const World& world, RoleId id) {
  const auto& fighters = siege(world).fighters;
  return fighters.contains(id) ? fighters.at(id).score : 0;
}

const ClaimedTargets& claimedBy(const Player& p) {
  return readRun<SiegeTargets>(p.world, p.id, capitalWarEvent).claimed;
}

// Each target is measured by the player's own score in this siege, not by that of the corps.
WarTargets targetsOf(const Player& p) {
  WarTargets targets;
  for (const auto& row : config<SDBWtaskCfg>())
    targets.push_back({row.id, scoreOf(p.world, p.id), row.point, row.reward});
  return targets;
}

// State 2 marks a claimed target. One that is reached but still unclaimed has state 0 like one out
// of reach; the score sent along tells them apart.
CityCapitalTask taskOf(const Player& p, const WarTarget& target) {
  return {target.id, target.score, std::ranges::count(claimedBy(p), target.id) > 0 ? 2 : 0};
}

void tellWaitingRewards(const Player& p) {
  const auto waiting = waitingTargets(targetsOf(p), claimedBy(p));
  tell(p.world, p.id, CityCapitalRewardsNotify{std::int32_t(waiting.size())});
}

// Points go to the player and to the corps of this moment, while fighter.corpsId stays with the
// first corps that is not 0. Someone who scores 300 for one corps and 200 for another has 500
// points, but each corps keeps its part. A call with two zeros still matters: it enters player and
// corps among those who took part.
void score(Player& p, std::int64_t destroyed, std::int64_t extra) {
  auto& siege = changeSiege(p.world);
  auto& fighter = siege.fighters[p.id];
  // The division drops the rest: for 1,240 destroyed and 10 extra this is 24 + 10 = 34.
  const auto gained = destroyed / powerPerPoint + extra;
  if (fighter.corpsId == 0) fighter.corpsId = p.role.junTuanId;
  fighter.destroyed += destroyed;
  fighter.score += gained;
  siege.corpsScores[p.role.junTuanId] += gained;
  if (isHuman(p.id)) tellWaitingRewards(p);
}

// Each side is credited with what the other one lost, hence the crossed arguments. Fights on other
// maps or tiles, or while no siege is on, count for nothing.
void scoreFight(World& world, const Clash& clash) {
  const auto& report = clash.report;
  if (report.mapId != WorldMap || report.pos != tileOf(capital()) || !siegeOf(world, capital()))
    return;
  Player attacker(world, report.atkId);
  score(attacker, clash.defenderLoss, leastPoints);
  // The attacker has been paid by now; a defending id without a role has nobody to credit.
  if (!findRole(world, report.defId)) return;
  Player defender(world, report.defId);
  score(defender, clash.attackerLoss, 0);
}

Board playerBoard(const World& world) {
  std::vector<Ranked> entries;
  for (const auto& [id, fighter] : siege(world).fighters) entries.push_back({id, fighter.score});
  return boardOf(std::move(entries));
}

Board corpsBoard(const World& world) {
  std::vector<Ranked> entries;
  for (const auto& [id, sum] : siege(world).corpsScores)
    if (world.all<Corps>().find(id)) entries.push_back({id, sum});
  // A corps that only guarded the capital comes last.
  return boardOfCorps(world, std::move(entries), 0);
}

// Type 2 is a player, whose role must exist. For a corps that cannot be found, id 0 included, name
// and power stay empty.
RankData rankRow(const World& world, std::int32_t type, const Ranked& entry) {
  RankData row{.id = entry.id, .rank = entry.rank, .value1 = entry.score};
  if (type == 2) {
    const auto& role = roleAt(world, entry.id);
    row.name = role.jueSeMing;
    row.value = role.zhanDouLi;
  } else if (const auto* corps = world.all<Corps>().find(entry.id)) {
    row.name = corps->name;
    row.value = corpsPower(world, *corps);
  }
  return row;
}

// Type 1 ranks corps, type 2 players. The asker's own row is sent separately, so that it is told
// even to those behind the first 100.
CityCapitalRankInfoRsp ranking(const Player& p, std::int32_t type) {
  constexpr std::int64_t shown = 100;
  if (type != 1 && type != 2) refuse(Code::Impossible);
  const auto board = type == 1 ? corpsBoard(p.world) : playerBoard(p.world);
  const auto ownId = type == 1 ? p.role.junTuanId : p.id;
  CityCapitalRankInfoRsp answer{type};
  for (const auto& entry : board.page(1, shown))
    answer.list.push_back(rankRow(p.world, type, entry));
  answer.selfRank = rankRow(p.world, type, {ownId, board.scoreOf(ownId), board.rankOf(ownId)});
  return answer;
}

// Gathers who fought and who stands guard right now. The sets count a player once per corps,
// however many troops they have there. Fighters are listed under their first corps but guards
// under their present one, so whoever has changed corps can appear in both.
std::vector<CityCapitalCampRow> campOf(const World& world, std::int32_t side) {
  std::map<std::int64_t, std::set<RoleId>> fighters;
  // Written for its effect: the index creates an empty set, so the defending corps is listed with
  // 0 members even before it has fought.
  if (siege(world).defender != 0) fighters[siege(world).defender];
  for (const auto& [id, fighter] : siege(world).fighters) fighters[fighter.corpsId].insert(id);
  if (siegeOf(world, capital()))
    for (const auto id : troopsAt(world, WorldMap, tileOf(capital()))) {
      const auto guard = world.all<MarchingTroop>().at(id).roleId;
      fighters[roleAt(world, guard).junTuanId].insert(guard);
    }
  std::vector<CityCapitalCampRow> rows;
  for (const auto& [id, members] : fighters)
    if (const auto* corps = world.all<Corps>().find(id); corps && sideOf(world, id) == side)
      rows.push_back({corps->name, corpsPower(world, *corps), std::ssize(members)});
  return rows;
}

// The fight for the capital.

void checkMarch(Player& p, MarchingTroop& march) {
  corpsOf(p);
  auto pace = paceOf(p.state(), march);
  pace.bonus += commonCfg("sdbwspeedxz");
  // The travel time is worked out anew with the siege's bonus, rounded down to whole units, and
  // kept at 1 or more.
  march.travel = std::max(1.0, std::floor(marchTime(pace)));
}

// The bonus follows the side in the siege, not the part in this fight. Once the capital is taken,
// those who march against it are the original defenders, so the marching troop gets siegeDefence
// and the troop inside gets siegeAttack.
void strengthenSides(const World& world, const MarchingTroop& march, Troop& attacker,
                     Troop& defender) {
  if (march.mapId != WorldMap || march.target != tileOf(capital()) || !siegeOf(world, capital()))
    return;
  const auto defence = commonItems("siegeDefence"), attack = commonItems("siegeAttack");
  const bool isTaken = siege(world).isTaken;
  strengthen(attacker.army, isTaken ? defence : attack);
  strengthen(defender.army, isTaken ? attack : defence);
}

// The corps must exist. The former holder is read and told first, because after passCity the
// record names the new one.
void capture(World& world, std::int64_t corpsId) {
  const auto former = cityRecord(world, CITY_CAPITAL_ID).holder;
  if (world.all<Corps>().find(former))
    addCorpsNews(
        world, former, NewsPlaceTaken,
        {world.all<Corps>().at(corpsId).name, MailArgument::nameOf(CITY_CAPITAL_ID).encoded});
  passCity(world, capital(), corpsId);
  announceCapture(world, capital(), {TopicKind::Server, homeServer});
}

// A corps that is inside already only adds its troop to the garrison. Others have to storm, and a
// failed storm ends the visit without points or a change of sides. A success moves the corps
// inside, so its troop is stationed like the others.
void arrive(Player& p, MarchingTroop& march) {
  const auto& city = capital();
  const auto corpsId = corpsOf(p).id;
  if (!isInside(p.world, corpsId)) {
    if (!storm(p, march, city)) return showCity(p.world, city);
    score(p, 0, capturePoints);
    if (auto& now = changeSiege(p.world); now.defender != 0) {
      // The city record stays as it is here. For a capital with a defender, end decides which
      // corps receives it.
      now.isTaken = !now.isTaken;
      updateSite(p.world, city);
    } else {  // whoever beats the militia of a free capital defends it from now on
      now.defender = corpsId;
      capture(p.world, corpsId);
    }
    tellSides(p.world);
  }
  station(p.world, march, TROOP_FIGHT_CITY);
  showCity(p.world, city);
}

// The course of a siege.

// A capital whose defenders have disbanded is free again, unless the attackers are in it.
void followCapital(World& world, const ChengShiCfg& city, std::int64_t) {
  // Runs whenever a city passes, so other cities are sorted out first.
  if (city.id != CITY_CAPITAL_ID || cityRecord(world, city.id).holder != 0 ||
      !siegeOf(world, city) || siege(world).isTaken)
    return;
  // With defender 0 all corps count as attackers, and the next one to storm the capital becomes
  // its defender in arrive.
  changeSiege(world).defender = 0;
  tellSides(world);
}

void begin(World& world) {
  auto& siege = changeSiege(world);
  // A copy, since the record's holder can change before the siege is over, for example when the
  // corps disbands.
  siege.defender = cityRecord(world, CITY_CAPITAL_ID).holder;
  siege.begun = world.now;
  musterDefenders(world, capital());
}

// The rankings no longer show a corps that has disbanded, but its fighters are paid by its score.
std::int32_t rankForGift(const World& world, std::int64_t corpsId) {
  // A disbanded corps gets the place that its score would have had. If the board shows 900, 600
  // and 300, a disbanded corps with 500 has two ahead of it and is paid as third. A corps without
  // a score keeps what rankOf returned.
  const auto board = corpsBoard(world);
  const auto& scores = siege(world).corpsScores;
  const auto rank = board.rankOf(corpsId);
  if (rank > 0 || !scores.contains(corpsId)) return rank;
  const auto isAhead = [&](const Ranked& other) { return other.score > scores.at(corpsId); };
  return 1 + std::int32_t(std::ranges::count_if(board.entries, isAhead));
}

// The player must be among the fighters, and the city must have been handed over already, since
// the members' prize depends on its holder. The new record replaces the old one completely.
void settle(Player& p, std::int32_t result) {
  auto& record = p.get<SiegeSettlement>().record;
  const auto& fighter = siege(p.world).fighters.at(p.id);
  const auto side = sideOf(p.world, fighter.corpsId);
  record = {.state = 1,
            .result = (result == 2) == (side == AttackSide),
            .camp = side,
            .pointRank = rankForGift(p.world, fighter.corpsId),
            .gx = meritContribution(fighter.score),
            .gj = fighter.score,
            .jg = fighter.destroyed,
            .gjWpList = meritCrates(fighter.score),
            .endedAt = std::int64_t(p.world.now)};
  // The prize goes by the player's present corps, not by the one they fought for, and only to
  // those who share in what the corps holds since before the siege.
  if (cityRecord(p.world, CITY_CAPITAL_ID).holder == p.role.junTuanId &&
      sharesIn(p, siege(p.world).begun))
    record.gxWpList = asRewardList(cityPrize(CITY_CAPITAL_ID, CityPrize::Members, 0));
  p.push(record);
}

// Serves the player's request and, from end, the mail for a record left unclaimed. Only state 1
// passes, so one settlement pays once.
void claimGift(Player& p) {
  auto& record = p.get<SiegeSettlement>().record;
  if (record.state != 1) refuse(Code::WarRewardClaimed);
  record.state = 2;
  giveAll(p, fromRewardList(record.gxWpList));
  giveAll(p, fromRewardList(record.gjWpList));
  giveAll(p, siegeGift(record));
  payContribution(p, record.gx);
}

// The order matters: guards are entered as fighters first, then the capital is handed over, and
// only then are the fighters settled, which reads both results.
void end(World& world) {
  const bool isTaken = siege(world).isTaken;
  for (const auto id : troopsAt(world, WorldMap, tileOf(capital()))) {
    auto& march = world.all<MarchingTroop>().change(id);
    Player owner(world, march.roleId);
    // Whoever guards it has taken part, also without a fight. Those who joined the corps during the
    // siege must have fought, and so must a garrison that has had its share of an earlier one.
    if (sharesIn(owner, siege(world).begun) && std::exchange(march.counted, 1) == 0)
      score(owner, 0, 0);
    if (march.kind == TROOP_FIGHT_CITY) sendHome(world, march);
  }
  if (isTaken) {
    // The best attacking corps on the board receives the capital, not the one that stormed it
    // last. With the defender at 900, B at 700 and C at 400 it goes to B. If no attacking corps is
    // left, the record stays.
    for (const auto& [id, score, rank] : corpsBoard(world).entries) {
      if (sideOf(world, id) != AttackSide) continue;
      capture(world, id);
      break;
    }
  }
  musterDefenders(world, capital());
  if (const auto* holder = world.all<Corps>().find(cityRecord(world, CITY_CAPITAL_ID).holder))
    fillOffices(world, *holder);
  const auto result = isTaken ? 2 : 1;
  // As long as the capital is free, nobody has held it.
  if (siege(world).defender != 0) world.all<CapitalHistory>().put(capitalWarEvent).result = result;
  for (const auto& [id, fighter] : siege(world).fighters) {
    if (!isHuman(id)) continue;
    Player p(world, id);
    // An old unclaimed settlement has to be mailed before settle overwrites it.
    if (p.read<SiegeSettlement>().record.state == 1)
      mailUnclaimed(p, world.now, {formerWarMail}, [&] { claimGift(p); });
    mailTargets(p, targetsOf(p), ofRun<SiegeTargets>(p, capitalWarEvent).claimed, targetsMail);
    settle(p, result);
  }
}

// Stand-ins of both sides march for the capital.
void contest(World& world) {
  if (!isRunning(world, capitalWarEvent)) return;
  auto ids = standIns(world);
  std::erase_if(ids, [&](RoleId id) {
    const auto& role = roleAt(world, id);
    return role.junTuanId == 0 || levelOf(role) < cityWarLevel || !canMarch(world, id);
  });
  for (int i = 0; i < marchesAtOnce && !ids.empty(); ++i) {
    const auto chosen = ids.begin() + random(0, std::ssize(ids) - 1);
    Player fighter(world, *chosen);
    // The fighter is built before this, since erasing makes the iterator invalid.
    ids.erase(chosen);
    act(fighter, marchRequest(TROOP_CITY, tileOf(capital()), strongestLineUp(fighter.state())));
  }
}

const Feature capitalWars([] {
  besieges(CITY_CAPITAL_ID,
           {.stage = [](const World& world) { return stageOf(world, capitalWarEvent); },
            .holder = holderOf,
            .isInside = isInside,
            .check = checkMarch,
            .arrive = arrive});
  fightBonuses().push_back(strengthenSides);
  fightWatchers().push_back(scoreFight);
  onCityPassed(followCapital);
  onStage(capitalWarEvent, [](World& world, const Stage& stage) {
    tell(world, everybody, CityCapitalActOpenRsp{stage.state});  // before its results
    stage.state != 0 ? begin(world) : end(world);
    updateSite(world, capital());
    showCity(world, capital());
    tell(world, everybody, defender(world));
    // An empty notice sets the count of waiting rewards back for everybody.
    tell(world, everybody, CityCapitalRewardsNotify{});
  });
  serverHabit("capitalAssault", 90, contest);

  answer<CityCapitalActOpenReq>([](Player& p, auto&) {
    return CityCapitalActOpenRsp{stageOf(p.world, capitalWarEvent).state};
  });
  answer<CityCapitalDefendCorpsReq>([](Player& p, auto&) {
    tellWaitingRewards(p);
    return defender(p.world);
  });
  answer<CityCapitalInfoReq>([](Player& p, auto&) { return describe(p.world); });
  answer<CityCapitalCampListReq>(
      [](Player& p, auto& m) { return CityCapitalCampListRsp{campOf(p.world, m.type)}; });
  answer<CityCapitalRankInfoReq>([](Player& p, auto& m) { return ranking(p, m.type); });
  answer<CityCapitalTaskInfoReq>([](Player& p, auto&) {
    CityCapitalTaskInfoRsp tasks;
    for (const auto& target : targetsOf(p)) tasks.list.push_back(taskOf(p, target));
    return tasks;
  });
  answer<CityCapitalTaskCollectReq>([](Player& p, auto& m) {
    claimTarget(p, targetsOf(p), ofRun<SiegeTargets>(p, capitalWarEvent).claimed, m.index);
    tellWaitingRewards(p);
    return CityCapitalTaskCollectRsp{m.index, {m.index, scoreOf(p.world, p.id), 2}};
  });
  answer<CityCapitalSettlementReq>([](Player& p, auto&) {
    // The record travels as a push, and nothing is sent if the player has never been settled with.
    if (p.read<SiegeSettlement>().record.state != 0) p.push(p.read<SiegeSettlement>().record);
  });
  answer<CityCapitalGiftCollectReq>([](Player& p, auto&) {
    claimGift(p);
    return CityCapitalGiftCollectRsp{1};
  });
});

}  // namespace
}  // namespace server
