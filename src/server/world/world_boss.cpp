/*
 * Runs a boss event in which a player's troop strikes after a timed trip and scores the damage it
 * deals. setOut notes the time of the strike and starts a timer; strike then fights the duel, adds
 * the score and, in automatic mode, sets out again. A player's progress and the choice of boss
 * belong to the current run, while the formation and the last results are stored outside it. The
 * stage handler chooses the boss when a run opens, and saves the boards and mails the prizes when
 * it ends.
 */
#include "kite/message/world/world_boss.h"
#include "kite/rule/activity/task/ids.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/common.h"
#include "kite/rule/role/role.h"
#include "server/activity/ranks.h"
#include "server/activity/run.h"
#include "server/armory/armory.h"
#include "server/campaign/fight.h"
#include "server/corps/corps.h"
#include "server/duel.h"
#include "server/open_days.h"
#include "server/topics.h"
#include "server/troop/formations.h"
#include "server/world/map.h"
#include "server/world/map_events.h"

// The world boss: a race for damage. The troop is a copy of the stored formation, so it takes no
// march slot and loses nothing.
namespace server {
namespace {

using namespace GameDef;

constexpr EventId event = ACTIVITY_WORLDBOSS_ID;
constexpr Topic bossWindow{TopicKind::WorldBoss, event};
constexpr auto strikes = "worldBossStrike";
constexpr std::int32_t fightIsOn = 2;  // as the map numbers the state
constexpr double timesStronger = 1.5;  // the boss, than any troop that strikes him

// Stored with the player and not with the run, so it needn't be set again for the next boss.
struct BossFormation {
  WeaponFormation lineUp;
};

// What one player has done in the current run.
struct BossAttacker {
  double strikesAt = 0;  // 0: the troop is at home
  std::int64_t lastBattle = 0;
  // Earlier speed-ups of this run; the price of the next one depends on it.
  std::int32_t speedUps = 0;
  bool isAuto = false;
  // Levels by the id of the tactic. One that was never raised has no entry.
  std::map<std::int32_t, std::int32_t> tactics;
};

struct BossVisit {
  std::int32_t kind = OrdinaryBoss, level = 1;
};

// The last rankings of each kind of boss.
struct BossResults {
  // By kind of boss, so the end of one kind's run leaves the last results of the other in place.
  std::map<std::int32_t, Board> boards, corpsBoards;
  std::map<std::int32_t, std::int32_t> levels;
};

const BossVisit& bossOf(const World& world) { return readRun<BossVisit>(world, event); }
const BossAttacker& attackerOf(const World& world, RoleId id) {
  return readRun<BossAttacker>(world, id, event);
}
const BossAttacker& attackerOf(const Player& p) { return attackerOf(p.world, p.id); }

// The function given to eventBoard turns a power into a likely score: 1,000 becomes 20,000.
Board damageBoard(const World& world) {
  // Of a player's power: half an hour of strikes, with some tactics.
  constexpr double damageOfRun = 20;
  return eventBoard(world, event, [](double power) { return power * damageOfRun; });
}

XingJunInfo lineOf(const World& world, RoleId id) {
  const auto& attacker = attackerOf(world, id);
  // A troop that was out when the event ended counts as being at home, though its strikesAt is
  // still set.
  const bool isOut = attacker.strikesAt > 0 && isRunning(world, event);
  return {
      .remainTime = {isOut ? std::max<std::int64_t>(1, std::llround(attacker.strikesAt - world.now))
                           : 0},
      .totalTime = commonCfg("bossMarchSeconds"),
      .btId = attacker.lastBattle};
}
XingJunInfo lineOf(const Player& p) { return lineOf(p.world, p.id); }

// As others see it on the map.
XingJunInfo publicLineOf(const World& world, RoleId id) {
  const auto& role = roleAt(world, id);
  // Taken from lineOf, so that the owner and the others see the same time. The total is sent only
  // while the troop is out.
  const auto own = lineOf(world, id);
  return {.playerId = id,
          .startPos = std::int32_t(role.zuoBiao),
          .targetPos = WORLD_BOSS_POS,
          .type = TROOP_WORLD_BOSS,
          .remainTime = own.remainTime,
          .totalTime = own.remainTime.sent > 0 ? own.totalTime : 0,
          .junTuanId = role.junTuanId,
          .playerName = role.jueSeMing,
          .playerLv = std::int32_t(levelOf(role))};
}

void showOnMap(Player& p) {
  tell(p.world, {TopicKind::Map, WorldMap}, XingJunNotify{{publicLineOf(p.world, p.id)}});
}

// strikesAt and the timer must be set together: strike ignores a timer when strikesAt is 0. The
// map is told last because its line is worked out from strikesAt.
void setOut(Player& p) {
  const auto seconds = double(commonCfg("bossMarchSeconds"));
  ofRun<BossAttacker>(p, event).strikesAt = p.world.now + seconds;
  p.later(seconds, strikes);
  showOnMap(p);
}

void startAttack(Player& p) {
  requireStage(p.world, event);
  if (levelOf(p.role) < commonCfg("boss_level")) refuse(Code::LevelTooLow);
  if (p.read<BossFormation>().lineUp.unitList.empty()) refuse(Code::NoBossTroop);
  // A troop that is already out isn't sent again, but the player still gets its present state.
  if (attackerOf(p).strikesAt == 0) setOut(p);
  p.push(WorldBossTroopNotify{lineOf(p)});
}

WeaponFormation bossLineUp(const Player& p) {
  return presentLineUp(p.state(), p.read<BossFormation>().lineUp, Muster::Everybody);
}

Troop bossTroopOf(const Player& p) {
  Troop troop = troopOf(p.state(), bossLineUp(p));
  if (const auto* lent = getZengYuanCfg(openDays(p.world))) {
    // Lent squads only fill gaps. If the player has unit 5 and is lent 5 and 9, only 9 joins. As
    // the test looks at the growing army, a unit that is lent twice joins once.
    for (const auto& squad : armyOf(placedUnits(lent->units)))
      if (std::ranges::none_of(troop.army,
                               [&](auto& own) { return own.units.index == squad.units.index; }))
        troop.army.push_back(squad);
  }
  return troop;
}

void useTactics(const Player& p, Army& army) {
  const auto& levels = attackerOf(p).tactics;
  // Rates are in ten-thousandths for each level: a rate of 500 at level 3 gives 1 + 1500 / 10000,
  // or 1.15 times the strength. Several tactics for one kind of squad multiply.
  for (const auto& tactic : bossTactics(bossOf(p.world).kind))
    for (auto& squad : army)
      if (squad.kind == tactic.style && levels.contains(tactic.id))
        squad.strength *= 1 + tactic.rate * levels.at(tactic.id) / 10000.0;
}

// He grows with whoever strikes him, so that the damage always tells how strong the troop is. Only
// tactics can defeat him.
Troop bossAgainst(const World& world, const Troop& attacker) {
  const auto [kind, level] = bossOf(world);
  Troop boss = monsterTroop(0, kind == SuperBoss ? "boss_name_super" : "boss_name",
                            placedUnits(bossAt(kind, level).units));
  // An attacker of power 2,000 against a table boss of 1,000 gives a growth of 3. The boss's row
  // must field some power, as it is the divisor.
  const double growth = timesStronger * double(attacker.power()) / double(boss.power());
  for (auto& squad : boss.army) squad.strength *= growth;
  return boss;
}

void strike(Player& p) {
  // A timer can still fire when the event is over or the troop is at home; then there is nothing
  // to score.
  if (!isRunning(p.world, event) || attackerOf(p).strikesAt == 0) return;
  Troop troop = bossTroopOf(p);
  // The boss is measured before the tactics are applied. The other way round he would grow along
  // with them, and they would bring no advantage.
  const Troop boss = bossAgainst(p.world, troop);
  useTactics(p, troop.army);
  const Duel result = duel(p.world, troop, boss, {.purpose = TROOP_WORLD_BOSS});
  // What the boss has lost in the duel, but at least 1, so that even the weakest strike scores.
  const auto dealt = std::max<std::int64_t>(1, boss.power() - result.defender.power());
  addEventScore(p, event, dealt);
  did(p, Deed::BossDamaged, dealt);
  auto& attacker = ofRun<BossAttacker>(p, event);
  attacker.lastBattle = result.reportId;
  // Cleared before setOut, which sets the time of the next strike in automatic mode. Both branches
  // below end in showOnMap.
  attacker.strikesAt = 0;
  attacker.isAuto ? setOut(p) : showOnMap(p);
  p.push(WorldBossTroopNotify{lineOf(p)});

  const Board damage = damageBoard(p.world);
  // Whoever has the boss window open gets the top three; the player's own rank goes to that player
  // alone.
  tell(p.world, bossWindow, WorldBossRankNotity{rankRowsOf(p.world, damage.page(1, 3))});
  p.push(WorldBossRankNotity{{rankingFor(p, event, damage, Contestants::Players).selfRank}});
}

WorldBossInfoRsp infoFor(Player& p) {
  // The open window follows the ranking from here on, until WorldBossCloseModReq ends it.
  watch(p, bossWindow);
  const Board damage = damageBoard(p.world);
  const auto& attacker = attackerOf(p);
  return {rankRowsOf(p.world, damage.page(1, 3)),
          damage.rankOf(p.id),
          damage.scoreOf(p.id),
          attacker.isAuto && isRunning(p.world, event),
          lineOf(p).remainTime,
          attacker.lastBattle,
          attacker.speedUps,
          bossOf(p.world).level,
          bossOf(p.world).kind};
}

WorldBossTechLvRsp raiseTactic(Player& p, std::int32_t id) {
  requireStage(p.world, event);
  const auto tactics = bossTactics(bossOf(p.world).kind);
  // Only the tactics against the present kind of boss can be raised.
  const auto tactic = std::ranges::find(tactics, id, &BossZhanShuCfg::id);
  if (tactic == tactics.end()) refuse(Code::Impossible);
  const auto level = ++ofRun<BossAttacker>(p, event).tactics[id];
  if (level > tactic->maxLv) refuse(Code::MapLimitReached);
  // The price grows with the level that is reached: at a cost of 5, level 3 takes 15.
  take(p, tactic->cost.id, tactic->cost.count * level);
  return {1, id, level};
}

WorldBossRankRsp rankingOf(Player& p, const WorldBossRankReq& m) {
  // A copy, so that asking below for a kind without results adds an empty entry here and not to
  // the stored ones.
  auto last = p.world.read<BossResults>();
  // The live board answers only for the kind that is being fought now; the other kind shows its
  // last results.
  const bool isLive = isRunning(p.world, event) && bossOf(p.world).kind == m.rankType;
  const bool isOfCorps = m.type == BossCorps;
  const auto who = isOfCorps ? Contestants::Corps : Contestants::Players;
  auto [rows, own] =
      isLive ? rankingFor(p, event, damageBoard(p.world), who)
             : rankingOn(p.world, (isOfCorps ? last.corpsBoards : last.boards)[m.rankType],
                         isOfCorps ? p.role.junTuanId : p.id, who);
  // A kind that has never come has level 0 in the results and is shown as level 1.
  return {m.rankType, m.type, rows, own,
          isLive ? bossOf(p.world).level : std::max(1, last.levels[m.rankType])};
}

template <class Answer>
Answer formationFor(const Player& p) {
  auto lineUp = p.read<BossFormation>().lineUp;
  // An empty formation is sent as it is. Ammunition that the player has no entry for counts as 0.
  if (!lineUp.unitList.empty()) lineUp = toldLineUp(p.state(), lineUp, Muster::Everybody);
  const auto& pieces = p.read<Ammunition>().pieces;
  const auto piece = pieces.find(std::int32_t(lineUp.ammoInfo.value));
  return {lineUp, piece == pieces.end() ? 0 : piece->second.value1};
}

// The units of the stored formation stay available for it, also when they are no longer in stock.
void storeFormation(Player& p, const WeaponFormation& lineUp) {
  if (lineUp.unitList.empty()) refuse(Code::NoTroop);
  // The units of the present boss formation are handed over as well, so that it can be saved again
  // after its stock has gone.
  checkLineUp(p.state(), lineUp, bossLineUp(p).unitList);
  auto& stored = p.get<BossFormation>().lineUp = lineUp;
  stored.name.clear();
}

void onBossStage(World& world, const Stage& stage) {
  if (stage.state != 0) {
    // With superBossEvery at 3, runs 3, 6 and 9 bring the super boss. A setting of 0 is read as 1,
    // which avoids a division by zero and makes every run a super one.
    const auto kind = stage.run % std::max<std::int64_t>(1, commonCfg("superBossEvery")) == 0
                          ? SuperBoss
                          : OrdinaryBoss;
    // The wanted level rises every seven days: day 6 asks for 1, day 7 for 2. What is stored is
    // the id of the row that bossAt returned.
    ofRun<BossVisit>(world, event) = {kind, bossAt(kind, 1 + std::int32_t(openDays(world)) / 7).id};
    return tell(world, {TopicKind::Map, WorldMap}, WorldBossMapInfoNotify{fightIsOn});
  }
  const auto [kind, level] = bossOf(world);
  // At the end of the run its boards are copied, because rankingOf has to show them when the run
  // is no longer live. The prizes go by that same copy.
  auto& results = world.shared.get<BossResults>();
  results.levels[kind] = level;
  results.boards[kind] = damageBoard(world);
  results.corpsBoards[kind] = corpsRanks(world, event);
  mailPrizes(world, event, results.boards[kind], bossPrizes(kind, level));
}

const RulesRow bossIcon(event, {.prepare = [](Run& run) {
                          run.state.icon.param = bossOf(run.p.world).kind;
                        }});
const Feature worldBoss([] {
  onStage(event, onBossStage);
  scoresForCorps(event, damageBoard);
  due(strikes, [](Player& p, auto) { strike(p); });
  mapObjectKind(
      TROOP_WORLD_BOSS, {.viewed = [](Player& p, std::int32_t viewed, MapViewPlayerRsp& answer) {
        if (answer.mapId != WorldMap) return;
        const bool isOn = isRunning(p.world, event);
        // Troops on their way are listed whatever part of the map is viewed; the boss himself only
        // when his tile is in view.
        for (const auto& [id, state] : p.world.roles)
          if (isOn && isHuman(id) && attackerOf(p.world, id).strikesAt > 0)
            answer.xingJunList.push_back(publicLineOf(p.world, id));
        if (!isInView(viewed, WORLD_BOSS_POS)) return;
        // He stands there between events too. Only the extra message tells that the fight is on.
        answer.mapViewDataList.push_back(
            {.pos = WORLD_BOSS_POS, .type = TROOP_WORLD_BOSS, .lv = bossOf(p.world).level});
        if (isOn) p.push(WorldBossMapInfoNotify{fightIsOn});
      }});
  answer<WorldBossInfoReq>([](Player& p, auto&) { return infoFor(p); });
  answer<WorldBossCloseModReq>([](Player& p, auto&) { unwatch(p, bossWindow.kind); });
  answer<WorldBossTroopReq>([](Player& p, auto&) { return WorldBossTroopRsp{lineOf(p)}; });
  answer<WorldBossFightReq>([](Player& p, auto&) { startAttack(p); });
  answer<WorldBossAutoFightReq>([](Player& p, auto& m) {
    // Starting comes first, so that a refused start doesn't switch the automatic mode on.
    // Switching it off lets a troop that is out finish its strike.
    if (m.state != 0) startAttack(p);
    ofRun<BossAttacker>(p, event).isAuto = m.state != 0;
    return WorldBossAutoFightRsp{m.state != 0};
  });
  answer<WorldBossAccReq>([](Player& p, auto&) {
    requireStage(p.world, event);
    auto& attacker = ofRun<BossAttacker>(p, event);
    // This covers a troop at home, whose time is 0, as well as one whose strike is already due.
    if (attacker.strikesAt <= p.world.now) refuse(Code::TroopMovedOn);
    // Priced by the speed-ups made before this one; the count goes up only after the payment.
    take(p, ITEM_GOLD, bossSpeedUpPrice(bossOf(p.world).kind, attacker.speedUps));
    attacker.strikesAt = p.world.now;
    p.later(0, strikes);
    return WorldBossAccRsp{++attacker.speedUps};
  });
  answer<WorldBossTechInfoReq>(
      [](Player& p, auto&) { return WorldBossTechInfoRsp{countersOf(attackerOf(p).tactics)}; });
  answer<WorldBossTechLvReq>([](Player& p, auto& m) { return raiseTactic(p, m.id); });
  answer<WorldBossRankReq>([](Player& p, auto& m) { return rankingOf(p, m); });
  answer<WorldBossFormationReq>(
      [](Player& p, auto&) { return formationFor<WorldBossFormationRsp>(p); });
  answer<WorldBossFormationSetReq>([](Player& p, auto& m) {
    storeFormation(p, m.formationInfo);
    return formationFor<WorldBossFormationSetRsp>(p);
  });
});

}  // namespace
}  // namespace server
