/*
 * Brings new members into a corps from two sides: it shows the applications to be answered and the
 * players to be invited. corpsMemberWindows() supplies the actions and checks that these windows,
 * and the shared ones they build on, call for a corps. Each action sends a request through the
 * team object, and the windows redraw when the matching message or event arrives. The bar and the
 * entries on the player card are the ways in.
 */
#include "kite/module/corps_module/recruiting.h"

#include "kite/kit/parts/press_unless.h"
#include "kite/kit/screen/player_card.h"
#include "kite/manager/chat/chat_manager.h"
#include "kite/manager/chat/share_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/data_window.h"
#include "kite/module/member_windows.h"
#include "kite/module/sheet_window.h"

// How a corps finds members: applications and invitations.
namespace kite {

// Neither type carries data; the type alone tells open() which window is meant.
struct TeamApplyMod {};
struct TeamInviteMod {};

namespace {

using namespace engine;
using look::ButtonKind;

const ListStyle listStyle{.gap = 8, .padding = 14};

// Someone who isn't in the member list can't be removed, nor can a member whom the player doesn't
// outrank.
bool mayRemove(std::int64_t roleId) {
  const auto* member = team().members.findMember(roleId);
  return member && outranks(role().junTuanPos, member->corpsPost);
}

// The button is made with an empty action, because pressUnless receives the real one along with
// the check that may refuse it. The callback keeps only the id, as the row can outlast the
// candidate it was drawn from.
NodeRef candidateRow(const RecommendedPlayer& candidate) {
  const auto invite = [id = candidate.player.roleId] { team().joining.reqInviteMemberReq(id, ""); };
  return personRow(
      personOf(candidate.player),
      {pressUnless(corpsMemberWindows().whyFull, rowButton("member_invite", {}), invite)});
}

NodeRef inviteAllBar() {
  const auto whyNot = [] {
    // An empty string means that the press may go ahead. A full corps is reported before the
    // pause, since waiting wouldn't help there.
    if (const std::string why = corpsMemberWindows().whyFull(); !why.empty()) return why;
    const auto pause = team().joining.getCdTime();
    return pause > 0 ? getLang("team_invite_all_wait", formatTime(pause)) : "";
  };
  return row({.padding = {14, 14, 14, 0}},
             {pressUnless(whyNot, wideButton("team_invite_all", {}, ButtonKind::Blue),
                          [] { team().joining.inviteAll(); })});
}

const auto applications = sheetWindow<TeamApplyMod>(
    {.title = "team_applications",
     .content = [](auto&) { return corpsMemberWindows().applicationsSheet(); },
     .refreshOn = messages<EventName::APPLY_NUM>(),
     .opened = [](auto&) { team().members.reqCorpsApplyListReq(); }});

class TeamInviteModule final : public InviteModule {
 public:
  TeamInviteModule() : InviteModule(corpsMemberWindows()) { setTitle(getLang("member_invite")); }

 private:
  std::vector<Tab> getTabs() override {
    // The number in the request selects the list: 0 for recommended players, 1 for former members.
    // It must match the list that the tab's page reads.
    return {{.label = "team_recommended",
             .page = listPage([] { return team().joining.getTeamInviteList(); }, candidateRow,
                              "team_nobody_to_invite", listStyle, inviteAllBar),
             .chosen = [] { team().joining.reqGetRecommendListReq(0); }},
            {.label = "team_former_members",
             .page = listPage([] { return team().joining.getTeamBackList(); }, candidateRow,
                              "team_nobody_to_invite"),
             .chosen = [] { team().joining.reqGetRecommendListReq(1); }}};
  }
  void registerAll() override {
    // The base class's listeners must be kept, since this override replaces its method.
    InviteModule::registerAll();
    refreshOn<GetRecommendListRsp>();
    // Whoever has just joined needs no invitation anymore.
    on<CorpsInfoRsp>([] {
      // Asks for both lists, because the new member may stand in either.
      for (const auto list : {0, 1}) team().joining.reqGetRecommendListReq(list);
    });
  }
};
const ModuleRow<TeamInviteModule, TeamInviteMod> invitations;

const MembersOnly<TeamApplyMod, TeamInviteMod> membersOnly;

// Shown only to officers, and only on the card of a player without a corps.
const PlayerCardEntry inviteEntry{
    {.name = "team_invite_to_corps",
     .order = 40,
     .pressed = [](auto& card) { corpsMemberWindows().inviteOne(card.info.id, ""); },
     .shown = [](auto& card) { return TeamManager::isTeamOfficial() && card.info.corpsId == 0; }}};
const PlayerCardEntry corpsEntry{
    {.name = "team_view_corps",
     .order = 41,
     .pressed = [](auto& card) { team().joining.reqCorpsDetailReq(card.info.corpsId); },
     .shown = [](auto& card) { return card.info.corpsId != 0; }}};

}  // namespace

// Null for anyone but officers. The badge is read when the bar is built, so a new number needs a
// new bar.
NodeRef recruitingBar() {
  if (!TeamManager::isTeamOfficial()) return nullptr;
  auto applications = wideButton("team_applications", [] { open(TeamApplyMod{}); });
  applications->setBadge(team().members.getShownApplyNum());
  return row(
      {.gap = 12, .padding = {14, 14, 14, 0}},
      {wideButton("member_invite", [] { open(TeamInviteMod{}); }, ButtonKind::Blue), applications});
}

// One table serves the whole run of the program. That works because its functions capture nothing
// and read the team's state when called, so a change of corps or level needs no new table.
const MemberWindows& corpsMemberWindows() {
  static const MemberWindows windows{
      .apply = [](auto corpsId) { team().joining.reqCorpsApplyJoinReq(corpsId); },
      .look = [](auto corpsId) { team().joining.reqCorpsDetailReq(corpsId); },
      .applicants =
          [] {
            // Converts the applicants to the general person type, so that the shared windows
            // needn't know how a corps stores them.
            std::vector<PersonInfo> people;
            for (const auto& one : team().members.getApplyList()) people.push_back(personOf(one));
            return people;
          },
      .answer =
          [](auto roleId, bool accepted) {
            team().members.reqCorpsProcessApplyReq(roleId,
                                                   accepted ? AcceptApplicant : RefuseApplicant);
          },
      .whyFull =
          [] {
            // The corps is full as soon as the count reaches the limit for its level: with a limit
            // of 30, 29 members give an empty string and 30 give the error.
            const auto limit = memberLimit(team().getTeamLevel());
            return corpsRecord().curMemberNum < limit ? "" : "error_22406";
          },
      .limits =
          [] {
            const auto& corps = corpsRecord();
            return EntryLimits{corps.joinType == JoinByApproval, corps.lvLimit, corps.powerLimit};
          },
      .setLimits =
          [](auto& limits) {
            // The request carries the announcements along with the limits, so both are sent back
            // as they stand; leaving them empty here would send blank ones.
            team().reqCorpsSettingReq({limits.needsApproval ? JoinByApproval : JoinFreely,
                                       limits.level, limits.power, corpsRecord().announceInner,
                                       corpsRecord().annouceOuter});
          },
      .limitsApplications = true,
      .invite = [](auto roleId,
                   auto& comment) { team().joining.reqInviteMemberReq(roleId, comment); },
      .mayRemove = mayRemove,
      .remove = [](auto roleId) { team().members.reqCorpsKickoutReq(roleId); }};
  return windows;
}

}  // namespace kite
