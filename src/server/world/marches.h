#pragma once
#include <functional>
#include <source_location>

#include "kite/core/item_count.h"
#include "kite/message/world/march.h"
#include "kite/rule/troop/march.h"
#include "server/duel.h"

// Troops on the maps. Units, officers and carrier leave their owner when a march starts and come
// back in one place, at the end of the way home. A feature says in a row what its kind does:
//   marchKind(TROOP_PIRATE, {.check = checkPirate, .arrive = fightPirate});
namespace server {

struct MarchingTroop {
  std::int64_t id = 0;
  RoleId roleId = 0;
  std::int32_t mapId = 0;
  std::int32_t kind = 0;              // TroopType: what it does now
  std::int32_t home = 0, target = 0;  // tiles
  std::int64_t targetId = 0;
  std::string targetName;  // of a player; the client names the rest by their id
  std::int32_t targetLv = 0;
  // Who was there when it set out; see `anybody`. Its owner, if it goes to a comrade's mine.
  std::int64_t seenId = 0;
  Troop troop;  // what is left of it
  kite::KeyInt64 ammo;
  std::vector<kite::ItemCount> carried;  // its owner gets them at home
  bool hasGarrisonSlot = false;

  bool isMoving = true, isHomeward = false;
  bool isDue = false;         // its time is over, and it has no new orders yet
  bool isTurnedAway = false;  // its arrival was refused
  double departed = 0;
  double travel = 0;  // seconds, one way
  // Its owner's best prosperity since it set out, which decides how much it carries.
  std::int64_t fanRong = 0, fanRongMax = 0;
  double loadRate = 0;          // what its owner added to the load when it set out
  double since = 0, until = 0;  // of what it does now; until 0: until it is recalled
  std::vector<RoleId> warned;   // who has an alarm for it

  // Each kind of march uses these in its own way.
  double progress = 0, rate = 0;
  double quota = 1e15;       // the highest progress
  std::int64_t counted = 0;  // of the progress: what has scored for its owner by now
  std::int64_t tradeId = 0, tradeAmount = 0;
  bool defends = true;
  bool isForSiege = false;  // of a city, by the rules of a war of its own
  bool isForWar = false;    // over cities
  bool endsShield = false;  // of its owner, when it sets out and when it fights
};

struct MarchKind {
  // Names the target, or refuses; may also change `travel`. Without it no request starts this kind.
  std::function<void(Player&, MarchingTroop&, const kite::AddTaskTroopReq&)> check = {};
  // Called when the troop has arrived. If the target is gone by now, refuse: the owner is told.
  // Unless this stations the troop or sends it home itself, the troop goes home.
  std::function<void(Player&, MarchingTroop&)> arrive = {};
  // Called before a stationed troop goes home, for whatever reason: book what it has earned.
  std::function<void(World&, MarchingTroop&)> leave = {};
  std::function<void(const World&, const MarchingTroop&, kite::TaskTroopInfo&)> describe = {};
  std::function<std::vector<RoleId>(const World&, const MarchingTroop&)> threatens = {};
  kite::MarchTo pace = kite::MarchTo::Target;
  std::int64_t energy = 1;  // a kind with a cost of its own takes it in `check`
  bool canHurry = true;
  std::int32_t returnsAs = kite::GameDef::TROOP_RETURN;
};
void marchKind(std::int32_t kind, MarchKind rules,
               std::source_location where = std::source_location::current());

// Called after any troop has started, taken up a station or turned home, and when it can carry
// more.
void watchesMarches(
    std::function<void(World&, const MarchingTroop&, std::int32_t formerKind)> seen);
// What a feature adds to the speed of a role's marches, and to what they carry.
void addsToMarches(
    std::function<void(const State& role, const Troop&, kite::March&, kite::Cargo&)> bonus);

// The troop stays at its target as another kind: for so long, or until it is recalled.
void station(World& world, MarchingTroop& march, std::int32_t kind, double seconds = 0);
// A kind other than TROOP_RETURN needs a row, for instance to say that it can't be hurried.
void sendHome(World& world, MarchingTroop& march, std::int32_t kind = kite::GameDef::TROOP_RETURN);
void showTroop(World& world, const MarchingTroop& march);  // to its owner, after a change
// Tells the owner by mail that the troop comes home without having reached its aim. Use it where a
// refusal would undo other changes.
void tellCalledOff(Player& p, const MarchingTroop& march);
void countUnitsAway(Player& p);  // after a troop that stays where it is has lost some
// Brings all troops that the player has on that map home at once.
void bringHome(Player& p, std::int32_t mapId);

kite::March paceOf(const State& role, const MarchingTroop& march);  // to an ordinary target
std::int64_t loadOf(const World& world, const MarchingTroop& march);
// The ids of those that are stationed at a tile, in the order of their departure.
std::vector<std::int64_t> troopsAt(const World& world, std::int32_t mapId, std::int32_t pos);
// Whether a troop is there or on the way.
bool isTarget(const World& world, std::int32_t mapId, std::int32_t pos);
// The players whose troops a march will fight where it goes.
std::vector<RoleId> enemiesAt(const World& world, const MarchingTroop& march);
std::vector<kite::XingJunInfo> linesOn(const World& world, std::int32_t mapId);
// Sends home all that are meant and not on their way home yet.
void recall(World& world, const std::function<bool(const MarchingTroop&)>& isMeant);
// Sends home the garrisons of this role, and in its bases, that no longer belong there.
void dismissGarrisons(World& world, RoleId id);
// The same for a city, after it has got another holder.
void dismissGarrisonsAt(World& world, std::int32_t mapId, std::int32_t pos);
// Whether a defense is sure to beat an attack of that power.
bool resists(const Troop& defense, std::int64_t power);
// The nearest stand-in of the player's corps who can come and resist such an attack; 0: nobody.
RoleId guardAgainst(const World& world, RoleId host, std::int64_t power);
// After a place has got another holder or other defenders, or a shield there has gone up or ended:
// whoever it concerns now has the alarms for it.
void renewAlarmsAt(World& world, std::int32_t mapId, std::int32_t pos);
// After a base has moved: its troops return to where it is now, and alarms for it end.
void followBase(Player& p);

inline bool areAllies(const kite::Role& one, const kite::Role& other) {
  return one.junTuanId != 0 && one.junTuanId == other.junTuanId;
}
// One player, or two of a corps. 0 is nobody.
inline bool areOnOneSide(const World& world, RoleId one, RoleId other) {
  return one != 0 && other != 0 &&
         (one == other || areAllies(roleAt(world, one), roleAt(world, other)));
}

// The request by which a stand-in sends this line-up.
kite::AddTaskTroopReq marchRequest(std::int32_t kind, std::int32_t target,
                                   const kite::WeaponFormation& lineUp);
bool canMarch(const World& world, RoleId id);  // it has a free slot, a carrier and units at home

}  // namespace server
