#include <algorithm>

#include "kite/message/world/world.h"
#include "kite/rule/role/role.h"
#include "kite/rule/world/raid.h"
#include "server/answer.h"
#include "server/names.h"
#include "server/stand_ins.h"
#include "server/topics.h"
#include "server/troop/formations.h"
#include "server/world/map.h"
#include "server/world/marches.h"
#include "server/world/site.h"

// Invitations to join an attack or a mine. One stands as long as its target is there, and a troop
// of the corps with it or on the way.
namespace server {
namespace {

constexpr auto comradeJoins = "comradeJoins";

struct JointInvite {
  std::int64_t id = 0;
  std::int64_t corpsId = 0;
  RoleId inviter = 0;
  std::int32_t pos = 0, inviteType = 0;
  std::int32_t kind = 0;  // of the march that joins
  std::int64_t targetId = 0;
  std::string targetName;
  std::int32_t targetLv = 0;
  // Those who may still come. Whoever sets out for the tile or clears his invitations is struck
  // off.
  std::vector<RoleId> invited;
  double sentAt = 0;  // when the players' minute began
  // Who was there when the inviter's troop set out; nobody, if that was a comrade.
  std::int64_t seenId = 0;
};

// Takes in troops that have arrived as well as those on the way. The present corps of the owner
// counts, so a troop drops out as soon as its owner changes corps.
std::vector<const MarchingTroop*> troopsOf(const World& world, std::int64_t corpsId,
                                           std::int32_t pos) {
  std::vector<const MarchingTroop*> troops;
  for (const auto& march : world.all<MarchingTroop>())
    if (!march.isHomeward && march.mapId == WorldMap && march.target == pos &&
        roleAt(world, march.roleId).junTuanId == corpsId)
      troops.push_back(&march);
  return troops;
}

bool isToMine(const JointInvite& invite) {
  return invite.inviteType == InviteToMine || invite.inviteType == InviteToManorMine;
}

// A mine that its gatherers have left can still be joined, but not one that strangers have taken.
bool isTargetThere(const World& world, const JointInvite& invite) {
  // An attack needs the same player there as before, or still nobody. A mine first seen with
  // player 7 also stays open when it is empty, or when someone on the side of the inviter or of 7
  // holds it.
  const auto now = whoIsAt(world, WorldMap, invite.pos);
  return now == invite.seenId ||
         (isToMine(invite) && (now == 0 || areOnOneSide(world, now, invite.inviter) ||
                               areOnOneSide(world, now, invite.seenId)));
}

const JointInvite* findInvite(const World& world, std::int64_t corpsId, std::int32_t pos) {
  // The first match is the only one, because inviteMates changes an existing invitation of the
  // corps for that tile instead of adding a second.
  for (const auto& invite : world.all<JointInvite>())
    if (invite.corpsId == corpsId && invite.pos == pos) return &invite;
  return nullptr;
}

TeamInviteInfo infoOf(const World& world, const JointInvite& invite) {
  return {.minePos = invite.pos,
          .mineId = invite.targetId,
          .mineName = nameToday(world, invite.targetId, invite.targetName),
          .inviteType = invite.inviteType,
          .num = std::int32_t(troopsOf(world, invite.corpsId, invite.pos).size()),
          .lv = invite.targetLv,
          .inviterName = roleAt(world, invite.inviter).jueSeMing};
}

// The nearest first.
std::vector<RoleId> matesOf(const Player& p, std::int32_t pos) {
  std::vector<RoleId> ids;
  for (const auto& [id, state] : p.world.roles)
    if (id != p.id && areAllies(p.role, state.get<Role>())) ids.push_back(id);
  // Squared distances sort like real ones. At equal distance the order of world.roles remains.
  std::ranges::stable_sort(ids, {}, [&](RoleId id) {
    return WorldUtil::squaredDistance(std::int32_t(roleAt(p.world, id).zuoBiao), pos);
  });
  return ids;
}

// The stand-in who follows: to a mine the nearest, to a fight the nearest who surely wins it, or
// else the strongest. 0: nobody can.
RoleId helperFor(const World& world, const JointInvite& invite, const MarchingTroop& inviters) {
  constexpr int surely = 10;  // times the power that the inviter has sent
  RoleId strongest = 0;
  // Example: if the inviter sent 1000, a mate with 250 or less is passed over, one with 800 is
  // remembered, and the first with 10000 or more is taken at once. Of two equally strong mates the
  // earlier one in the list stays chosen.
  std::int64_t most = inviters.troop.power() / 4;  // whoever is weaker would only be lost
  for (const RoleId id : invite.invited) {
    if (!isStandIn(id) || !canMarch(world, id)) continue;
    const auto power = strongestTroop(look(world, id)).power;
    if (isToMine(invite) || power >= surely * inviters.troop.power()) return id;
    if (power > most) std::tie(strongest, most) = std::pair(id, power);
  }
  return strongest;
}

// In a fight the helper arrives after the inviter, or he would take the whole victory.
void joinInviter(World& world, std::int64_t inviteId) {
  // Looked up again by id, since the invitation may have ended during the delay.
  const auto* invite = world.all<JointInvite>().find(inviteId);
  if (!invite) return;
  const auto troops = troopsOf(world, invite->corpsId, invite->pos);
  if (isToMine(*invite)) {
    // Whoever is on the way to a mine already keeps the last place there.
    if (troops.size() >= mostGatherers) return;
    // Invited players have the first chance at the last place, however soon the others were taken.
    const double wait = invite->sentAt + playersFirst - world.now;
    const bool mayPlayerCome = std::ranges::any_of(
        invite->invited, [&](RoleId id) { return isHuman(id) && isOnline(world, id); });
    // Applies to exactly one free place. If playersFirst were 60, an invitation sent 20 seconds
    // ago would be looked at again in 40, and then everything is decided anew.
    if (troops.size() + 1 == mostGatherers && mayPlayerCome && wait > 0)
      return world.later(wait, comradeJoins, inviteId);
  }
  // If the inviter's own troop is no longer there, nobody follows.
  const auto inviters = std::ranges::find(troops, invite->inviter, &MarchingTroop::roleId);
  const RoleId id = inviters == troops.end() ? 0 : helperFor(world, *invite, **inviters);
  if (id == 0) return;
  Player helper(world, id);
  // Serves just to work out how long the helper would march; the real march comes from the request
  // below.
  const MarchingTroop wanted{.home = std::int32_t(helper.role.zuoBiao),
                             .target = invite->pos,
                             .troop = strongestTroopOf(helper.state())};
  const double arrival = world.now + marchTime(paceOf(helper.state(), wanted));
  // If the inviter arrives at 100 and the helper would at 70, the helper is put off by 100 - 70 +
  // 2 = 32 seconds and arrives at 102. The choice is made afresh then, so another mate may go. An
  // inviter who has already arrived needs no waiting.
  if (!isToMine(*invite) && (*inviters)->isMoving && (*inviters)->until >= arrival)
    return world.later((*inviters)->until - arrival + 2, comradeJoins, inviteId);
  act(helper, marchRequest(invite->kind, invite->pos, strongestLineUp(helper.state())));
}

void inviteMates(Player& p, const TeamInviteReq& m) {
  const auto troops = troopsOf(p.world, p.role.junTuanId, m.minePos);
  const auto own = std::ranges::find(troops, p.id, &MarchingTroop::roleId);
  const auto target = objectAt(p.world, WorldMap, m.minePos);
  // Needed because troopsOf would take all players without a corps for one corps with the id 0.
  if (p.role.junTuanId == 0) refuse(Code::Impossible);
  // The type must fit the march that the player really has there, so an attack can't be announced
  // as a mine.
  if (own == troops.end() || m.inviteType == 0 || getInviteType((*own)->kind) != m.inviteType)
    refuse(Code::TroopMovedOn);
  if (!target) refuse(Code::TargetGone);
  // Outside manor mines the type of the object on the tile serves as the kind of march that joins.
  const auto kind = m.inviteType == InviteToManorMine ? GameDef::TROOP_MANOR_KUANG : target->type;
  JointInvite wanted{.corpsId = p.role.junTuanId,
                     .inviter = p.id,
                     .pos = m.minePos,
                     .inviteType = m.inviteType,
                     .kind = kind,
                     .targetId = target->playerId,
                     .targetName = target->playerName,
                     .targetLv = target->lv,
                     .sentAt = p.world.now,
                     .seenId = (*own)->seenId == p.id ? 0 : (*own)->seenId};
  if (!isTargetThere(p.world, wanted)) refuse(Code::TargetGone);
  auto invited = matesOf(p, m.minePos);
  // An empty idList means all mates. Those who already have a troop there or on the way are left
  // out in either case.
  std::erase_if(invited, [&](RoleId id) {
    const bool isMeant = m.idList.empty() || std::ranges::count(m.idList, id) > 0;
    return !isMeant || std::ranges::count(troops, id, &MarchingTroop::roleId) > 0;
  });

  // A repeated call changes the existing record, so its id stays valid for a joinInviter that is
  // already scheduled.
  const auto* former = findInvite(p.world, p.role.junTuanId, m.minePos);
  auto all = p.world.all<JointInvite>();
  auto& invite = former ? all.change(former->id) : all.add();
  // A reminder within the players' minute doesn't begin it anew.
  const auto isNew = [&](RoleId id) {
    return isHuman(id) && std::ranges::count(invite.invited, id) == 0;
  };
  if (p.world.now < invite.sentAt + playersFirst && std::ranges::none_of(invited, isNew))
    wanted.sentAt = invite.sentAt;
  // Everybody who was invited before still is.
  wanted.invited = invited;
  // Former names go behind the new ones, so helperFor looks first at the mates meant by this call.
  for (const RoleId id : invite.invited)
    if (std::ranges::count(invited, id) == 0) wanted.invited.push_back(id);
  // The record is overwritten as a whole, so its id has to be carried over.
  wanted.id = invite.id;
  invite = std::move(wanted);
  // Just the mates meant by this call are told; those kept from earlier calls aren't told again.
  for (const RoleId id : invited) tell(p.world, id, TeamInviteNotify{infoOf(p.world, invite)});

  p.world.later(replyDelay(), comradeJoins, invite.id);
}

void endOutdated(World& world, const std::function<bool(const JointInvite&)>& isMeant) {
  // Changes are collected first and made after the loop, so that the records aren't erased while
  // they are being walked through.
  std::vector<std::int64_t> over;
  std::map<std::int64_t, RoleId> newInviters;
  for (const auto& invite : world.all<JointInvite>()) {
    if (!isMeant(invite)) continue;
    const auto troops = troopsOf(world, invite.corpsId, invite.pos);
    if (!troops.empty() && isTargetThere(world, invite)) {
      // The inviter's troop has left but others of the corps remain, so the first of their owners
      // takes over. Replies go to him from then on, and joinInviter measures helpers by his troop.
      if (std::ranges::count(troops, invite.inviter, &MarchingTroop::roleId) == 0)
        newInviters[invite.id] = troops.front()->roleId;
      continue;
    }
    over.push_back(invite.id);
    for (const RoleId id : invite.invited) tell(world, id, TeamInviteDelNotify{invite.pos});
  }
  for (const auto id : over) world.all<JointInvite>().erase(id);
  for (const auto& [id, inviter] : newInviters)
    world.all<JointInvite>().change(id).inviter = inviter;
}

void onMarchChange(World& world, const MarchingTroop& march, std::int32_t formerKind) {
  if (march.mapId != WorldMap) return;
  // Comes before the search below: this march may have ended the invitation, and a pointer found
  // earlier could then refer to an erased record.
  endOutdated(world, [&](auto& invite) { return invite.pos == march.target; });
  const auto& role = roleAt(world, march.roleId);
  const auto* invite = findInvite(world, role.junTuanId, march.target);
  // Only a march without a former kind counts as an answer, so later changes of the same march
  // don't send the reply again. A mate who comes without being invited is reported too.
  if (!invite || formerKind != 0 || march.roleId == invite->inviter) return;
  tell(world, invite->inviter,
       TeamInviteReplyNotify{invite->targetId,
                             nameToday(world, invite->targetId, invite->targetName), role.jueSeMing,
                             invite->targetLv});
  std::erase(world.all<JointInvite>().change(invite->id).invited, march.roleId);
  tell(world, march.roleId, TeamInviteDelNotify{invite->pos});
}

bool isInvited(const Player& p, const JointInvite& invite) {
  // The corps is compared as well, because a player who leaves it isn't struck off the list.
  return invite.corpsId == p.role.junTuanId && std::ranges::count(invite.invited, p.id) > 0;
}

const Feature invites([] {
  watchesMarches(onMarchChange);
  changed<Role>([](Player& p, const Role& was) {
    // With its owner a troop has left the former corps, and it may have been the last one that
    // kept an invitation there alive.
    if (was.junTuanId != p.role.junTuanId)
      endOutdated(p.world, [&](auto& invite) { return invite.corpsId == was.junTuanId; });
    // A base that moves away leaves its old tile without the target.
    if (was.zuoBiao != p.role.zuoBiao)
      endOutdated(p.world, [&](auto& invite) { return invite.pos == was.zuoBiao; });
  });
  answer<TeamInviteReq>([](Player& p, auto& m) { inviteMates(p, m); });
  due(comradeJoins, joinInviter);
  answer<TeamInviteMemReq>([](Player& p, auto& m) {
    TeamInviteMemRsp answer;
    const auto there = troopsOf(p.world, p.role.junTuanId, m.minePos);
    for (const RoleId id : matesOf(p, m.minePos)) {
      // Mates with a troop there or on the way can't be invited, just as inviteMates leaves them
      // out.
      if (std::ranges::count(there, id, &MarchingTroop::roleId) > 0) continue;
      const auto& role = roleAt(p.world, id);
      answer.memberList.push_back({id, role.jueSeMing, std::int32_t(role.touXiang),
                                   std::int32_t(levelOf(role)), role.zhanDouLi,
                                   std::int32_t(role.zuoBiao)});
    }
    return answer;
  });
  answer<TeamInviteInfoReq>([](Player& p, auto&) {
    TeamInviteInfoRsp answer;
    for (const auto& invite : p.world.all<JointInvite>())
      if (isInvited(p, invite)) answer.infoList.push_back(infoOf(p.world, invite));
    return answer;
  });
  answer<TeamInviteLookReq>([](Player& p, auto& m) {
    const auto* invite = findInvite(p.world, p.role.junTuanId, m.minePos);
    // Without an invitation the flag is true and the number of troops 0.
    return TeamInviteLookRsp{m.minePos, !invite, invite ? infoOf(p.world, *invite).num : 0};
  });
  answer<TeamInviteClearReq>([](Player& p, auto&) {
    auto all = p.world.all<JointInvite>();
    std::vector<std::int64_t> ids;
    for (const auto& invite : all)
      if (isInvited(p, invite)) ids.push_back(invite.id);
    // Just this player's name goes; the invitation stands for the others, and a later call can put
    // him back on the list.
    for (const auto id : ids) std::erase(all.change(id).invited, p.id);
    return TeamInviteClearRsp{};
  });
});

}  // namespace
}  // namespace server
