#include "kite/kit/screen/player_card.h"
#include "kite/manager/chat/chat_manager.h"
#include "kite/manager/chat/share_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/data_window.h"
#include "kite/module/member_windows.h"
#include "kite/module/rank_board.h"
#include "kite/module/sheet_window.h"

namespace kite {

// What an official can do with one member.
struct TeamManageMod {
  std::int64_t roleId = 0;
};
struct TeamApplyMod {};
struct TeamInviteMod {};

namespace {

using namespace engine;
using namespace GameDef;
using look::ButtonKind;

bool isSelf(const CorpsMember& member) { return member.roleId == the<RoleManager>().getRoleId(); }

bool mayRemove(std::int64_t roleId) {
  const auto* member = team().members.findMember(roleId);
  return member && outranks(role().junTuanPos, member->corpsPost);
}

std::vector<CorpsMember> membersByPost() {
  auto members = team().members.getMemberList();
  CorpsMembers::sortByPower(members);
  std::ranges::stable_sort(members, {}, &CorpsMember::corpsPost);
  return members;
}

void askToImpeach() {
  ask({.name = "TeamMemberModule:impeach", .text = getLang("team_impeach_ask"), .yes = [] {
         team().members.reqCorpsImpeachChiefReq();
       }});
}

NodeRef memberRow(const CorpsMember& member) {
  NodeRef action;
  if (member.corpsPost == CORPS_POS_1 && member.awaySeconds >= impeachAfterSeconds) {
    action = rowButton("team_impeach", askToImpeach, ButtonKind::Red);
  } else if (TeamManager::isChief() || mayRemove(member.roleId)) {
    action = rowButton(
        "team_manage", [id = member.roleId] { open(TeamManageMod{id}); }, ButtonKind::Blue);
  }
  return personRow(personOf(member), {action});
}

NodeRef officialsBar() {
  if (!TeamManager::isTeamOfficial()) return nullptr;
  auto applications = wideButton("team_applications", [] { open(TeamApplyMod{}); });
  applications->setBadge(team().members.getShownApplyNum());
  return row({.gap = 12, .padding = {14, 14, 14, 0}},
             {wideButton(
                  "member_invite", [] { open(TeamInviteMod{}); }, ButtonKind::Blue),
              applications});
}

RankView ranking(const char* score, std::vector<CorpsMember> members,
                 std::int64_t (*scoreOf)(const CorpsMember&)) {
  std::vector<RankLine> lines;
  for (const auto& member : members)
    lines.push_back({std::int32_t(lines.size()) + 1,
                     member.name,
                     member.roleId,
                     {postName(member.corpsPost), grouped(scoreOf(member))}});
  return {.columns = {{"team_post", 110}, {score, 150}},
          .lines = rankLines(lines, std::identity())};
}

NodeRef manageSheet(const TeamManageMod& mod) {
  const auto* found = team().members.findMember(mod.roleId);
  if (!found || !TeamManager::isTeamOfficial()) return nullptr;
  const CorpsMember member = *found;
  Nodes actions;
  const auto offer = [&](const char* key, ButtonKind kind, std::function<void()> act) {
    const auto press = [act = std::move(act)] {
      act();
      closeModule<TeamManageMod>();
    };
    actions.push_back(wideButton(key, press, kind));
  };
  const auto id = member.roleId;
  if (TeamManager::isChief() && !isSelf(member)) {
    const bool isDeputy = member.corpsPost == CORPS_POS_2;
    offer(isDeputy ? "team_demote" : "team_make_deputy", ButtonKind::Yellow, [=] {
      if (!isDeputy && team().members.getFuTuanNum() >= mostDeputies)
        return the<TipsWordManager>().showKey("error_22411");
      team().members.reqCorpsAppointReq(id, isDeputy ? CORPS_POS_3 : CORPS_POS_2, member.isLeader);
    });
    offer("team_hand_over", ButtonKind::Blue, [=] {
      ask({.name = "TeamMemberModule:handOver",
           .text = getLang("team_hand_over_ask", member.name),
           .still = TeamManager::isChief,
           .yes = [id] { team().members.reqCorpsDemiseChiefReq(id); },
           .lock = true});
    });
  }
  if (TeamManager::isChief()) {
    offer(member.isLeader ? "team_unmark" : "team_mark", ButtonKind::Blue,
          [=] { team().members.reqCorpsLeaderSettingReq(id, !member.isLeader); });
  }
  if (mayRemove(id))
    offer("member_remove", ButtonKind::Red,
          [=] { corpsMemberWindows().askToRemove(personOf(member)); });
  return sheet({personRow(personOf(member)), inColumns(std::move(actions), 2)});
}

NodeRef candidateRow(const RecommendedPlayer& candidate) {
  const auto invite = [id = candidate.player.roleId] { team().joining.reqInviteMemberReq(id, ""); };
  return personRow(personOf(candidate.player), {rowButton("member_invite", invite)});
}

// The empty field stands for the usual words of a recruitment.
void recruitInWorldChat() {
  const auto& corps = corpsRecord();
  ShareManager::send({GameDef::SHARE_TYPE_21,
                      {corps.corpsName, "", role().junTuanId, role().jueSeMing, role().touXiang,
                       corps.lvLimit, corps.powerLimit}},
                     {WorldTab});
}

NodeRef inviteAllBar() {
  const auto inviteAll = [] {
    auto& joining = team().joining;
    if (joining.getCdTime() > 0)
      return the<TipsWordManager>().showKey("team_invite_all_wait",
                                            formatTime(joining.getCdTime()));
    joining.checkCdTime();
    joining.reqInviteMemberReq(0, "");
    recruitInWorldChat();
  };
  return row({.padding = {14, 14, 14, 0}},
             {wideButton("team_invite_all", inviteAll, ButtonKind::Blue)});
}

const ListStyle listStyle{.gap = 8, .padding = 14};
const auto askMembers = [] { team().members.reqCorpsMemberListReq(); };

const auto members = dataWindow<TeamMemberMod>(
    {.title = "team_members",
     .tabs = {{.label = "team_members",
               .page = listPage(membersByPost, memberRow, "", listStyle, officialsBar),
               .chosen = askMembers,
               .badge = [] { return team().members.getShownApplyNum(); }},
              {.label = "team_weekly",
               .page = rankPage([] {
                 return ranking("team_contribution", team().members.getWeekGongXianList(),
                                [](auto& one) { return one.gongXian; });
               }),
               .chosen = askMembers},
              {.label = "team_war_record",
               .page = rankPage([] {
                 return ranking("team_wars", team().members.getMemberCanyuList(),
                                [](auto& one) { return one.joinTotal.value; });
               }),
               .chosen = askMembers}},
     .refreshOn = messages<CorpsMemberListRsp, CorpsAppointRsp, CorpsLeaderSettingRsp,
                           CorpsDemiseChiefRsp, CorpsKickoutRsp, EventName::APPLY_NUM>()},
    {.number = 48});

const auto manage = sheetWindow<TeamManageMod>(
    {.title = "team_manage", .content = manageSheet, .refreshOn = messages<CorpsMemberListRsp>()});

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
    InviteModule::registerAll();
    refreshOn<GetRecommendListRsp>();
  }
};
const ModuleRow<TeamInviteModule, TeamInviteMod> invitations;

const MembersOnly<TeamMemberMod, TeamManageMod, TeamApplyMod, TeamInviteMod> membersOnly;
const CorpsEntry<TeamMemberMod> entry{
    {"team_members", "ocean rays officer", 10, [] { return team().members.getShownApplyNum(); }}};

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

const MemberWindows& corpsMemberWindows() {
  static const MemberWindows windows{
      .apply = [](auto corpsId) { team().joining.reqCorpsApplyJoinReq(corpsId); },
      .look = [](auto corpsId) { team().joining.reqCorpsDetailReq(corpsId); },
      .applicants =
          [] {
            std::vector<PersonInfo> people;
            for (const auto& one : team().members.getApplyList()) people.push_back(personOf(one));
            return people;
          },
      .answer =
          [](auto roleId, bool accepted) {
            team().members.reqCorpsProcessApplyReq(roleId,
                                                   accepted ? AcceptApplicant : RefuseApplicant);
          },
      .limits =
          [] {
            const auto& corps = corpsRecord();
            return EntryLimits{corps.joinType == JoinByApproval, corps.lvLimit, corps.powerLimit};
          },
      .setLimits =
          [](auto& limits) {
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
