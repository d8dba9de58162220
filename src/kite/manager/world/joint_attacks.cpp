/*
 * Keeps the invitations and the corps's mines in step with the server's messages. An invitation is
 * identified by its position: addInvite() completes it and updates or inserts it, and a separate
 * sorting step then orders the list by sortKey(). Changes to the mines redraw the map, where
 * getTeamMineName() supplies their names and colors.
 */
#include "kite/manager/world/joint_attacks.h"

#include "kite/event/world/map.h"
#include "kite/kit/colors.h"
#include "kite/kit/names.h"
#include "kite/kit/screen/bulletin.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/world/tile_map.h"

namespace kite {
namespace {

// Invitations with a smaller key come first.
std::array<std::int64_t, 6> sortKey(const TeamInviteInfo& invite) {
  constexpr std::int64_t full = 3;
  // Negated, so that higher types come first.
  const std::int64_t type = -std::int64_t(invite.inviteType);
  // Other types are ordered by distance alone; the remaining places of the key are zero.
  if (invite.inviteType != InviteToMine && invite.inviteType != InviteToManorMine)
    return {type, invite.distance};
  const auto* mine = invite.inviteType == InviteToMine
                         ? tileMap().mineAt(invite.minePos)
                         : config<KuangDianCfg>().find(std::int32_t(invite.mineId));
  // A mine that is not found gets 1 where the others have 0, which puts it last within its type.
  if (!mine) return {type, 1};
  // Partly filled teams come first, the fuller ones leading: 2 gives -2 and 1 gives -1. Then
  // follow full teams with 1 and empty ones with 2.
  const std::int64_t room = invite.num == 0      ? 2
                            : invite.num == full ? 1
                                                 : -std::int64_t(invite.num);
  // Compared from left to right, so level counts only between mines of equal kind and room. The
  // status is negated to put higher values first.
  return {type, 0, mine->leixing, room, mine->lvl, -std::int64_t(invite.status)};
}

void redraw() { dispatchEvent(EventName::MAP_OBJECTS_CHANGE{}); }

}  // namespace

void JointAttacks::left() { redraw(); }

void JointAttacks::registerArea() {
  // Shared by both messages that add invitations, because addInvite() itself does not sort.
  const auto sort = [this] { sortInviteList(); };
  on<TeamInviteNotify>(
      [this](auto& push) {
        addInvite(push.info);
        showBulletin(getLang("world_invite_heard", subColorStr(push.info.inviterName),
                             nameOf(push.info.mineId, subColorStr(push.info.mineName))),
                     Bulletin::News, typeName<MapRadarMod>());
      },
      sort);
  on<TeamInviteInfoRsp>(
      [this](auto& answer) {
        _session->invites.clear();
        // Goes from back to front because addInvite() inserts at the front. For A, B, C the list
        // grows from C to B, C to A, B, C, so equals keep the server's order.
        std::for_each(answer.infoList.rbegin(), answer.infoList.rend(),
                      [this](auto& invite) { addInvite(invite); });
      },
      sort);
  on<TeamInviteLookRsp>([this](auto& answer) {
    auto& invites = _session->invites;
    const auto held = std::ranges::find(invites, answer.minePos, &TeamInviteInfo::minePos);
    if (held == invites.end()) return;
    held->num = answer.num;
    // Written into the answer itself, for whoever receives it next. For a position that is not
    // held, the field stays as it came.
    answer.isRemove = answer.status != 0;
    if (answer.status != 0) invites.erase(held);
  });
  on<TeamInviteDelNotify>([this](auto& push) { dropInvite(push.minePos); });
  on<TeamInviteClearRsp>([this] { _session->invites.clear(); });
  on<TeamInviteReplyNotify>([](auto& reply) {
    showTip("team_1181", reply.replyName, nameOf(reply.targetId, reply.targetName), reply.targetLv);
  });

  on<CorpsMineListRsp>(apply(_session->mines, &CorpsMineListRsp::infoList), redraw);
  on<CorpsMineListNotify>(apply(_session->mines, &CorpsMineListNotify::infoList), redraw);
  on<CorpsMineNameRsp>(patch(_session->mines, &CorpsMineNameRsp::pos,
                             [](auto& mine, auto& answer) { mine.name = answer.name; }),
                       redraw);
  askAt(When::Entry, TeamInviteInfoReq{}, CorpsMineListReq{});
  // The mines belong to the corps, so joining one later requires a new list.
  askAt(When::CorpsJoined, CorpsMineListReq{});
}

// A new one goes to the front, which decides among equals.
void JointAttacks::addInvite(TeamInviteInfo invite) {
  // An invitation to a mine is ignored if the map knows nothing of its position.
  if (invite.inviteType == InviteToMine && !tileMap().getPosInfo(invite.minePos)) return;
  invite.mineName = nameOf(invite.mineId, invite.mineName);
  // Measured from where the player is now; a later move does not update it here. The squared value
  // is enough for comparing.
  invite.distance = WorldUtil::squaredDistance(invite.minePos, std::int32_t(role().zuoBiao));
  auto& invites = _session->invites;
  const auto held = std::ranges::find(invites, invite.minePos, &TeamInviteInfo::minePos);
  // A newer invitation to the same position takes over the old one's place, so no position is
  // listed twice.
  if (held != invites.end()) {
    *held = std::move(invite);
  } else {
    invites.insert(invites.begin(), std::move(invite));
  }
}

void JointAttacks::dropInvite(std::int32_t pos) {
  std::erase_if(_session->invites, [pos](auto& invite) { return invite.minePos == pos; });
}

// Has to be stable, or the order in which addInvite() placed equal invitations would be lost.
void JointAttacks::sortInviteList() { std::ranges::stable_sort(_session->invites, {}, sortKey); }

std::pair<std::string, Color> JointAttacks::getTeamMineName(std::string name,
                                                            std::int32_t pos) const {
  const auto* mine = getOccupiedInfo(pos);
  if (!mine) return {std::move(name), COLOR_1};
  // The status is limited to 0 through 5 and shifted by one, so the quality lies between 1 and 6:
  // a status of 7 gives 6.
  return {mine->name.empty() ? name : mine->name,
          getQualityColor3b(std::clamp(mine->status, 0, 5) + 1)};
}

}  // namespace kite
