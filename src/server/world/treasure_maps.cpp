/*
 * Gives each player at most one buried treasure, kept in a world table under the owner's id, and
 * lets marches fight the monster that guards it. useMap spends a map, puts the treasure on a free
 * tile and starts its timer; endSearch is the one way out, after a victory, when the player quits
 * or when the time has run out. The march, map and scout handlers also serve the monsters that
 * other code adds through monsterSource. Daily counts decide whether a victory still brings the
 * monster's own reward.
 */
#include "kite/core/random.h"
#include "kite/message/world/treasure_map.h"
#include "kite/rule/world/treasure_map.h"
#include "server/deeds.h"
#include "server/rows.h"
#include "server/service/reports.h"
#include "server/topics.h"
#include "server/world/map.h"
#include "server/world/map_events.h"
#include "server/world/monsters.h"
#include "server/world/site.h"

// Treasure hunters drop pieces of maps. A map that is used puts a guarded treasure near its owner.
namespace server {
namespace {

using namespace GameDef;
using Outcome = TreasureMapInfoNotify::Result;

constexpr auto expires = "treasureMapExpires";

// A treasure has the id of its owner.
struct BuriedTreasure {
  std::int64_t id = 0;
  std::int32_t type = 0, pos = 0;
  // In seconds on the clock of world.now. The expiry handler moves it on while a troop is still
  // under way.
  double until = 0;
};

// Rewarded victories of one day. Elite hunters and elite guards have the same limit but separate
// counts, so using up one leaves the other whole.
struct HuntsOfDay {
  std::int32_t day = 0;
  std::int32_t hunters = 0, eliteHunters = 0, eliteGuards = 0;
};

// The list is built on first use, so a source can be added while the globals of other files are
// still being initialised, in whatever order.
std::vector<MonsterSource>& monsterSources() {
  static std::vector<MonsterSource> all;
  return all;
}

TreasureMapHunterNotify huntsLeft(const Player& p) {
  const auto used = readToday<HuntsOfDay>(p);
  const auto elite = settingsOf<GailvGJCfg>().shangxian;
  return {settingsOf<GailvCfg>().shangxian - used.hunters, elite - used.eliteHunters,
          elite - used.eliteGuards};
}

// An expireTime of 0 means that the player has no treasure; endSearch and useMap test for exactly
// that.
TreasureMapInfoNotify targetOf(const Player& p) {
  const auto* treasure = p.world.all<BuriedTreasure>().find(p.id);
  if (!treasure) return {};
  return {std::int64_t(treasure->until), treasure->pos, Outcome::Open, treasure->type};
}

MapViewData viewOf(const BuriedTreasure& treasure) {
  auto guard = monsterView(requiredRow<HunterCfg>(requiredRow<TreasureMapCfg>(treasure.type).guard),
                           treasure.pos);
  guard.vip = 1;
  return guard;
}

// Does nothing without a treasure, so it may be called twice. The target is copied first because
// its tile and type are still needed once the row is erased.
void endSearch(Player& p, Outcome result) {
  const auto target = targetOf(p);
  if (target.expireTime == 0) return;
  p.world.all<BuriedTreasure>().erase(p.id);
  p.cancel(expires);
  tellAround(p.world, WorldMap, target.pos,
             MapViewPlayerNotify{WorldMap, {{.pos = target.pos, .type = TILE_EMPTY}}});
  p.push(TreasureMapInfoNotify{.result = result, .type = target.type});
}

TreasureMapInfoNotify useMap(Player& p, std::int32_t type) {
  const auto& row = requiredRow<TreasureMapCfg>(type);
  // Refused before the map is taken, so a second map isn't lost while a treasure is still open.
  if (targetOf(p).expireTime != 0) refuse(Code::TreasureInUse);
  take(p, row.map, 1);
  const auto [x, y] = WorldUtil::numToTile(std::int32_t(p.role.zuoBiao));
  // The random step can leave the map: from x = 3, a step of -8 gives -5. The point is therefore
  // brought back onto the map before a free tile is sought around it.
  const auto near = tileMap().nearestOnMap({x + int(random(-8, 8)), y + int(random(-8, 8))});
  const auto pos = freeTileNear(p.world, WorldMap, WorldUtil::tileToNum(near.x, near.y));
  const auto& treasure =
      p.world.all<BuriedTreasure>().put(p.id) = {p.id, type, pos, p.world.now + row.seconds};
  p.later(row.seconds, expires);
  tellAround(p.world, WorldMap, pos, MapViewPlayerNotify{WorldMap, {viewOf(treasure)}});
  return targetOf(p);
}

// The object of a monster carries the id of its table row in playerId, as monsterView writes it.
// Null for an empty tile or another kind of object.
const HunterCfg* monsterAt(const World& world, std::int32_t mapId, std::int32_t pos) {
  const auto object = objectAt(world, mapId, pos);
  return object && object->type == TROOP_MONSTER
             ? config<HunterCfg>().find(std::int32_t(object->playerId))
             : nullptr;
}

Troop troopOfMonster(const HunterCfg& row) {
  return monsterTroop(row.id, row.name, placedUnits(row.guards));
}

// Only treasure guards have an owner. The guard belongs to this player when it stands on the tile
// of the player's own treasure.
bool mayAttack(const Player& p, const HunterCfg& monster, std::int32_t pos) {
  return monster.monstertype != monster.TreasureGuard || targetOf(p).pos == pos;
}

void checkMonster(Player& p, MarchingTroop& march, const AddTaskTroopReq&) {
  const auto* monster = monsterAt(p.world, march.mapId, march.target);
  if (!monster) refuse(Code::TargetGone);
  if (!mayAttack(p, *monster, march.target)) refuse(Code::TreasureOfAnother);
  // Kept for the arrival, which compares it with whatever monster stands there by then.
  march.targetId = monster->id;
  march.targetName = monster->name;
  march.targetLv = monster->lvl;
}

// False when today's rewards for this kind of monster are used up.
bool countVictory(Player& p, const HunterCfg& monster) {
  const bool isElite = monster.isHighLevel == 1, isHunter = monster.monstertype == monster.Hunter;
  const bool isEliteGuard = isElite && monster.monstertype == monster.TreasureGuard;
  // Other monsters, and guards that aren't elite, pay without a daily limit.
  if (!isHunter && !isEliteGuard) return true;
  auto& used = ofToday<HuntsOfDay>(p);
  auto& count = !isHunter ? used.eliteGuards : isElite ? used.eliteHunters : used.hunters;
  // With a limit of 5, a count of 4 becomes 5 and pays; the next victory finds 5 and doesn't.
  if (count >= (isElite ? settingsOf<GailvGJCfg>().shangxian : settingsOf<GailvCfg>().shangxian))
    return false;
  ++count;
  p.push(huntsLeft(p));
  return true;
}

void arriveAtMonster(Player& p, MarchingTroop& march) {
  const auto* monster = monsterAt(p.world, march.mapId, march.target);
  // The monster may have gone or been replaced during the march, so the checks of the departure
  // are made again.
  if (!monster || monster->id != march.targetId || !mayAttack(p, *monster, march.target))
    refuse(Code::TargetGone);
  auto fought = clash(p, march, troopOfMonster(*monster));
  // The order matters: a lost fight must not use up one of the day's rewards.
  if (fought.won && countVictory(p, *monster)) addSpoils(march, fought, monster->reward);
  std::vector<ItemCount> spoils;
  // Sources hear of every victory, also of one that no longer pays the monster's own reward.
  for (const auto& source : monsterSources())
    if (fought.won) source.beaten(p, march.target, spoils);
  addSpoils(march, fought, spoils);
  if (fought.won && monster->monstertype == monster->TreasureGuard) {
    // mayAttack has made sure that a guard beaten here is the player's own, so it is the right
    // treasure that ends.
    endSearch(p, Outcome::Found);
    did(p, Deed::TreasureFound);
  }
  conclude(p, fought);
}

const Feature treasureMaps([] {
  marchKind(TROOP_MONSTER, {.check = checkMonster, .arrive = arriveAtMonster});
  mapObjectKind(TROOP_MONSTER,
                {.list =
                     [](const World& world, std::int32_t mapId, std::vector<MapViewData>& all) {
                       for (const auto& treasure : world.all<BuriedTreasure>())
                         if (mapId == WorldMap) all.push_back(viewOf(treasure));
                       for (const auto& source : monsterSources())
                         if (mapId == WorldMap) source.list(world, all);
                     },
                 .scout =
                     [](Player& p, ScoutReportDetail& report) {
                       describeDefender(
                           p.world,
                           troopOfMonster(requiredRow<HunterCfg>(std::int32_t(report.targetId))),
                           report);
                     }});
  due(expires, [](Player& p, auto) {
    constexpr double untilNextLook = 60;  // while a troop marches to it
    // A treasure that a troop is marching to isn't taken away: it gets another 60 seconds, as
    // often as needed, and the owner is told the new time.
    if (!isTarget(p.world, WorldMap, targetOf(p).pos)) return endSearch(p, Outcome::Lost);
    p.world.all<BuriedTreasure>().change(p.id).until = p.world.now + untilNextLook;
    p.later(untilNextLook, expires);
    p.push(targetOf(p));
  });
  answer<TreasureMapInfoReq>([](Player& p, auto&) {
    p.push(huntsLeft(p));
    return targetOf(p);
  });
  answer<TreasureMapComposeReq>([](Player& p, auto& m) {
    const auto& row = requiredRow<TreasureMapCfg>(m.type);
    take(p, row.pieces.id, row.pieces.count);
    give(p, row.map, 1);
    return TreasureMapComposeRsp{};
  });
  answer<TreasureMapUseReq>([](Player& p, auto& m) { return useMap(p, m.type); });
  answer<TreasureMapQuitReq>([](Player& p, auto&) { endSearch(p, Outcome::Lost); });
});

}  // namespace

void monsterSource(MonsterSource source) { monsterSources().push_back(std::move(source)); }

MapViewData monsterView(const HunterCfg& monster, std::int32_t pos) {
  return {.pos = pos,
          .playerId = monster.id,
          .playerName = monster.name,
          .type = TROOP_MONSTER,
          .lv = monster.lvl};
}

}  // namespace server
