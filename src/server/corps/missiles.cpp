// Missiles on their way from one base to another.
#include "server/corps/missiles.h"

#include "kite/rule/commander/prosperity.h"
#include "kite/rule/world/world_util.h"
#include "server/service/mail.h"
#include "server/stand_ins.h"
#include "server/world/map.h"
#include "server/world/marches.h"

namespace server {
namespace {

// Carries a missile from launch to impact. Launching checks the target, stores the missile with
// its time of impact and schedules the landing, which removes it, decides whether it hits, and
// then does the damage or just sends mails. The hit is settled at impact and not at launch, so the
// target can still get out of the way. Both sides receive their lists anew after each change.
constexpr std::int64_t leastFlightSeconds = 30;  // time enough to raise a shield
// The later values count on from the first, 9 and 10, so the order matters.
enum MissileMail : std::int32_t { MissedTarget = 8, MissedBase, HitBase };

struct Missile {
  std::int64_t id = 0;
  MissileInfo info;
  // The time that counts; the seconds left in the info are worked out from it whenever it is sent.
  double hitsAt = 0;
};

MissileInfo infoOf(const World& world, const Missile& missile) {
  MissileInfo info = missile.info;
  // Rounded up, so 0.4 seconds still show as 1 and 0 appears only when the missile is due.
  info.leftTime = {std::int64_t(std::ceil(missile.hitsAt - world.now))};
  return info;
}

MissileTargetNotify missilesOf(const World& world, RoleId id) {
  MissileTargetNotify list;
  for (const Missile& missile : world.all<Missile>())
    if (missile.info.atkId == id || missile.info.defId == id)
      list.infoList.push_back(infoOf(world, missile));
  return list;
}

void tellBothSides(World& world, const MissileInfo& missile) {
  // Each side gets its whole list, even an empty one, which is how a client learns that a missile
  // is gone.
  for (const auto id : {missile.atkId, missile.defId}) tell(world, id, missilesOf(world, id));
}

// A missile that is aimed at the player; id 0 stands for the next to hit.
MissileInfo incoming(const Player& p, std::int64_t id) {
  auto list = missilesOf(p.world, p.id).infoList;
  // missilesOf also holds those that the player has fired, which don't count here.
  std::erase_if(list, [&](auto& one) { return one.defId != p.id || (id != 0 && one.id != id); });
  if (list.empty()) refuse(Code::MissileGone);
  return std::ranges::min(list, {}, [](auto& one) { return one.leftTime.sent; });
}

// A missile misses a base that has moved away, raised a shield or joined the corps that fired it.
bool willHit(const World& world, const MissileInfo& missile) {
  const State& target = look(world, missile.defId);
  return target.get<Role>().zuoBiao == missile.pos && !isShielded(target, WorldMap) &&
         !areAllies(target.get<Role>(), roleAt(world, missile.atkId));
}

void land(World& world, std::int64_t id) {
  // A copy, because the stored missile is erased next. The lists sent after that no longer contain
  // it.
  const MissileInfo missile = world.all<Missile>().at(id).info;
  world.all<Missile>().erase(id);
  tellBothSides(world, missile);
  Player target(world, missile.defId);
  const auto* weapon = config<SuperWeaponCfg>().find(missile.weaponId);
  // A weapon that the config doesn't know counts as a miss.
  const bool hits = weapon && willHit(world, missile);
  addMilitaryNews(world, missile.atkId, missile.defId, hits);
  Player attacker(world, missile.atkId);
  if (!hits) {
    sendMail(attacker, {.cfgId = MissedTarget, .args = {target.role.jueSeMing}});
    return sendMail(target, {.cfgId = MissedBase, .args = {attacker.role.jueSeMing}});
  }
  dropShield(attacker);  // which may have gone up since
  sendMail(target, {.cfgId = HitBase, .args = {attacker.role.jueSeMing}});
  // Prosperity stops at 0: 300 hit by a weapon of 500 gives 0, not -200.
  setProsperity(target.role, std::max<std::int64_t>(target.role.fanRong - weapon->value, 0),
                target.role.fanRongLv);
  for (const auto side : {missile.atkId, missile.defId}) tell(world, side, MissileHitNotify{});
  if (isStandIn(target) && isHuman(missile.atkId))
    target.later(replyDelay(), "missileReply", missile.atkId);
}

// A stand-in answers in kind, with the weakest missile there is.
void fireBack(Player& standIn, RoleId attacker) {
  // Takes the first missile in the table, so the choice rests on the table's order. It flies to
  // where the attacker's base is now.
  for (const auto& weapon : config<SuperWeaponCfg>())
    if (weapon.usetype == UsedAsMissile)
      return launchMissile(standIn, weapon, std::int32_t(roleAt(standIn.world, attacker).zuoBiao));
}

const Feature missiles([] {
  due("missileLands", [](World& world, std::int64_t id) { land(world, id); });
  due("missileReply", [](Player& standIn, std::int64_t attacker) { fireBack(standIn, attacker); });
  answer<MissileTargetInfoReq>(
      [](Player& p, auto& m) { return MissileTargetInfoRsp{incoming(p, m.id)}; });
  answer<MissileLocationReq>(
      [](Player& p, auto& m) { return MissileLocationRsp{incoming(p, m.id).from}; });
  atLogin([](Player& p, auto&) {
    if (const auto flying = missilesOf(p.world, p.id); !flying.infoList.empty()) p.push(flying);
  });
});

}  // namespace

// The member pointer picks the side, attacker or target. Missiles that would miss as things stand
// are left out, and infinity means that there is none.
double nextMissile(const World& world, RoleId id, std::int64_t MissileInfo::* side) {
  double next = std::numeric_limits<double>::infinity();
  for (const Missile& missile : world.all<Missile>())
    if (missile.info.*side == id && willHit(world, missile.info))
      next = std::min(next, missile.hitsAt);
  return next;
}

void launchMissile(Player& p, const SuperWeaponCfg& weapon, std::int32_t pos) {
  const auto targetId = baseAt(p.world, WorldMap, pos);
  if (targetId == 0 || targetId == p.id) refuse(Code::NoMissileTarget);
  const State& target = look(p.world, targetId);
  if (areAllies(p.role, target.get<Role>()) || isShielded(target, WorldMap))
    refuse(Code::NoMissileTarget);
  // Only after all checks, so a refused launch doesn't cost the shield.
  dropShield(p);
  const auto from = std::int32_t(p.role.zuoBiao);
  // The distance is added to the least time: a distance of 45 gives 75 seconds.
  const auto seconds = leastFlightSeconds + WorldUtil::getTileDistance(WorldUtil::numToTile(from),
                                                                       WorldUtil::numToTile(pos));
  auto& missile = p.world.all<Missile>().add();
  missile.info = {
      missile.id, weapon.id, p.id,   targetId, p.role.jueSeMing, target.get<Role>().jueSeMing,
      from,       pos,       seconds};
  missile.hitsAt = p.world.now + double(seconds);
  // The event carries only the id, with which land finds the missile again.
  p.world.later(double(seconds), "missileLands", missile.id);
  tellBothSides(p.world, missile.info);
}

}  // namespace server
