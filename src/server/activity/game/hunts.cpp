/*
 * Places monsters on the world map for the hunts and pays whoever beats them. bringWave and the
 * flares add Prey rows through placePrey; the monster source shows them on the map and marks them
 * as beaten; clearPrey removes them with a later wave or when the hunt leaves its play stage. The
 * world holds the prey, while each player's run holds the last wave, the kills and the rewards of
 * the day. Clients are told separately, by map notices around a tile and by a list for the hunter.
 */
#include "server/activity/game/hunts.h"

#include "kite/core/random.h"
#include "kite/message/activity/services.h"
#include "kite/rule/activity/game/hunts.h"
#include "kite/rule/activity/game/ids.h"
#include "kite/rule/activity/shop/exchanges.h"
#include "kite/rule/activity/special/anniversary.h"
#include "kite/rule/activity/special/ids.h"
#include "kite/rule/item_sum.h"
#include "kite/rule/role/role.h"
#include "kite/rule/world/tile_map.h"
#include "server/activity/ranks.h"
#include "server/answer.h"
#include "server/bag/cards.h"
#include "server/corps/corps.h"
#include "server/rows.h"
#include "server/stand_ins.h"
#include "server/topics.h"
#include "server/world/map.h"
#include "server/world/marches.h"
#include "server/world/monsters.h"

// The hunts put monsters near the bases of those who take part. Anybody may attack them. The
// anniversary has only those that its flares lure.
namespace server {
namespace {

using namespace GameDef;

// Prey of these hunts is cleared when their play stage ends. A hunt that places prey but is absent
// here would leave its monsters standing.
constexpr std::int32_t hunts[] = {YYHD_QQXH_ACT, YYHD_ACT_12090_ID, YYHD_ACT_12093_ID,
                                  YYHD_ACT_12150_ID, salvageTrade};
// One topic serves all hunts, since tellPrey selects by hunter and not by hunt.
constexpr Topic preyList{TopicKind::Prey, YYHD_QQXH_ACT};

// The table is keyed by tile, so a tile has one row at most. The hunter is the player near whose
// base it was placed, not necessarily the one who beats it. Beaten prey keeps its row for the
// hunter's list until clearPrey drops it.
struct Prey {
  std::int64_t id = 0;  // its tile
  std::int32_t monster = 0;
  EventId hunt = 0;
  RoleId hunter = 0;
  bool isBeaten = false;
};

// At most `reach` tiles from the player's base. Returns the tile.
std::int32_t placePrey(Player& p, EventId hunt, std::int32_t weakest, int reach) {
  const auto [x, y] = WorldUtil::numToTile(std::int32_t(p.role.zuoBiao));
  // Each axis is rolled on its own. With a base at (100, 200) and a reach of 2, x is 98 to 102 and
  // y is 198 to 202. A point beyond the edge is brought back onto the map.
  const auto near =
      tileMap().nearestOnMap({x + int(random(-reach, reach)), y + int(random(-reach, reach))});
  const auto pos = freeTileNear(p.world, WorldMap, WorldUtil::tileToNum(near.x, near.y));
  const auto monster = preyFor(weakest, levelOf(p.role));
  p.world.all<Prey>().put(pos) = {pos, monster, hunt, p.id};
  tellAround(p.world, WorldMap, pos,
             MapViewPlayerNotify{WorldMap, {monsterView(requiredRow<HunterCfg>(monster), pos)}});
  return pos;
}

// Only tells the clients; the caller has to change or erase the row itself.
void clearTile(World& world, std::int32_t pos) {
  tellAround(world, WorldMap, pos,
             MapViewPlayerNotify{WorldMap, {{.pos = pos, .type = TILE_EMPTY}}});
}

// Collects first and erases afterwards, because erasing during the loop would disturb the table
// being walked.
void clearPrey(World& world, const std::function<bool(const Prey&)>& isMeant) {
  std::vector<Prey> gone;
  for (const auto& prey : std::as_const(world).all<Prey>())
    if (isMeant(prey)) gone.push_back(prey);
  for (const auto& prey : gone) {
    // The tile of beaten prey was cleared when it fell, and something else may stand there by now.
    if (!prey.isBeaten) clearTile(world, std::int32_t(prey.id));
    world.all<Prey>().erase(prey.id);
  }
}

// An empty notice clears the client's list, which otherwise only grows.
void tellPrey(Player& p) {
  if (!watches(p.world, p.id, preyList)) return;
  ActMonsterListNotify all;
  for (const auto& prey : std::as_const(p.world).all<Prey>()) {
    if (prey.hunter != p.id) continue;
    // State 2 is beaten and 1 is alive, while the type counts the living. Three prey with one
    // beaten give three entries and a type of 2.
    all.monterList.push_back({prey.monster, std::int32_t(prey.id), prey.isBeaten ? 2 : 1});
    all.type += !prey.isBeaten;
  }
  p.push(ActMonsterListNotify{});
  if (!all.monterList.empty()) p.push(all);
}

std::int64_t rewardsLeft(const Run& run) {
  return std::max<std::int64_t>(run.state.cell("rewardnum").number() - run.numberToday("rewarded"),
                                0);
}

// The full hour at which the present monsters came, as a number that grows.
std::int64_t waveOf(const Run& run) {
  // Before the first hour the last wave of the day before still holds. With hours 8 to 22, day 100
  // at 23:00 gives 100 * 24 + 22 + 1 = 2423, and so does day 101 at 3:00, so no wave comes at
  // night. At 8:00 the number becomes 2433.
  const auto [first, last] = preyHours(run.state);
  const auto hour = hourOf(run.p.world) % 24;
  const auto day = std::int64_t(dayOf(run.p.world)) - (hour < first);
  return day * 24 + (hour < first ? last : std::min<std::int64_t>(hour, last)) + 1;
}

// One that a flare has lured stays until the hunt ends, and any other while a troop marches to it.
bool outlastsWave(const Run& run, const Prey& prey) {
  // Beaten prey goes with the next wave, even if a flare had lured it.
  if (prey.isBeaten) return false;
  return isPrey(prey.monster, run.state.cell("moxing_1").id()) ||
         isTarget(run.p.world, WorldMap, std::int32_t(prey.id));
}

// A corps hunts its boss together. Stand-in members beat a few a day.
Board bossKills(const World& world) {
  constexpr double aDay = 3;
  const auto icon = stateOf(world, YYHD_ACT_12090_ID).icon;
  return board(world, onServer(), [&](const State& role) {
    return isStandIn(role.roleId) ? pacedScore(world, role, icon, aDay)
                                  : countOf(world, role.roleId, icon, own("kills"));
  });
}

// Answers the goals with the score of the whole corps. A player without a corps in the race, or
// without a share in its prize, gets no number rather than 0.
std::optional<std::int64_t> killsOfCorps(Run& run, const std::string& name) {
  const auto corpsId = corpsInRace(run.p.world, run.id, run.p.id);
  if (name != "kills" || corpsId == 0 || !sharesInCorpsPrize(run.p.world, run.id, run.p.id))
    return {};
  return corpsRanks(run.p.world, run.id).scoreOf(corpsId);
}

void showHunt(Run& run) {
  run.state.setParam(1, rewardsLeft(run));
  if (run.id != YYHD_ACT_12093_ID) return;
  for (const auto& prey : std::as_const(run.p.world).all<Prey>())
    run.state.detail.param3 += prey.hunt == run.id && prey.hunter == run.p.id && !prey.isBeaten;
}

const RulesRow monsterHunt(YYHD_QQXH_ACT, {.update = bringWave, .detail = showHunt});
const RulesRow bossHunt(YYHD_ACT_12090_ID, {.update = bringWave,
                                            .count = killsOfCorps,
                                            .detail = showHunt,
                                            .hasCorpsGoals = true});
const RulesRow banditHunt(YYHD_ACT_12093_ID, {.update = bringWave, .detail = showHunt});

// Whoever beats a monster is rewarded, so many times a day. A boss leaves all of its treasure.
void rewardHunter(Player& p, const Prey& prey, std::vector<ItemCount>& spoils) {
  // The run belongs to the one who won the fight, who need not be the hunter and may not take part
  // in this hunt at all.
  if (!isHuman(p.id) || !runsFor(p, prey.hunt)) return;
  Run run(p, prey.hunt);
  const bool isBoss = isPrey(prey.monster, run.state.cell("moxing_1").id());
  // Kills are counted before the daily limit is checked, so they still add up when no rewards are
  // left. In the boss hunt only the boss counts.
  if (run.id != YYHD_ACT_12090_ID || isBoss) run.add("kills");
  if (run.id == YYHD_ACT_12090_ID && isBoss) tellActivities(p.world);  // it counts for the corps
  const auto drops = dropsOf(run.state, prey.monster);
  // Without drops there is nothing to pick from, and the day's reward is not used up.
  if (rewardsLeft(run) == 0 || drops.empty()) return;
  run.add("rewarded");
  addItems(spoils,
           isBoss ? drops : std::vector{drops[std::size_t(random(0, std::ssize(drops) - 1))]});
}

const Feature prey([] {
  scoresForCorps(YYHD_ACT_12090_ID, bossKills);
  monsterSource({.list =
                     [](const World& world, std::vector<MapViewData>& all) {
                       for (const auto& prey : world.all<Prey>())
                         if (!prey.isBeaten)
                           all.push_back(monsterView(requiredRow<HunterCfg>(prey.monster),
                                                     std::int32_t(prey.id)));
                     },
                 .beaten =
                     [](Player& p, std::int32_t pos, std::vector<ItemCount>& spoils) {
                       const auto* found = std::as_const(p.world).all<Prey>().find(pos);
                       // The tile may hold none of this prey, or one that was already beaten,
                       // which must not pay twice.
                       if (!found || found->isBeaten) return;
                       // A copy, so that the reward does not depend on the row after it has been
                       // changed.
                       const Prey beaten = *found;
                       p.world.all<Prey>().change(pos).isBeaten = true;
                       clearTile(p.world, pos);
                       rewardHunter(p, beaten, spoils);
                       // The list of the hunter is refreshed, even when another player won the
                       // fight.
                       Player hunter(p.world, beaten.hunter);
                       tellPrey(hunter);
                     }});
  for (const EventId hunt : hunts)
    onStage(hunt, [hunt](World& world, const Stage& stage) {
      if (stage.state != PlayStage)
        clearPrey(world, [hunt](const Prey& prey) { return prey.hunt == hunt; });
    });
  answer<ActMonsterTimesReq>([](Player& p, auto&) {
    // Must come before tellPrey, which sends nothing to a player who does not watch.
    watch(p, preyList);
    tellPrey(p);
    const bool isHunt = runsFor(p, YYHD_QQXH_ACT);
    const auto hunt = isHunt ? YYHD_QQXH_ACT : YYHD_ACT_12090_ID;
    return ActMonsterTimesRsp{runsFor(p, hunt) ? std::int32_t(rewardsLeft(Run(p, hunt))) : 0};
  });
  answer<ActMonsterLeaveListen>([](Player& p, auto&) { unwatch(p, preyList.kind); });
  const std::pair<std::int32_t, EventId> flares[] = {{bossFlare, YYHD_ACT_12090_ID},
                                                     {decoyFlare, YYHD_ACT_12150_ID}};
  for (const auto& [flare, hunt] : flares)
    onItemUse(flare, [hunt](Player& p) {
      Run run(p, hunt);
      if (!run.isPlayed()) refuse(Code::ActivityPlayOver);
      // Lures the one kind that outlastsWave keeps, so the next wave does not take it away.
      p.push(ActBossPosNotify{placePrey(p, run.id, run.state.cell("moxing_1").id(), 2)});
      tellPrey(p);
    });
});

}  // namespace

void bringWave(Run& run) {
  const auto wave = waveOf(run);
  // Repeated updates within one wave stop here, so they neither replace the monsters nor add more.
  if (!run.isPlayed() || !isHuman(run.p.id) || wave == run.number("wave")) return;
  run.set("wave", wave);
  // Touches only this player's prey of this hunt. What outlasts the wave is not taken off the new
  // count, so it stands beside the new monsters.
  clearPrey(run.p.world, [&](const Prey& prey) {
    return prey.hunt == run.id && prey.hunter == run.p.id && !outlastsWave(run, prey);
  });
  for (const auto& [weakest, count] : preyKinds(run.state))
    for (auto left = count; left > 0; --left) placePrey(run.p, run.id, weakest, 7);
  // The next full hour, later than now even on the hour itself: with 3600 seconds, both 7200 and
  // 7500 give 10800.
  run.remindAt((std::floor(run.p.world.now / secondsOfHour) + 1) * secondsOfHour);
  tellPrey(run.p);
}

}  // namespace server
