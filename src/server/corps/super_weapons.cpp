// Making and using super weapons.
#include "kite/message/bag/bag.h"
#include "kite/message/corps/super_weapon.h"
#include "kite/message/service/friends.h"
#include "kite/rule/corps/super_weapon.h"
#include "server/bag/bag.h"
#include "server/command.h"
#include "server/commander/commander.h"
#include "server/corps/missiles.h"
#include "server/corps/relocation.h"
#include "server/pay.h"
#include "server/rows.h"
#include "server/world/map.h"
#include "server/world/site.h"

namespace server {
namespace {

constexpr std::int64_t refundRate = 8000;  // of 10000

// What one player has of super weapons. The queue holds orders still in production, at most one
// per techId, because both the deadline and a cancellation find an order by that id alone.
struct SuperWeapons {
  // Weapon id to count. Using the last one erases its entry.
  std::map<std::int32_t, std::int32_t> bag;
  std::vector<SuperWeaponOrder> queue;
};

SuperWeaponBagRsp bagOf(const Player& p) { return {countersOf(p.read<SuperWeapons>().bag)}; }

SuperWeaponProduceQueueRsp queueOf(const Player& p) { return {p.read<SuperWeapons>().queue}; }

// Refuses a weapon whose family the player's corps or post does not allow.
const SuperWeaponCfg& openWeapon(Player& p, std::int32_t weaponId) {
  const Corps& corps = corpsOf(p);
  const auto* weapon = config<SuperWeaponCfg>().find(weaponId);
  const auto* family = config<SuperWeaponListCfg>().find(superWeaponFamily(weaponId));
  // The family is found by a number derived from the weapon id, so an unknown id must end here,
  // before either pointer is followed.
  if (!weapon || !family) refuse(Code::Impossible);
  if (!isFamilyOpen(*family, corps.level(SuperWeaponHall), p.role.junTuanPos, corps.leader == p.id))
    refuse(Code::SuperWeaponLocked);
  return *weapon;
}

SuperWeaponProduceRsp produce(Player& p, const SuperWeaponProduceReq& m) {
  const auto* tech = config<SuperWeaponTecCfg>().find(m.techId);
  // One line does two checks: openWeapon refuses a locked weapon, and the comparison refuses a
  // tech that makes some other weapon.
  if (!tech || tech->weaponId != openWeapon(p, m.weaponId).id) refuse(Code::Impossible);
  if (tech->level > corpsOf(p).level(SuperWeaponHall)) refuse(Code::SuperWeaponLocked);
  auto& queue = p.get<SuperWeapons>().queue;
  // A full queue and a tech that is already queued get the same refusal. A second order of one
  // tech could not be told from the first by takeOrder.
  if (queue.size() >= superWeaponQueuePlaces ||
      std::ranges::count(queue, m.techId, &SuperWeaponOrder::techId) > 0)
    refuse(Code::SuperWeaponQueueFull);
  for (const auto& [id, count] : tech->cost) take(p, id, count);
  queue.push_back({tech->id, tech->weaponId, std::int64_t(p.world.now) + tech->time});
  // The deadline's subject is the tech id, the same one that takeOrder cancels by.
  p.later(double(tech->time), "superWeapon", tech->id);
  p.push(queueOf(p));
  return {};
}

// Ends an order for either reason, cancelled or finished, and drops its deadline as well, so that
// a cancelled order cannot deliver later.
SuperWeaponOrder takeOrder(Player& p, std::int64_t techId) {
  auto& queue = p.get<SuperWeapons>().queue;
  const auto found = std::ranges::find(queue, techId, &SuperWeaponOrder::techId);
  if (found == queue.end()) refuse(Code::Impossible);
  // A copy, since erase invalidates the iterator.
  const SuperWeaponOrder order = *found;
  queue.erase(found);
  p.cancel("superWeapon", techId);
  return order;
}

// A weapon that is for some posts only strengthens the whole corps; any other its user.
void strengthen(Player& p, const SuperWeaponCfg& weapon) {
  // Followed without a check because use has already been through openWeapon, which refuses a
  // weapon without a family row.
  const auto& family = *config<SuperWeaponListCfg>().find(superWeaponFamily(weapon.id));
  for (const auto& seat : corpsOf(p).members) {
    if (seat.roleId != p.id && !family.commander) continue;
    Player member(p.world, seat.roleId);
    addBuff(member, weapon.buff);
  }
}

UseSuperWeaponRsp use(Player& p, const UseSuperWeaponReq& m) {
  const auto& weapon = openWeapon(p, m.weaponId);
  auto& bag = p.get<SuperWeapons>().bag;
  // A weapon that the player lacks starts as a new entry of 0, falls to -1 and is refused. The
  // count drops before the target is checked, so a later refusal must undo the request's changes.
  if (--bag[weapon.id] < 0) refuse(Code::TooFew);
  if (bag[weapon.id] == 0) bag.erase(weapon.id);
  UseSuperWeaponRsp used{weapon.id, 1, weapon.usetype, m.args1};
  if (weapon.usetype == UsedAtOnce) {
    strengthen(p, weapon);
  } else if (weapon.usetype == UsedOnTile) {
    gatherCorpsAt(p, required(m.args1, 0), double(weapon.value));
  } else if (weapon.usetype == UsedAsMissile) {
    checkSeen(p, WorldMap, required(m.args1, 0), m.seenId);
    launchMissile(p, weapon, required(m.args1, 0));
  } else {
    // A mistyped name costs no weapon.
    const State* found = findRole(p.world, roleNamed(p.world, required(m.args2, 0)));
    if (!found || serverOf(*found) != serverOf(p.state())) refuse(Code::NoSuchPlayer);
    // The reply carries the found player's zuoBiao in place of what the client sent, and that is
    // all this kind of weapon does here.
    used.args1 = {std::int32_t(found->get<Role>().zuoBiao)};
  }
  return used;
}

const Feature superWeapons([] {
  answer<SuperWeaponBagReq>([](Player& p, auto&) { return bagOf(p); });
  answer<SuperWeaponProduceQueueReq>([](Player& p, auto&) { return queueOf(p); });
  answer<SuperWeaponProduceReq>(produce);
  answer<DeproduceTechReq>([](Player& p, auto& m) {
    // The finishing time must match too, so a late request for an earlier order of the same tech
    // does not cancel a newer one.
    if (takeOrder(p, m.techId).doneSecs != m.doneSecs) refuse(Code::Impossible);
    if (const auto* tech = config<SuperWeaponTecCfg>().find(m.techId))
      giveBack(p, refund(tech->cost, refundRate));
    return DeproduceTechRsp{m.techId};
  });
  due("superWeapon", [](Player& p, std::int64_t techId) {
    const auto order = takeOrder(p, techId);
    p.get<SuperWeapons>().bag[order.weaponId] += order.amount;
    // The same message answers a cancellation. The second field, true, is set only here, for a
    // finished order.
    p.push(DeproduceTechRsp{order.techId, true});
    p.push(bagOf(p));
  });
  answer<UseSuperWeaponReq>(use);
  command("superWeapon", [](Player& p, const Words& words) {
    ++p.get<SuperWeapons>().bag[words.number(0)];
    p.push(bagOf(p));
  });
});

}  // namespace
}  // namespace server
