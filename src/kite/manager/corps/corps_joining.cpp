/*
 * Leads a player into a corps: searching, founding, applying and being invited, plus inviting
 * others from within. The corps lists and recommended players live in the session, whereas
 * invitations wait in a queue of which one is shown at a time. Opening the main screen, a new
 * invitation or the closing of the last one moves the queue on. Joining by any way that opens the
 * corps screen first closes the search windows, and leaving a corps resets the lists for a new
 * search.
 */
#include "kite/manager/corps/corps_joining.h"

#include "kite/event/chat/chat.h"
#include "kite/event/event_name.h"
#include "kite/event/main/main.h"
#include "kite/event/role/role.h"
#include "kite/event/service/task.h"
#include "kite/game/open_requests.h"
#include "kite/kit/screen/visits.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/activity/greetings.h"
#include "kite/manager/chat/share_manager.h"
#include "kite/manager/corps/team_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/activity/ids.h"
#include "kite/rule/chat/chat.h"

namespace kite {
namespace {

// By rising state with 0 last, and the strongest first within a state.
template <class Row>
void sortByState(std::vector<Row>& rows, std::int32_t Row::* state) {
  // False sorts before true, so states 0, 2, 1 come out as 1, 2, 0. The powers are swapped between
  // the two sides to put the higher one first.
  std::ranges::stable_sort(rows, [state](const Row& a, const Row& b) {
    return std::tuple(a.*state == 0, a.*state, b.power) <
           std::tuple(b.*state == 0, b.*state, a.power);
  });
}

// Each flag is written anew, so a row loses its mark when the server no longer lists the
// application.
void markApplied(std::vector<CorpsSummary>& rows, const std::vector<std::int64_t>& all) {
  for (auto& row : rows) row.isSend = std::ranges::count(all, row.corpsId) > 0;
}

void addApplied(std::vector<CorpsSummary>& rows, std::int64_t corpsId) {
  for (auto& row : rows)
    if (row.corpsId == corpsId) row.isSend = true;
}

// The empty field stands for the usual words of a recruitment.
void recruitInWorldChat() {
  // The corps may be gone by the time the answer to the invitation arrives.
  const auto* corps = the<TeamManager>().getMyTeamInfo();
  if (!corps) return;
  ShareManager::send({GameDef::SHARE_TYPE_21,
                      {corps->corpsName, "", role().junTuanId, role().jueSeMing, role().touXiang,
                       corps->lvLimit, corps->powerLimit}},
                     {WorldTab});
}

void endSearch() {
  closeModule<TeamInfoMod>();
  closeModule<CreateTeamMod>();
}

void enterCorps() {
  endSearch();
  open(TeamMod{});
}

}  // namespace

void CorpsJoining::registerAll() {
  const auto showCard =
      ifStillWanted([](auto& answer) { open(TeamInfoMod{answer.corpsDetail}, Reopen::Yes); });
  on<CorpsListRsp>(&CorpsJoining::rspCorpsList);
  on<CorpsDetailRsp>(showCard);
  on<CorpsSearchRsp>(showCard);
  on<CorpsCreateRsp>(tip("team_1080"), enterCorps);
  on<CorpsApplyJoinRsp>(&CorpsJoining::rspApplyJoin);
  // The corps screen opens only if the player was still in the search window. As it may have to
  // wait for a free screen, membership is tested again just before it opens.
  on<CorpsApplyPassedNotify>([](auto& joined) {
    showTip("team_accepted", joined.corpsName);
    if (!isOpen<CreateTeamMod>()) return;
    endSearch();
    openWhenFree(typeName<TeamMod>(), [] {
      if (the<RoleManager>().isInGroup()) open(TeamMod{});
    });
  });
  on<ApplyInviteRsp>(enterCorps, tip("team_1228"));
  // A corps with an unread invitation is not queued twice. The player's corps at this moment is
  // stored along, so showNextInvitation can tell later whether it has changed.
  on<CorpsInviteNotify>([this](auto& invitation) {
    closeModule<TeamHelpMod>();  // the invitation needs no application
    const auto unread = _invitations.all();
    if (std::ranges::count(unread, invitation.corpsId, &CorpsInviteNotify::corpsId) > 0) return;
    invitation.ownCorps = the<RoleManager>().getGroupId();
    _invitations.add(invitation);
    showNextInvitation();
  });
  on<EventName::Modulable_Unloaded>([this](auto& closed) {
    if (closed.moduleName != typeName<TeamInvitedMod>()) return;
    // The invitation stays first in the queue, to be shown again once the main screen loads.
    if (!the<Net>().isConnected()) return;  // a lost connection closes it as well
    _invitations.dropFirst();
    showNextInvitation();
  });
  on<EventName::Modulable_Loaded>([this](auto& opened) {
    if (opened.moduleName == typeName<MainMod>()) showNextInvitation();
  });
  // Whoever is busy with something else still has the line in the chat.
  on<EventName::GOTO_TEAMHELP>([](auto& offer) {
    // The membership test stands inside the callback because the player may join a corps while the
    // window waits for its turn.
    if (!isMainScreenFree()) return;
    openWhenFree(typeName<TeamHelpMod>(), [offer] {
      if (!the<RoleManager>().isInGroup())
        open(TeamHelpMod{offer.corpsId, offer.head, offer.playerName, offer.corpsName, offer.text});
    });
  });
  on<InviteMemberRsp>(tip("world_invite_success"), [this] {
    // Reading and clearing the flag in one step lets one invitation to all give one line in the
    // world chat; answers to single invitations end here.
    if (!std::exchange(_session->isInvitingAll, false)) return;
    checkCdTime();
    recruitInWorldChat();
  });
  // A refused request gets no such answer, and a flag left standing would make the next single
  // invitation count as one to all.
  on<EventName::REQUEST_REFUSED>([this] { _session->isInvitingAll = false; });
  on<GetRecommendListRsp>([this](auto& list) {
    auto& players = list.memberType == 1 ? _session->back : _session->invite;
    players = list.recommenList;
    sortByState(players, &RecommendedPlayer::corpsActState);
  });
  on<EventName::CORPS_LEFT>(&CorpsJoining::leave);
  // An invitation from before would come into view when the player leaves the new corps.
  on<EventName::TEAM_CHANGE>([this] {
    // The event is ignored for a player who is now without a corps. The queue is emptied before
    // the window closes, since closing it runs the handler above, which would otherwise bring up
    // the next invitation.
    if (!the<RoleManager>().isInGroup()) return;
    _invitations.clear();
    closeModule<TeamInvitedMod>();
  });
}

// An invitation is valid while the player has no corps or is still in the one held when it came.
// One received without a corps (0) is dropped if the player is now in corps 7.
void CorpsJoining::showNextInvitation() {
  openWhenFree(typeName<TeamInvitedMod>(), [this] {
    const auto corps = the<RoleManager>().getGroupId();
    for (const auto& invitation : _invitations.all()) {
      if (corps == 0 || corps == invitation.ownCorps) return open(TeamInvitedMod{invitation});
      _invitations.dropFirst();  // the player has joined another corps since
    }
  });
}

// The lists are emptied before the requests, as the page asked for is derived from what is held.
void CorpsJoining::leave() {
  cleanTeamListInfo();
  _session->recommended.clear();
  if (isOpen<CreateTeamMod>()) {  // the player is choosing the next corps there
    reqCorpsListReq();
    reqCorpsListReq(RecommendedCorps);
  }
  _session->longPause = {};
}

// The recommended list is always fetched as page 1, while the full list continues with its next
// page.
void CorpsJoining::reqCorpsListReq(CorpsListType type) {
  request(CorpsListReq{type == RecommendedCorps ? 1 : _session->all.nextPage(), type});
}

// Recommendations replace the old ones and are sorted here; pages of the full list keep the order
// of the server. The applications concern both lists, so both are marked whichever was answered.
void CorpsJoining::rspCorpsList(CorpsListRsp& list) {
  if (list.reqType == RecommendedCorps) {
    _session->recommended = list.corpsList;
    sortByState(_session->recommended, &CorpsSummary::actState);
  } else {
    _session->all.onPage(list.page, list.corpsList);
  }
  markApplied(_session->recommended, list.applyList);
  markApplied(_session->all.held(), list.applyList);
}

void CorpsJoining::checkOpenTeamMod(std::int64_t corpsId) {
  if (the<RoleManager>().isInGroup()) return showTip("team_1150");
  reqCorpsDetailReq(corpsId);
}

void CorpsJoining::reqCorpsCreateReq(const CorpsCreateReq& corps) {
  requestOnce<CorpsCreateRsp>(corps);
}

void CorpsJoining::reqCorpsApplyJoinReq(std::int64_t corpsId) {
  requestOnce<CorpsApplyJoinRsp>(CorpsApplyJoinReq{corpsId}, corpsId);
}

// Any result other than Joined is treated as an application that now waits, and the corps is
// marked in both lists without fetching them again.
void CorpsJoining::rspApplyJoin(CorpsApplyJoinRsp& answer) {
  if (answer.result == CorpsApplyJoinRsp::Joined) {
    showTip("team_1076");
    return enterCorps();
  }
  showTip("team_1110");
  addApplied(_session->all.held(), answer.corpsId);
  addApplied(_session->recommended, answer.corpsId);
}

void CorpsJoining::reqCorpsExitAndApplyReq(std::int64_t corpsId) {
  requestOnce<CorpsExitAndApplyRsp>(CorpsExitAndApplyReq{corpsId});
}

void CorpsJoining::checkJoinTeamGift() const {
  const auto* gift = the<ActivityManager>().getActIconInfo(GameDef::ACTIVITY_JOINTEAM_ID);
  if (gift && gift->num > 0) open(JoinTeamMod{});
}

void CorpsJoining::reqInviteMemberReq(std::int64_t roleId, std::string comment) {
  request(InviteMemberReq{roleId, std::move(comment)});
}

// The flag takes the result of requestOnce, so it does not stay set when no request went out.
void CorpsJoining::inviteAll() {
  _session->isInvitingAll = requestOnce<InviteMemberRsp>(InviteMemberReq{});
}

// A pause that is still running is left alone: with 20 seconds left, a start with 60 changes
// nothing.
void CorpsJoining::start(Countdown& pause, int seconds) {
  if (pause.left() <= 0) pause = Countdown{seconds};
}

// The index has no group field, so all countries are found under key 0, in the order of paixu.
std::vector<const GuoJiaCfg*> CorpsJoining::getGuoJiaCfg() {
  static TableIndex<GuoJiaCfg> inOrder{{.order = &GuoJiaCfg::paixu}};
  return inOrder[0];
}

CorpsJoining::Summaries CorpsJoining::getTeamListArray() const { return _session->all.rows(); }

void CorpsJoining::cleanTeamListInfo() { _session->all.clear(); }

}  // namespace kite
