/*
 * Sends bands of robbers to camp near players' bases. The first look at the world map creates the
 * player's record and starts a timer, and when it is due pitchCamp places a band. The band goes
 * when it is beaten or its stay ends; strikeCamp then starts the pause before the next one. The
 * record outlives the bands, so it can count them. A victory also counts in the pirates' weekly
 * ranking.
 */
#include "kite/core/random.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/role/role.h"
#include "kite/rule/world/map_events.h"
#include "server/answer.h"
#include "server/command.h"
#include "server/rows.h"
#include "server/topics.h"
#include "server/world/map.h"
#include "server/world/pirates.h"
#include "server/world/site.h"

// Robbers camp near the base of a player who has looked at the map for a while, one band at a time.
// Robbers are as strong as that player, and every third band guards a treasure box. Anybody may
// attack them.
namespace server {
namespace {

using namespace GameDef;

constexpr auto robbersCome = "robbersCome", robbersLeave = "robbersLeave";
constexpr std::int64_t firstLevel = 10, levelsEach = 10;
constexpr double firstPause = 1800, pause = 4 * 3600, stay = 12 * 3600;  // seconds

// A camp has the id of the player near whom it lies.
struct RobberCamp {
  std::int64_t id = 0;
  // The row of the present band and its tile. The tile keeps its old value after a band has gone,
  // so robbers must be checked before pos is used.
  std::int32_t robbers = 0, pos = 0;  // 0: none at present
  std::int32_t bands = 0;             // how many have come so far
};

MapViewData viewOf(const RobberCamp& camp) {
  const auto& row = requiredRow<JLShuXingCfg>(camp.robbers);
  return {.pos = camp.pos,
          .playerId = row.id,
          .playerName = row.name,
          .type = TROOP_ROBBER,
          .lv = row.lvl,
          .power = powerOf(armyOf(placedUnits(row.guards)))};
}

const RobberCamp* campAt(const World& world, std::int32_t pos) {
  // Any player's camp may lie on the tile, and records are kept by owner, so all of them are
  // searched.
  for (const auto& camp : world.all<RobberCamp>())
    if (camp.robbers != 0 && camp.pos == pos) return &camp;
  return nullptr;
}

void pitchCamp(Player& p, bool hasBox) {
  constexpr std::int32_t first = 430001, withBox = 10, strongest = 8;
  constexpr int reach = 5;
  const auto [x, y] = WorldUtil::numToTile(std::int32_t(p.role.zuoBiao));
  // Up to 5 tiles away in both directions. Near the edge the point may fall outside, so it is
  // moved onto the map before a free tile is sought.
  const auto near =
      tileMap().nearestOnMap({x + int(random(-reach, reach)), y + int(random(-reach, reach))});
  // One step per 10 levels, from 1 to 8: level 37 gives 3, and level 95 would give 9 but stays at
  // 8.
  const auto strength = std::clamp<std::int64_t>(levelOf(p.role) / levelsEach, 1, strongest);
  // Continues an existing record, so the count of bands goes on.
  auto& camp = p.world.all<RobberCamp>().put(p.id);
  camp.id = p.id;
  camp.pos = freeTileNear(p.world, WorldMap, WorldUtil::tileToNum(near.x, near.y));
  // Strength 3 leads to row 430003, or to 430013 with a box.
  camp.robbers = first + std::int32_t(strength) - 1 + (hasBox ? withBox : 0);
  ++camp.bands;
  p.later(stay, robbersLeave);
  tellAround(p.world, WorldMap, camp.pos, MapViewPlayerNotify{WorldMap, {viewOf(camp)}});
}

void strikeCamp(World& world, RoleId id) {
  auto& camp = world.all<RobberCamp>().change(id);
  // Clears the band and checks for one in a single step. If none was there, no message is sent and
  // no second pause is started.
  if (std::exchange(camp.robbers, 0) == 0) return;
  tellAround(world, WorldMap, camp.pos,
             MapViewPlayerNotify{WorldMap, {{.pos = camp.pos, .type = TILE_EMPTY}}});
  Player owner(world, id);
  // A band beaten before its time still has this timer running, which would otherwise drive off
  // the next band too early.
  owner.cancel(robbersLeave);
  owner.again(pause, robbersCome);
}

void checkRobbers(Player& p, MarchingTroop& march, const AddTaskTroopReq&) {
  const auto* camp = march.mapId == WorldMap ? campAt(p.world, march.target) : nullptr;
  if (!camp) refuse(Code::TargetGone);
  const auto& row = requiredRow<JLShuXingCfg>(camp->robbers);
  // The row of the band, not its owner, is remembered, and arriveAtRobbers compares it.
  march.targetId = row.id;
  march.targetName = row.name;
  march.targetLv = row.lvl;
}

void arriveAtRobbers(Player& p, MarchingTroop& march) {
  const auto* camp = campAt(p.world, march.target);
  // Another band may have camped on the same tile since departure. A different row gives it away,
  // and the troop doesn't fight robbers it wasn't sent against.
  if (!camp || camp->robbers != march.targetId) refuse(Code::TargetGone);
  const auto& row = requiredRow<JLShuXingCfg>(camp->robbers);
  // Robbers always meet an attacker at full strength; unlike pirates, they keep no losses from
  // earlier fights.
  auto fought = clash(p, march, monsterTroop(row.id, row.name, placedUnits(row.guards)));
  if (fought.won) {
    addSpoils(march, fought, row.reward);
    beatMonsters(p, row.lvl);
    // Takes the camp off the map at once, so other troops on their way there will find the target
    // gone.
    strikeCamp(p.world, camp->id);
  }
  conclude(p, fought);
}

const Feature robbers([] {
  marchKind(TROOP_ROBBER, {.check = checkRobbers, .arrive = arriveAtRobbers});
  mapObjectKind(TROOP_ROBBER,
                {.list =
                     [](const World& world, std::int32_t mapId, std::vector<MapViewData>& all) {
                       for (const auto& camp : world.all<RobberCamp>())
                         if (mapId == WorldMap && camp.robbers != 0) all.push_back(viewOf(camp));
                     },
                 .viewed =
                     [](Player& p, std::int32_t, MapViewPlayerRsp& answer) {
                       // Acts once per player, on the first look at the world map from level 10
                       // on. The record made here stops later looks from starting the timer again.
                       if (answer.mapId != WorldMap || levelOf(p.role) < firstLevel ||
                           std::as_const(p.world).all<RobberCamp>().find(p.id))
                         return;
                       p.world.all<RobberCamp>().put(p.id).id = p.id;
                       p.later(firstPause, robbersCome);
                     }});
  due(robbersCome, [](Player& p, auto) {
    constexpr std::int32_t bandsPerBox = 3;
    const auto* camp = std::as_const(p.world).all<RobberCamp>().find(p.id);
    // The count holds the bands before this one. With 2 so far, 2 % 3 is 2 and the third band gets
    // the box; with 3 so far the fourth has none.
    pitchCamp(p, camp && camp->bands % bandsPerBox == bandsPerBox - 1);
  });
  due(robbersLeave, [](Player& p, auto) {
    constexpr double untilNextLook = 60;  // while a troop marches to them
    const auto pos = std::as_const(p.world).all<RobberCamp>().at(p.id).pos;
    // The band stays while a troop is marching to it and is looked at again every 60 seconds.
    isTarget(p.world, WorldMap, pos) ? p.later(untilNextLook, robbersLeave)
                                     : strikeCamp(p.world, p.id);
  });
  // robbers [box]: a band camps near the player's base at once.
  command("robbers", [](Player& p, const Words& words) {
    if (std::as_const(p.world).all<RobberCamp>().find(p.id)) strikeCamp(p.world, p.id);
    // Has to follow strikeCamp, which starts the pause for the next band. Left running, that timer
    // would bring a second band on top of the one placed here.
    p.cancel(robbersCome);
    // Any word after the command asks for the box; its text is not looked at.
    pitchCamp(p, words.size() > 0);
  });
});

}  // namespace
}  // namespace server
