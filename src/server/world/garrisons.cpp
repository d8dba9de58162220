#include <algorithm>

#include "kite/message/world/world.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/role/role.h"
#include "kite/rule/world/raid.h"
#include "server/answer.h"
#include "server/bag/bag.h"
#include "server/corps/corps.h"
#include "server/days.h"
#include "server/service/mail.h"
#include "server/stand_ins.h"
#include "server/topics.h"
#include "server/troop/formations.h"
#include "server/world/map.h"
#include "server/world/map_events.h"
#include "server/world/site.h"

// Troops that guard the base of a member of the corps, or a city that the corps holds.
namespace server {
namespace {

using namespace GameDef;

constexpr std::size_t mostInBase = 5, mostInCity = 30;
constexpr auto comradeGuards = "comradeGuards";
constexpr double lastMoment = 3;                    // seconds before an attack arrives
constexpr double standInWatch = 8 * secondsOfHour;  // others stay until they are sent home

bool isGarrison(std::int32_t kind) { return kind == TROOP_GUARD || kind == TROOP_GUARDING; }
bool guardsBase(const MarchingTroop& march) { return march.targetId >= firstHumanId; }

GarrisonPlace placeOf(const MarchingTroop& march) {
  if (!guardsBase(march)) return InCity;
  return march.mapId == WorldMap ? InWorldBase : InCrossServerBase;
}

bool isWelcome(const World& world, const MarchingTroop& march) {
  const auto& role = roleAt(world, march.roleId);
  if (guardsBase(march)) {
    const auto there = objectAt(world, march.mapId, march.target);
    return there && there->playerId == march.targetId && there->outState == 0 &&
           areAllies(role, roleAt(world, march.targetId));
  }
  const auto* site = findSite(world, march.mapId, march.target);
  return site && site->holder != 0 && site->holder == role.junTuanId;
}

GarrisonInfo infoOf(const World& world, const MarchingTroop& march) {
  const auto& role = roleAt(world, march.roleId);
  return {.id = march.roleId,
          .troopId = march.id,
          .roleName = role.jueSeMing,
          .lv = std::int32_t(levelOf(role)),
          .headId = std::int32_t(role.touXiang),
          .state = !isGarrison(march.kind) ? GarrisonGone
                   : march.defends         ? GarrisonDefends
                                           : GarrisonWaits,
          .startTime = std::int64_t(march.departed),
          .arrivalTime = std::int64_t(march.isMoving ? march.until : march.since),
          .power = march.troop.power()};
}

// The list of a city is shown to those members who asked for it last.
Topic cityTopic(std::int32_t pos) { return {TopicKind::City, pos}; }

void showGarrison(World& world, const MarchingTroop& march) {
  const GarrisonStateNotify change{placeOf(march), {infoOf(world, march)}};
  if (guardsBase(march)) return tell(world, march.targetId, change);
  for (const auto id : watching(world, cityTopic(march.target)))
    if (areOnOneSide(world, id, march.roleId)) tell(world, id, change);
}

void checkGarrison(Player& p, MarchingTroop& march, const AddTaskTroopReq&) {
  const auto target = objectAt(p.world, march.mapId, march.target);
  if (!target || target->playerId == p.id || target->type == TROOP_RES) refuse(Code::TargetGone);
  march.targetId = target->playerId;
  march.targetName = target->playerName;
  march.targetLv = target->lv;
  // For a base that is knocked out, the war on that map has a refusal of its own.
  if (target->outState == 0 && !isWelcome(p.world, march)) refuse(Code::TargetNoAlly);
  std::size_t count = 0;
  for (const auto& other : p.world.all<MarchingTroop>()) {
    if (!isGarrison(other.kind) || other.mapId != march.mapId || other.targetId != march.targetId)
      continue;
    if (other.roleId == p.id && guardsBase(march)) refuse(Code::AlreadyThere);
    ++count;
  }
  if (count >= (guardsBase(march) ? mostInBase : mostInCity)) refuse(Code::GarrisonFull);
}

// The garrisons in one of the player's bases, or in a city of the player's corps.
std::vector<std::int64_t> garrisonsIn(const Player& p, std::int32_t place, std::int32_t pos) {
  std::vector<std::int64_t> ids;
  for (const auto& march : p.world.all<MarchingTroop>()) {
    if (!isGarrison(march.kind) || placeOf(march) != place) continue;
    if (place == InCity ? march.target == pos && areAllies(p.role, roleAt(p.world, march.roleId))
                        : march.targetId == p.id)
      ids.push_back(march.id);
  }
  return ids;
}

// In a city only the chief and the deputies command the troops of others.
template <class Request, class Order>
void commandGarrison(Player& p, const Request& m, Order order) {
  const bool isOfficial = p.role.junTuanPos == 1 || p.role.junTuanPos == 2;
  if (m.type == InCity && m.id != p.id && !isOfficial) refuse(Code::Impossible);
  auto ids = garrisonsIn(p, m.type, m.pos);
  auto all = p.world.all<MarchingTroop>();
  std::erase_if(ids, [&](auto id) {
    return all.at(id).roleId != m.id || (m.troopId != 0 && m.troopId != id);
  });
  if (ids.empty()) refuse(Code::TroopMovedOn);
  for (const auto id : ids) order(all.change(id));
}

// When a stand-in attacks a human whose base is too weak just now, a comrade notices it in time.
void callGuard(World& world, const MarchingTroop& attack, std::int32_t formerKind) {
  if (attack.kind != TROOP_PLAYER || formerKind != 0 || attack.mapId != WorldMap ||
      !isStandIn(attack.roleId) || !isHuman(attack.targetId))
    return;
  world.later(std::min(replyDelay(), attack.travel / 2), comradeGuards, attack.id);
}

// The comrade is chosen when the garrison sets out, which is hurried to be there before the attack.
// A base that is strong enough is looked at again at the last moment, since its troops may leave.
void sendGuard(World& world, std::int64_t attackId) {
  const auto* attack = world.all<MarchingTroop>().find(attackId);
  if (!attack || attack->isHomeward) return;
  const RoleId host = attack->targetId;
  const auto power = attack->troop.power();
  if (resists(defenceOf(look(world, host), WorldMap), power)) {
    const double left = attack->until - world.now - lastMoment;
    if (left > 0) world.later(left, comradeGuards, attackId);
    return;
  }
  const RoleId id = guardAgainst(world, host, power);
  if (id == 0) return;
  Player standIn(world, id);
  act(standIn, marchRequest(TROOP_GUARD, std::int32_t(roleAt(world, host).zuoBiao),
                            strongestLineUp(standIn.state())));
  for (const auto& march : world.all<MarchingTroop>()) {
    if (march.roleId != id || march.kind != TROOP_GUARD || march.targetId != host) continue;
    give(standIn, ITEM_GOLD, marchSpeedUpPrice(march.travel));
    return act(standIn, TaskTroopSpeedUpReq{march.id});
  }
}

// Sends home all that are meant and no longer belong where they are. Their owners read why, except
// `informed`, who knows.
void dismiss(World& world, const std::function<bool(const MarchingTroop&)>& isMeant,
             RoleId informed = 0) {
  const auto isUnwelcome = [&](auto& march) {
    return march.kind == TROOP_GUARDING && isMeant(march) && !isWelcome(world, march);
  };
  std::vector<MarchingTroop> leaving;
  for (const auto& march : world.all<MarchingTroop>())
    if (march.roleId != informed && isUnwelcome(march)) leaving.push_back(march);
  for (const auto& march : leaving) {
    Player guard(world, march.roleId);
    tellCalledOff(guard, march);
  }
  recall(world, isUnwelcome);
}

const Feature garrisons([] {
  marchKind(TROOP_GUARD, {.check = checkGarrison,
                          .arrive =
                              [](Player& p, MarchingTroop& march) {
                                if (!isWelcome(p.world, march)) refuse(Code::TargetNoAlly);
                                station(p.world, march, TROOP_GUARDING,
                                        isStandIn(p) ? standInWatch : 0);
                              },
                          .pace = MarchTo::Garrison});
  watchesMarches(callGuard);
  due(comradeGuards, sendGuard);
  watchesMarches([](World& world, const MarchingTroop& march, std::int32_t formerKind) {
    if (isGarrison(march.kind) || isGarrison(formerKind)) showGarrison(world, march);
  });
  // A garrison that has held its ground is weaker than before.
  fightWatchers().push_back([](World& world, const Clash& fought) {
    const auto& report = fought.report;
    if (fought.won) return;
    for (const auto id : troopsAt(world, report.mapId, report.pos)) {
      const auto& march = world.all<MarchingTroop>().at(id);
      if (isGarrison(march.kind) && march.roleId == report.defId) showGarrison(world, march);
    }
  });
  changed<Role>([](Player& p, const Role& was) {
    if (was.zuoBiao != p.role.zuoBiao || was.junTuanId != p.role.junTuanId)
      dismissGarrisons(p.world, p.id);
  });
  answer<GarrisonListReq>([](Player& p, auto& m) {
    if (m.type == InCity) watch(p, cityTopic(m.pos));
    GarrisonListRsp answer{m.type};
    for (const auto id : garrisonsIn(p, m.type, m.pos))
      answer.garrisonList.push_back(infoOf(p.world, p.world.all<MarchingTroop>().at(id)));
    return answer;
  });
  answer<SetGarrisonStateReq>([](Player& p, auto& m) {
    commandGarrison(p, m, [&](MarchingTroop& march) {
      march.defends = m.state == GarrisonDefends;
      showGarrison(p.world, march);
      renewAlarmsAt(p.world, march.mapId, march.target);
    });
  });
  answer<RepatriateGarrisonReq>([](Player& p, auto& m) {
    std::int64_t placeId = 0;
    commandGarrison(p, m, [&](MarchingTroop& march) {
      placeId = march.targetId;
      sendHome(p.world, march);
    });
    if (m.id == p.id) return;
    constexpr std::int32_t fromBase = 4, fromCity = 15;
    const auto& name = p.role.jueSeMing;
    sendMail(p.world, m.id,
             m.type == InCity ? SystemMail{fromCity, {name, MailArgument::nameOf(placeId)}}
                              : SystemMail{fromBase, {name}});
  });
});

}  // namespace

bool resists(const Troop& defense, std::int64_t power) { return defense.power() / 2 >= power; }

RoleId guardAgainst(const World& world, RoleId host, std::int64_t power) {
  const Role& role = roleAt(world, host);
  if (role.junTuanId == 0) return 0;
  std::vector<std::pair<std::int64_t, RoleId>> guards;
  for (const auto& seat : world.all<Corps>().at(role.junTuanId).members) {
    const RoleId id = seat.roleId;
    if (isStandIn(id) && canMarch(world, id) && resists(strongestTroopOf(look(world, id)), power))
      guards.emplace_back(WorldUtil::squaredDistance(std::int32_t(role.zuoBiao),
                                                     std::int32_t(roleAt(world, id).zuoBiao)),
                          id);
  }
  return guards.empty() ? 0 : std::ranges::min(guards).second;
}

void dismissGarrisons(World& world, RoleId id) {
  // Players who have moved or changed their corps know why their own troops come home.
  dismiss(world, [=](auto& march) { return march.roleId == id || march.targetId == id; }, id);
}

void dismissGarrisonsAt(World& world, std::int32_t mapId, std::int32_t pos) {
  dismiss(world, [=](auto& march) { return march.mapId == mapId && march.target == pos; });
}

}  // namespace server
