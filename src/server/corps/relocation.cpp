// Members move their bases together: to the leader, or to a rally beacon.
#include "server/corps/relocation.h"

#include "kite/message/corps/super_weapon.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/common.h"
#include "server/bag/bag.h"
#include "server/stand_ins.h"
#include "server/world/map.h"

namespace server {
namespace {

// Moves bases next to the corps leader for gold, or to a rally point by invitation.
// gatherCorpsAt() places the caller's base and puts the same invitation into the Relocations of
// the other members. It stays there until it is answered, until its deadline passes, or until the
// inviter or the invited player leaves the corps. Inviter and deadline together identify an
// invitation, both in answers and on the client.
struct Relocations {
  std::vector<RelocationInvite> invites;
};

// As freeTileNear() counts: the tiles around one are its first ring.
int ringsBetween(std::int32_t from, std::int32_t to) {
  // The larger of the two distances counts, since a ring is a square: from (10, 10) to (13, 12) it
  // is max(3, 2) = 3.
  const auto [x, y] = WorldUtil::numToTile(from);
  const auto [toX, toY] = WorldUtil::numToTile(to);
  return std::max(std::abs(toX - x), std::abs(toY - y));
}

// The inviter's own base stands on the rally tile, so those who follow usually get a free tile
// near it.
void moveBaseNear(Player& p, std::int32_t pos) {
  placeBase(p, WorldMap,
            isFreeTile(p.world, WorldMap, pos) ? pos : freeTileNear(p.world, WorldMap, pos));
}

void withdraw(Player& p, const std::function<bool(const RelocationInvite&)>& isOver) {
  // Tests with read() first, so that get(), which gives access for changing, is used only when
  // there is something to remove.
  if (std::ranges::none_of(p.read<Relocations>().invites, isOver)) return;
  // The client is told before the entries are erased, as the message carries the whole invitation.
  // The leading 1 withdraws it, where 0 announces one.
  for (const auto& invite : p.read<Relocations>().invites)
    if (isOver(invite)) p.push(SuperWeaponMigrateNotify{1, invite});
  std::erase_if(p.get<Relocations>().invites, isOver);
}

SupuerWeaponMigrateRsp answerInvite(Player& p, const SupuerWeaponMigrateReq& m) {
  auto& invites = p.get<Relocations>().invites;
  const auto invite = std::ranges::find_if(invites, [&](auto& one) {
    return one.inviterId == m.inviterId && one.deadline == m.deadline;
  });
  if (invite == invites.end()) refuse(Code::RelocationOver);
  // Any opType but 1 declines: the base stays and the invitation still goes. The move comes before
  // the erase, which makes the iterator invalid.
  if (m.opType == 1) moveBaseNear(p, invite->pos);
  invites.erase(invite);
  return {m.inviterId, std::int32_t(p.role.zuoBiao), m.deadline, m.opType};
}

const Feature relocation([] {
  answer<CorpsLeaderMigrateReq>([](Player& p, auto&) {
    const auto leader = corpsOf(p).leader;
    if (leader == 0 || leader == p.id) refuse(Code::NoCorpsLeader);
    const auto there = std::int32_t(roleAt(p.world, leader).zuoBiao);
    const auto free = freeTileNear(p.world, WorldMap, there);
    // The move has to bring the base nearer. With the free tile on ring 2, a base on ring 2 is
    // refused and one on ring 3 may go. This stands before the payment, so a useless move costs
    // nothing.
    if (ringsBetween(std::int32_t(p.role.zuoBiao), there) <= ringsBetween(free, there))
      refuse(Code::AlreadyAtLeader);
    take(p, GameDef::ITEM_GOLD, commonCfg("corpsMoveGold"));
    placeBase(p, WorldMap, free);
    return CorpsLeaderMigrateRsp{};
  });
  answer<SuperWeaponMigrateInfoReq>(
      [](Player& p, auto&) { return SuperWeaponMigrateInfoRsp{p.read<Relocations>().invites}; });
  answer<SupuerWeaponMigrateReq>(answerInvite);
  due("relocationEnds", [](Player& p, std::int64_t deadline) {
    // The timer brings the deadline of its own invitation, so a later invitation outlives it.
    withdraw(p, [=](auto& invite) { return invite.deadline <= deadline; });
  });
  due("relocationHeard", [](Player& standIn, auto) {
    // Loops over a copy, because each act() leads to answerInvite(), which erases from the real
    // list. The temporary lives until the loop ends, as the range refers to a member of it.
    for (const auto& invite : Relocations(standIn.read<Relocations>()).invites)
      act(standIn, SupuerWeaponMigrateReq{invite.inviterId, invite.pos, invite.deadline, 1});
  });
  // The invitations that the player has sent end as well.
  onLeavingCorps([](Player& p, std::int64_t corpsId) {
    withdraw(p, [](auto&) { return true; });
    const auto* corps = p.world.all<Corps>().find(corpsId);
    // If the corps was dissolved there is nobody left to search, and the empty list skips the
    // loop.
    for (const auto& seat : corps ? corps->members : std::vector<CorpsSeat>()) {
      Player member(p.world, seat.roleId);
      withdraw(member, [&](auto& invite) { return invite.inviterId == p.id; });
    }
  });
  atLogin([](Player& p, auto&) {
    for (const auto& invite : p.read<Relocations>().invites)
      p.push(SuperWeaponMigrateNotify{0, invite});
  });
});

}  // namespace

void gatherCorpsAt(Player& p, std::int32_t pos, double seconds) {
  if (!isFreeTile(p.world, WorldMap, pos)) refuse(Code::NoRoomThere);
  placeBase(p, WorldMap, pos);
  // The deadline is cut to whole seconds: 1000.7 plus 600 becomes 1600. The timer, set with the
  // uncut seconds, therefore doesn't come before it.
  const RelocationInvite invite{p.id, std::int64_t(p.world.now + seconds), p.role.jueSeMing, pos};
  for (const auto& seat : corpsOf(p).members) {
    if (seat.roleId == p.id) continue;
    Player member(p.world, seat.roleId);
    member.get<Relocations>().invites.push_back(invite);
    member.push(SuperWeaponMigrateNotify{0, invite});
    isStandIn(member) ? member.later(replyDelay(), "relocationHeard")
                      : member.later(seconds, "relocationEnds", invite.deadline);
  }
}

}  // namespace server
