/*
 * Takes troops from the order to march until they are back in the base. An order is checked, its
 * units, officers and ship leave the base, and the march is stored in the world with a timer for
 * its first leg. When a leg ends, the rules for its kind decide whether the troop stays for
 * another leg; if they don't, it turns home, and at home it gives back all it has and is erased.
 * Between two legs the old one must be closed before its times and direction change, since clients
 * are told of its end with the old values.
 */
#include "server/world/marches.h"

#include <algorithm>
#include <cmath>

#include "kite/config/table.h"
#include "kite/core/clashes.h"
#include "kite/message/world/world.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/commander/breakthrough.h"
#include "kite/rule/role/role.h"
#include "kite/rule/service/vip.h"
#include "kite/rule/world/raid.h"
#include "server/activity/bonuses.h"
#include "server/answer.h"
#include "server/armory/armory.h"
#include "server/bag/bag.h"
#include "server/build/base.h"
#include "server/build/research.h"
#include "server/campaign/fight.h"
#include "server/deeds.h"
#include "server/names.h"
#include "server/officer/officers.h"
#include "server/rows.h"
#include "server/service/mail.h"
#include "server/ship/ship.h"
#include "server/topics.h"
#include "server/troop/formations.h"
#include "server/world/map.h"
#include "server/world/map_war.h"
#include "server/world/march_views.h"
#include "server/world/site.h"

namespace server {

using namespace GameDef;

namespace {

// The timers of all marches share this name and are told apart by the id of the march.
constexpr auto legEnds = "marchLegEnds";

struct MarchRules {
  std::map<std::int32_t, MarchKind> kinds;
  // The number is the kind that the march had before. It equals the present kind when only the
  // figures have changed, as in shareRepairs.
  std::vector<std::function<void(World&, const MarchingTroop&, std::int32_t)>> watchers;
  std::vector<std::function<void(const State&, const Troop&, March&, Cargo&)>> bonuses;
};

// Other files add their rules through marchKind, watchesMarches and addsToMarches, possibly before
// the globals of this file are ready. The static in the function is built on first use.
MarchRules& marchRules() {
  static MarchRules rules;
  return rules;
}

struct Slots {
  std::int64_t free = 0;
  bool isGarrisonFree = false;
};

// With three places, two ordinary marches and one in the garrison slot, one place is free and the
// garrison slot is taken. Troops on their way home still count, since they hold their place until
// they are erased.
Slots slotsOf(const World& world, RoleId id) {
  const auto& role = roleAt(world, id);
  Slots slots{marchPlaces(role), levelOf(role) >= garrisonSlotLevel};
  for (const auto& march : world.all<MarchingTroop>()) {
    if (march.roleId != id) continue;
    if (march.hasGarrisonSlot) slots.isGarrisonFree = false;
    slots.free -= !march.hasGarrisonSlot;
  }
  return slots;
}

// How fast a troop is and what it carries, with all bonuses of its owner.
std::pair<March, Cargo> figuresOf(const State& state, const Troop& troop) {
  const auto& role = state.get<Role>();
  const auto carrier = state.get<Fleet>().carrier(troop.shipIndex);
  March march{.bonus = role.xingJunRate + vipGives(role.vip, marchSpeedVip) +
                       effectOf(state, troop.officers, MARCH_SPEED),
              .carrierPercent = carrier ? getShipSudu(*carrier) : 0,
              .garrisonBonus = role.yuanJunSuDu};
  // Without a ship the rate stays 0. The fanRong figures are those of the base right now; loadOf
  // replaces them with the ones that the march keeps.
  Cargo cargo{.rate = carrier ? getShipRate(*carrier) : 0,
              .fanRong = role.fanRong,
              .fanRongMax = role.fanRongMax};
  const auto researched = [&](std::int32_t tech) { return techLevel(state, tech); };
  for (const auto& units : troop.units()) {
    const auto* unit = config<WuQiCfg>().find(units.id);
    const auto load = unit ? unit->zaizhong * units.amount : 0;
    cargo.raw += load;
    // The research rate is in ten-thousandths: a load of 2000 at a rate of 1500 adds 300. It is
    // kept apart from the raw load.
    cargo.research += double(load) * double(loadRateOf(units.id, researched)) / 10000;
  }
  // The added bonuses come last, when the sums over all units are complete.
  for (const auto& bonus : marchRules().bonuses) bonus(state, troop, march, cargo);
  return {march, cargo};
}

enum class Whereabouts : std::int32_t { Home, Away };

// Units leave the stock while they are away, so no second troop can be formed from them. On the
// way back the stock gets what the given troop holds by then. Officers and ships stay in their
// tables and only change their status; those that are no longer there are skipped.
void moveTroop(Player& p, const Troop& troop, Whereabouts where) {
  const auto status = std::int32_t(where);
  for (const auto& units : troop.units())
    p.get<Armory>().stock[units.id] += where == Whereabouts::Away ? -units.amount : units.amount;
  auto& serving = p.get<Officers>().serving;
  for (const auto& placed : troop.officers) {
    const auto officer = serving.find(std::int32_t(placed.id));
    if (officer != serving.end())
      p.push(GeneralStatusNotify{officer->first, officer->second.status = status});
  }
  auto& ships = p.get<Fleet>().ships;
  if (const auto ship = ships.find(troop.shipIndex); ship != ships.end())
    p.push(ShipInfoNotify{ship->first, ship->second.status = status});
}

// The ids are collected first, because callers go on to change or even erase marches, which
// mustn't happen while the table is being walked.
std::vector<std::int64_t> marchesWhere(const World& world,
                                       const std::function<bool(const MarchingTroop&)>& isMeant) {
  std::vector<std::int64_t> ids;
  for (const auto& march : world.all<MarchingTroop>())
    if (isMeant(march)) ids.push_back(march.id);
  return ids;
}

// When the present leg has ended. After a stop of the server that lies in the past.
double endOfLeg(const World& world, const MarchingTroop& march) {
  // If a leg was due at 100 and the server is back at 500, the next one starts at 100, so the time
  // of the stop counts for the march. A stay without an end (until = 0) ends now.
  return march.until > 0 ? std::min(world.now, march.until) : world.now;
}

// Call this before changing since, isMoving or isHomeward: the line and the alarms that it ends
// are described from them. Clearing isDue tells the last timer handler that the arrival has been
// dealt with.
void endLeg(World& world, MarchingTroop& march) {
  if (march.isMoving) showLine(world, march, Leg::Ended);
  showAlarms(world, march, march.warned, Leg::Ended);
  march.warned.clear();
  march.isDue = false;
}

// Whether an own attack will be fought decides how long a shield of its owner lasts, and so which
// attacks on the owner's base will be. The alarms for those that arrive later follow it.
void renewOwnAlarms(World& world, const MarchingTroop& march) {
  const auto base = basePos(look(world, march.roleId), march.mapId);
  if (march.endsShield && base) renewAlarmsAt(world, march.mapId, *base);
}

// Whom a march threatens changes while it is on its way: bases move, gatherers come and go. This
// warns the new ones, and tells the others that they are safe.
void renewAlarms(World& world, const std::function<bool(const MarchingTroop&)>& isMeant) {
  // If 1 and 2 were warned and now 2 and 3 are threatened, 1 hears that the alarm is over, 3 gets
  // a new one, and 2 hears nothing.
  const auto without = [](std::vector<RoleId> ids, const std::vector<RoleId>& others) {
    std::erase_if(ids, [&](RoleId id) { return std::ranges::count(others, id) > 0; });
    return ids;
  };
  for (const auto id : marchesWhere(world, [&](auto& march) {
         return march.isMoving && !march.isHomeward && isMeant(march);
       })) {
    const auto& march = world.all<MarchingTroop>().at(id);
    const auto& threatens = marchRulesOf(march.kind).threatens;
    const auto threatened = threatens ? threatens(world, march) : std::vector<RoleId>();
    // Besides sparing needless notices, this lets the chain through renewOwnAlarms come to rest: a
    // march whose list is up to date sets off nothing more.
    if (threatened == march.warned) continue;
    showAlarms(world, march, without(march.warned, threatened), Leg::Ended);
    showAlarms(world, march, without(threatened, march.warned), Leg::Running);
    const bool wasInVain = march.warned.empty(), isInVain = threatened.empty();
    auto& changed = world.all<MarchingTroop>().change(id);
    // Stored before renewOwnAlarms, which may come back to this march through another one and must
    // then find the new list.
    changed.warned = threatened;
    // Only the step between nobody and somebody matters here, since it decides whether the attack
    // finds anyone to fight.
    if (wasInVain != isInVain) renewOwnAlarms(world, changed);
  }
}

// The caller has set since, isMoving and isHomeward by now; the kind is set here, so that the
// watchers can be told the former one.
void beginLeg(World& world, MarchingTroop& march, std::int32_t kind, double seconds) {
  const auto formerKind = std::exchange(march.kind, kind);
  // A stay of 0 seconds has no end: until becomes 0 and no timer runs. A moving troop gets an end
  // in any case.
  march.until = march.isMoving || seconds > 0 ? march.since + seconds : 0;
  Player owner(world, march.roleId);
  countUnitsAway(owner);
  // The timer counts from now, the leg from since: a leg of 600 seconds that began at 100 is due
  // in 200 if it is now 500.
  march.until > 0 ? owner.later(march.until - world.now, legEnds, march.id)
                  : owner.cancel(legEnds, march.id);
  if (march.isMoving) showLine(world, march, Leg::Running);
  showTroop(world, march);
  // This concerns the other marches to the same tile as well: a troop that settles there or leaves
  // changes whom they threaten.
  renewAlarmsAt(world, march.mapId, march.target);
  renewOwnAlarms(world, march);
  for (const auto& seen : marchRules().watchers) seen(world, march, formerKind);
}

// The march is a reference into the world's table, so it is erased only when everything has been
// read from it. The count of units away follows the erasing, or it would still include this troop.
void comeHome(Player& p, MarchingTroop& march) {
  endLeg(p.world, march);
  moveTroop(p, march.troop, Whereabouts::Home);
  // The mines may be up to an hour behind after a stop, and would find the stores full of its load.
  if (!march.carried.empty() && isHuman(p.id)) deliverMined(p);
  for (const auto& [id, count] : march.carried) give(p, id, count);
  p.push(TaskTroopNotify{.deleteList = {march.id}});
  // bringHome comes here long before the timer is due. If it were left, it would look for a march
  // that no longer exists.
  p.cancel(legEnds, march.id);
  p.world.all<MarchingTroop>().erase(march.id);
  countUnitsAway(p);
}

// The march is put together as a plain value and joins the world only after the checks and the
// payment.
void start(Player& p, const AddTaskTroopReq& m) {
  const auto& rules = marchRulesOf(m.type);
  const auto home = basePos(p.state(), m.mapId);
  // A kind that nobody has registered has blank rules and ends here too. So does one without a
  // check, which can only come about in the course of a march.
  if (!rules.check) refuse(Code::Impossible);
  if (!home) refuse(Code::NoBaseThere);  // the war on that map may have ended meanwhile
  const WeaponFormation lineUp{.unitList = m.fightUnit,
                               .shipIndex = m.shipIndex,
                               .generalUnitList = m.generalUnitList,
                               .ammoInfo = m.ammoInfo};
  if (lineUp.unitList.empty()) refuse(Code::NoTroop);
  const auto slots = slotsOf(p.world, p.id);
  // A garrison takes its own slot first, even while ordinary places are free, and can set out when
  // those are used up.
  const bool usesGarrisonSlot = m.type == TROOP_GUARD && slots.isGarrisonFree;
  if (slots.free <= 0 && !usesGarrisonSlot) refuse(Code::NoMarchSlot);
  checkLineUp(p, lineUp);
  carrierAtHome(p, m.shipIndex);
  for (const auto& placed : m.generalUnitList)
    if (required(p.read<Officers>().serving, std::int32_t(placed.id)).status != 0)
      refuse(Code::Impossible);

  MarchingTroop wanted{.roleId = p.id,
                       .mapId = m.mapId,
                       .home = *home,
                       .target = m.targetXY,
                       .troop = troopOf(p.state(), lineUp),
                       .ammo = {m.ammoInfo.key, m.ammoInfo.key != 0},
                       .hasGarrisonSlot = usesGarrisonSlot,
                       .departed = p.world.now,
                       .fanRong = p.role.fanRong,
                       .fanRongMax = p.role.fanRongMax,
                       .since = p.world.now,
                       .tradeId = m.tradeId,
                       .tradeAmount = m.tradeAmount};
  // The ship's rate at departure is kept, so that loadOf can fall back on it if the rate is lower
  // later.
  wanted.loadRate = figuresOf(p.state(), wanted.troop).second.rate;
  auto pace = paceOf(p.state(), wanted);
  pace.to = rules.pace;
  if (const auto& hasten = mapWarOn(m.mapId).hasten) hasten(p.world, pace);
  // Whole seconds, rounded down, but at least one: 83.7 becomes 83, and 0.4 becomes 1.
  wanted.travel = std::max(1.0, std::floor(marchTime(pace)));
  checkSeen(p, m.mapId, m.targetXY, m.seenId);
  wanted.seenId = whoIsAt(p.world, m.mapId, m.targetXY, m.seenId);
  // The rules of the kind come before those of the war, which count on a known target. They also
  // settle endsShield, which is read below and isn't set in this function.
  rules.check(p, wanted, m);
  if (const auto& check = mapWarOn(m.mapId).check) check(p, wanted);
  if (wanted.endsShield) dropShield(p, m.mapId);
  const bool isFree =
      m.mapId == CrossServerMap && (m.type == TROOP_PLAYER || m.type == TROOP_GUARD);
  if (!isStandIn(p) && !isFree) take(p, ITEM_ENERGY, rules.energy);

  wearAmmo(p, lineUp);
  moveTroop(p, wanted.troop, Whereabouts::Away);
  did(p, Deed::Marched, 1, m.type);
  auto& march = p.world.all<MarchingTroop>().add();
  // The new entry brings its id, which must be copied before the assignment below overwrites the
  // entry. Otherwise the timer couldn't find the march.
  wanted.id = march.id;
  march = std::move(wanted);
  beginLeg(p.world, march, m.type, march.travel);
}

// Attacks on the base take nothing from the troops that are away, while repairs help them.
void shareRepairs(Player& p) {
  // This compares two shares without dividing: 60 of 100 against 90 of 120 is 7200 < 9000, so the
  // march takes over the better state. A march whose fanRongMax is 0 never passes.
  for (const auto id : marchesWhere(p.world, [&](auto& march) {
         return march.roleId == p.id &&
                march.fanRong * p.role.fanRongMax < p.role.fanRong * march.fanRongMax;
       })) {
    auto& march = p.world.all<MarchingTroop>().change(id);
    march.fanRong = p.role.fanRong;
    march.fanRongMax = p.role.fanRongMax;
    // The load depends on these figures, so the watchers hear of it although the kind stays the
    // same.
    for (const auto& seen : marchRules().watchers) seen(p.world, march, march.kind);
  }
}

const Feature marches([] {
  // A new corps shows its troops in other colors, and a new level makes them dearer to scout.
  changed<Role>([](Player& p, const Role& was) {
    if (was.zuoBiao != p.role.zuoBiao || was.junTuanId != p.role.junTuanId ||
        levelOf(was) != levelOf(p.role))
      followBase(p);
    if (was.fanRong < p.role.fanRong) shareRepairs(p);
    // A new corps has other cities and other comrades to defend.
    if (was.junTuanId != p.role.junTuanId) renewAlarms(p.world, [](auto&) { return true; });
  });
  answer<AddTaskTroopReq>([](Player& p, auto& m) { start(p, m); });
  // Three handlers, each undone by itself: a troop whose arrival is refused still gets home.
  due(legEnds, [](Player& p, auto id) {
    // Marked as turned away in advance: if the next handler is refused and undone, the mark stays,
    // and the last one knows that the arrival failed.
    auto& march = p.world.all<MarchingTroop>().change(id);
    march.isDue = march.isTurnedAway = true;
  });
  due(legEnds, [](Player& p, auto id) {
    auto& march = p.world.all<MarchingTroop>().change(id);
    // The kind may station the troop or send it home itself. Both go through endLeg, which clears
    // isDue, and the next handler then leaves the march alone.
    if (const auto& arrive = marchRulesOf(march.kind).arrive) arrive(p, march);
    march.isTurnedAway = false;
  });
  due(legEnds, [](Player& p, auto id) {
    auto& march = p.world.all<MarchingTroop>().change(id);
    if (!march.isDue) return;
    // This comes before the mail, so a troop that gets home is never reported as called off.
    if (march.isHomeward) return comeHome(p, march);
    if (march.isTurnedAway) tellCalledOff(p, march);
    sendHome(p.world, march);
  });
  answer<TaskTroopReturnReq>([](Player& p, auto& m) {
    // Only a troop that stands at its target can be called back this way.
    if (ownTroop(p, m.id).isMoving) refuse(Code::TroopMovedOn);
    sendHome(p.world, p.world.all<MarchingTroop>().change(m.id));
    return TaskTroopReturnRsp{};
  });
  answer<TaskTroopSpeedUpReq>([](Player& p, auto& m) {
    const auto& march = ownTroop(p, m.id);
    // A type of 0 fits any kind. Another one must match, in case the march has changed its kind
    // since the client last saw it.
    if (!march.isMoving || (m.type != 0 && m.type != march.kind)) refuse(Code::TroopMovedOn);
    if (!marchRulesOf(march.kind).canHurry) refuse(Code::Impossible);
    const auto gold = marchSpeedUpPrice(march.until - p.world.now);
    take(p, ITEM_GOLD, rollSalePrice(p.world, activity::marchSaleTier, gold));
    // Without this, sendHome would find time left on the leg, take the troop for one that turns
    // round on the way, and shorten its way home.
    p.world.all<MarchingTroop>().change(m.id).until = p.world.now;
    p.later(0, legEnds, m.id);
    return TaskTroopSpeedUpRsp{};
  });
});

}  // namespace

void marchKind(std::int32_t kind, MarchKind rules, std::source_location where) {
  claimName("march " + std::to_string(kind), placeText(where));
  marchRules().kinds[kind] = std::move(rules);
}

// An unknown kind gets blank rules instead of an error, so callers test each function before they
// call it.
const MarchKind& marchRulesOf(std::int32_t kind) {
  static const MarchKind plain;
  const auto found = marchRules().kinds.find(kind);
  return found == marchRules().kinds.end() ? plain : found->second;
}

void watchesMarches(std::function<void(World&, const MarchingTroop&, std::int32_t)> seen) {
  marchRules().watchers.push_back(std::move(seen));
}

void addsToMarches(std::function<void(const State&, const Troop&, March&, Cargo&)> bonus) {
  marchRules().bonuses.push_back(std::move(bonus));
}

// The order counts: endLeg needs the march still moving to end its line, and endOfLeg needs the
// old until. A troop due at 1300 but handled at 1350 is stationed from 1300 on.
void station(World& world, MarchingTroop& march, std::int32_t kind, double seconds) {
  endLeg(world, march);
  march.since = endOfLeg(world, march);
  march.isMoving = false;
  beginLeg(world, march, kind, seconds);
}

void sendHome(World& world, MarchingTroop& march, std::int32_t kind) {
  // TROOP_RETURN means the usual way home, for which each kind names its own returnsAs. Any other
  // kind is taken as it is.
  if (kind == TROOP_RETURN) kind = marchRulesOf(march.kind).returnsAs;
  // The kind is still the old one here, so the right rules hear that the troop leaves.
  if (const auto& leave = marchRulesOf(march.kind).leave) leave(world, march);
  // A troop that turns round on the way there has only as far to go as it has come.
  const double ahead = march.isMoving ? std::max(0.0, march.until - world.now) : 0;
  endLeg(world, march);
  // Say a way of 600 seconds began at 1000 and the troop turns at 1200. Then 400 lie ahead, since
  // becomes 800, and the leg ends at 1400: 200 seconds back for 200 out.
  march.since = endOfLeg(world, march) - ahead;
  march.isMoving = march.isHomeward = true;
  // From the target, the way home is as long as it is by now: the base may have moved.
  const State& owner = look(world, march.roleId);
  // Measured before home is replaced in the next line, since paceOf takes the distance from it.
  const double former = marchTime(paceOf(owner, march));
  march.home = basePos(owner, march.mapId).value_or(march.home);
  // Only the ratio of the two times is used: if 300 has become 450, a travel of 200 becomes 300.
  // That keeps what start put into travel and paceOf leaves out, such as the pace of the kind and
  // of a war.
  if (ahead == 0) march.travel *= marchTime(paceOf(owner, march)) / former;
  beginLeg(world, march, kind, march.travel);
}

void tellCalledOff(Player& p, const MarchingTroop& march) {
  constexpr std::int32_t calledOffMail = 3, movedAwayMail = 7, shieldedMail = 13,
                         garrisonBackMail = 14, cityLostMail = 16, knockedOutMail = 17;
  const bool isForBase = march.kind == TROOP_PLAYER || march.kind == TROOP_RESCUE ||
                         march.kind == TROOP_GUARD || march.kind == TROOP_GUARDING;
  // For other kinds the target isn't a player's base, so host stays null and the cases that need
  // one are passed over.
  const State* host = isForBase ? findRole(p.world, march.targetId) : nullptr;
  const auto there = objectAt(p.world, march.mapId, march.target);
  std::int32_t mail = calledOffMail;
  // This must be the first case. Once it fails, the host's base is known to stand on the target,
  // and the cases below may read the object there. A host without a base on this map counts as
  // moved away.
  if (host && basePos(*host, march.mapId) != march.target)
    mail = movedAwayMail;
  else if (host && there->outState == 1)
    mail = knockedOutMail;
  else if (march.kind == TROOP_GUARDING)
    mail = host ? garrisonBackMail : cityLostMail;
  else if (host && march.kind == TROOP_PLAYER && there->isProtected == 1)
    mail = shieldedMail;
  sendMail(p, {.cfgId = mail,
               .args = {march.targetId >= firstHumanId
                            ? MailArgument(nameToday(p.world, march.targetId, march.targetName))
                            : MailArgument::nameOf(march.targetId)}});
}

// Counted afresh from all marches of the player rather than adjusted, so it has to be called after
// a march is added, erased or changed.
void countUnitsAway(Player& p) {
  auto& away = p.get<Armory>().away = {};
  for (const auto& march : p.world.all<MarchingTroop>())
    if (march.roleId == p.id)
      for (const auto& units : march.troop.units()) away[units.id] += units.amount;
}

// A troop that isn't on its way back is sent home first, so that its kind hears of the departure,
// and then arrives at once.
void bringHome(Player& p, std::int32_t mapId) {
  for (const auto id : marchesWhere(
           p.world, [&](auto& march) { return march.roleId == p.id && march.mapId == mapId; })) {
    auto& march = p.world.all<MarchingTroop>().change(id);
    if (!march.isHomeward) sendHome(p.world, march);
    comeHome(p, march);
  }
}

// Besides the marches on the way out this takes troops that stand at their target.
void recall(World& world, const std::function<bool(const MarchingTroop&)>& isMeant) {
  for (const auto id :
       marchesWhere(world, [&](auto& march) { return !march.isHomeward && isMeant(march); }))
    sendHome(world, world.all<MarchingTroop>().change(id));
}

void renewAlarmsAt(World& world, std::int32_t mapId, std::int32_t pos) {
  renewAlarms(world, [=](auto& march) { return march.mapId == mapId && march.target == pos; });
}

void followBase(Player& p) {
  for (const auto id :
       marchesWhere(p.world, [&](auto& march) { return march.roleId == p.id && march.isMoving; })) {
    auto& march = p.world.all<MarchingTroop>().change(id);
    // Only troops on their way back get the new home now, and their time of arrival stays. The
    // others take it up when sendHome turns them round.
    if (march.isHomeward) march.home = basePos(p.state(), march.mapId).value_or(march.home);
    showLine(p.world, march, Leg::Running);
  }
  // Both directions matter: whom the player's own marches threaten, and which marches threaten the
  // player.
  renewAlarms(p.world, [&](auto& march) { return march.roleId == p.id || march.targetId == p.id; });
}

// The distance is the same for both directions. The pace of the kind is missing here; start adds
// it to the result.
March paceOf(const State& role, const MarchingTroop& march) {
  auto pace = figuresOf(role, march.troop).first;
  pace.tiles = WorldUtil::getTileDistance(march.home, march.target);
  return pace;
}

std::int64_t loadOf(const World& world, const MarchingTroop& march) {
  auto cargo = figuresOf(look(world, march.roleId), march.troop).second;
  // The better of the ship's present rate and the one at departure.
  cargo.rate = std::max(cargo.rate, march.loadRate);
  if (march.fanRongMax > 0) {  // none in older saved games
    cargo.fanRong = march.fanRong;
    cargo.fanRongMax = march.fanRongMax;
  }
  return troopLoad(cargo).load;
}

std::vector<std::int64_t> troopsAt(const World& world, std::int32_t mapId, std::int32_t pos) {
  std::vector<std::int64_t> ids;
  for (const auto& march : world.all<MarchingTroop>())
    if (!march.isMoving && march.mapId == mapId && march.target == pos) ids.push_back(march.id);
  return ids;
}

bool isTarget(const World& world, std::int32_t mapId, std::int32_t pos) {
  return std::ranges::any_of(world.all<MarchingTroop>(), [=](const MarchingTroop& march) {
    return !march.isHomeward && march.mapId == mapId && march.target == pos;
  });
}

// Each owner is listed once, however many troops they have there. Troops that don't defend, the
// march's own owner and allies are left out.
std::vector<RoleId> enemiesAt(const World& world, const MarchingTroop& march) {
  std::vector<RoleId> ids;
  for (const auto id : troopsAt(world, march.mapId, march.target)) {
    const auto& there = world.all<MarchingTroop>().at(id);
    const auto owner = there.roleId;
    if (there.defends && owner != march.roleId && std::ranges::count(ids, owner) == 0 &&
        !areAllies(roleAt(world, owner), roleAt(world, march.roleId)))
      ids.push_back(owner);
  }
  return ids;
}

// The map, the ammo and the trade fields keep their defaults.
AddTaskTroopReq marchRequest(std::int32_t kind, std::int32_t target,
                             const WeaponFormation& lineUp) {
  return {.type = kind,
          .targetXY = target,
          .shipIndex = lineUp.shipIndex,
          .fightUnit = lineUp.unitList,
          .generalUnitList = lineUp.generalUnitList};
}

bool canMarch(const World& world, RoleId id) {
  // Asked for many at a time, so it forms no troop.
  const State& role = look(world, id);
  // A ship at home, any units in stock and an ordinary free place are enough. The garrison slot
  // doesn't count, and start may still refuse the line-up.
  const auto isAtHome = [](const auto& ship) { return ship.second.status == 0; };
  const auto hasUnits = [](const auto& units) { return units.second > 0; };
  return std::ranges::any_of(role.get<Fleet>().ships, isAtHome) &&
         std::ranges::any_of(role.get<Armory>().stock, hasUnits) && slotsOf(world, id).free > 0;
}

}  // namespace server
