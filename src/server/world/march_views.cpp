/*
 * Turns the marches stored in the world into what clients see of them: lines on a map, alarms for
 * those who are threatened, and the owner's list of troops with its details. The builders at the
 * top only read a march and fill a message; the show functions push such messages when a leg
 * begins or ends, and the handlers give the same content to a client that asks. Both ways share
 * the builders, so a notice and an answer about the same march agree.
 */
#include "server/world/march_views.h"

#include <algorithm>
#include <cmath>

#include "kite/message/world/world.h"
#include "kite/rule/role/role.h"
#include "kite/rule/world/tile_map.h"
#include "server/answer.h"
#include "server/names.h"
#include "server/ship/ship.h"
#include "server/topics.h"
#include "server/world/map.h"

namespace server {
namespace {

// Never 0 while the leg runs, since that would say that it has ended.
Countdown timeLeft(const World& world, const MarchingTroop& march, Leg leg) {
  // With 12.3 seconds to go this gives 13. A leg whose end has passed but isn't handled yet still
  // gives 1.
  if (leg == Leg::Ended) return {0};
  return {std::max<std::int64_t>(1, std::int64_t(std::ceil(march.until - world.now)))};
}

// A line runs from where the present leg began to where it leads, so home and target change places
// on the way back.
XingJunInfo lineOf(const World& world, const MarchingTroop& march, Leg leg) {
  const auto& role = roleAt(world, march.roleId);
  const auto carrier = look(world, march.roleId).get<Fleet>().carrier(march.troop.shipIndex);
  // Strangers see which units lead a march; how many there are is for scouts to find out.
  auto units = march.troop.units();
  for (auto& unit : units) unit.amount = 0;
  return {.playerId = march.roleId,
          .teamId = march.id,
          .startPos = march.isHomeward ? march.target : march.home,
          .targetPos = march.isHomeward ? march.home : march.target,
          .type = march.kind,
          .remainTime = timeLeft(world, march, leg),
          .totalTime = std::llround(march.until - march.since),
          .hangMuLv = carrier ? carrier->data.level : 0,
          .fightUnitList = std::move(units),
          .junTuanId = role.junTuanId,
          .playerName = role.jueSeMing,
          .playerLv = std::int32_t(levelOf(role))};
}

// The start is where the attacker's base stands now, which may differ from the home stored in the
// march. That one serves only if the attacker has no base on the map any more.
AlarmInfo alarmOf(const World& world, const MarchingTroop& march, Leg leg) {
  const auto& role = roleAt(world, march.roleId);
  return {.atkerId = march.roleId,
          .atkerName = role.jueSeMing,
          .nameId = march.targetId,
          .name = nameToday(world, march.targetId, march.targetName),
          .troopId = march.id,
          .type = march.kind,
          .timeLeft = timeLeft(world, march, leg),
          .atkerLv = std::int32_t(levelOf(role)),
          .atkerHead = std::int32_t(role.touXiang),
          .startPos = basePos(look(world, march.roleId), march.mapId).value_or(march.home),
          .targetPos = march.target};
}

// Alarms know just two maps: 0 is the world map, 1 stands for every other one. AtkAlarmReq
// compares its mapId with this number, not with the march's own.
std::int32_t alarmMapOf(std::int32_t mapId) { return mapId != WorldMap; }

TaskTroopInfo troopInfoOf(const World& world, const MarchingTroop& march) {
  TaskTroopInfo info{.id = march.id,
                     .type = march.kind,
                     .targetId = march.targetId,
                     .targetName = nameToday(world, march.targetId, march.targetName),
                     .targetPos = march.target,
                     .targetLv = march.targetLv,
                     .time = std::int64_t(march.since),
                     .valueSpeed = 1,
                     .valueMax = march.until > 0 ? std::llround(march.until - march.since) : 0,
                     .isGarrison = march.hasGarrisonSlot,
                     .departureTime = std::int64_t(march.departed),
                     .mapId = march.mapId};
  // One item may stand in several entries of the cargo. Adding them up by id sends a single row
  // for each: 5 and 7 of the same item become 12.
  std::map<std::int32_t, std::int64_t> carried;
  for (const auto& [id, count] : march.carried) carried[id] += count;
  for (const auto& [id, count] : carried) info.itemInfo.push_back({id, count});
  // The kind of march has the last word, after the general fields are set. detailOf depends on it
  // too: isGatherOver and valueCur aren't filled in above.
  if (const auto& describe = marchRulesOf(march.kind).describe) describe(world, march, info);
  return info;
}

TaskTroopDetail detailOf(const World& world, const MarchingTroop& march) {
  TaskTroopDetail detail{.type = march.kind,
                         .power = march.troop.power(),
                         .unitList = march.troop.units(),
                         .zaizhong = loadOf(world, march),
                         .targetId = march.targetId,
                         .name = nameToday(world, march.targetId, march.targetName),
                         .level = march.targetLv,
                         .shipIndex = march.troop.shipIndex};
  // The time left is built on the same info that the troop list shows, so that the two can't
  // contradict each other.
  const auto info = troopInfoOf(world, march);
  // These seconds count from march.since. For a troop that stands and gathers, the rate is per
  // minute: 600 still to come at a rate of 120 take 300 seconds. Otherwise they are the length of
  // the leg.
  const double seconds = info.isGatherOver == 1 ? 0
                         : !march.isMoving && march.rate > 0
                             ? double(info.valueMax - info.valueCur) * 60 / march.rate
                             : march.until - march.since;
  // A stay without an end has until = 0, which makes this negative, so it shows as 0, as does a
  // finished gathering.
  detail.leftTime = std::max<std::int64_t>(0, std::llround(march.since + seconds - world.now));
  for (const auto& placed : march.troop.officers)
    detail.commanderList.push_back(std::int32_t(placed.id));
  return detail;
}

const Feature marchViews([] {
  answer<TaskTroopReq>([](Player& p, auto&) {
    TaskTroopRsp answer;
    // The world keeps the marches of all players together, hence the filter by owner. The troop in
    // the garrison slot has a field of its own; emplace_back adds a row only for the others.
    for (const auto& march : p.world.all<MarchingTroop>()) {
      if (march.roleId != p.id) continue;
      (march.hasGarrisonSlot ? answer.garrisonTroop : answer.troopList.emplace_back()) =
          troopInfoOf(p.world, march);
    }
    return answer;
  });
  answer<TaskTroopDetailReq>(
      [](Player& p, auto& m) { return TaskTroopDetailRsp{detailOf(p.world, ownTroop(p, m.id))}; });
  // It goes by march.warned, the record of who has been told, and doesn't work out the threat
  // anew. So a client that asks sees the alarms that the notices have left standing.
  answer<AtkAlarmReq>([](Player& p, auto& m) {
    AtkAlarmRsp answer{m.mapId};
    for (const auto& march : p.world.all<MarchingTroop>())
      if (alarmMapOf(march.mapId) == m.mapId && std::ranges::count(march.warned, p.id) > 0)
        answer.alarmList.push_back(alarmOf(p.world, march, Leg::Running));
    return answer;
  });
});

}  // namespace

// A march that is gone and one that belongs to somebody else are refused alike. The reference
// points into the world's table, so it mustn't be used once the march has been erased.
const MarchingTroop& ownTroop(const Player& p, std::int64_t id) {
  const auto* march = p.world.all<MarchingTroop>().find(id);
  if (!march || march->roleId != p.id) refuse(Code::TroopMovedOn);
  return *march;
}

// This reaches those who watch the map, while showAlarms and showTroop address single players.
void showLine(World& world, const MarchingTroop& march, Leg leg) {
  tell(world, {TopicKind::Map, march.mapId}, XingJunNotify{{lineOf(world, march, leg)}});
}

void showAlarms(World& world, const MarchingTroop& march, const std::vector<RoleId>& to, Leg leg) {
  for (const RoleId id : to)
    tell(world, id, AtkAlarmNotify{alarmMapOf(march.mapId), {alarmOf(world, march, leg)}});
}

void showTroop(World& world, const MarchingTroop& march) {
  tell(world, march.roleId, TaskTroopNotify{.troopList = {troopInfoOf(world, march)}});
}

// Troops that stand at their target have no line, just as endLeg ends the line when a troop stops.
std::vector<XingJunInfo> linesOn(const World& world, std::int32_t mapId) {
  std::vector<XingJunInfo> lines;
  for (const auto& march : world.all<MarchingTroop>())
    if (march.isMoving && march.mapId == mapId) lines.push_back(lineOf(world, march, Leg::Running));
  return lines;
}

}  // namespace server
