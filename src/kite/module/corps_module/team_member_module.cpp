/*
 * Lists the corps' members by post, by weekly contribution and by wars joined, and opens a sheet
 * of actions on one of them. The three tabs send the same member list request when chosen and
 * differ in the list they read back from team().members. The sheet gets no more than a role id and
 * finds the member itself, so a new member list rebuilds it from present data.
 */
#include "kite/manager/role/role_manager.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/corps_module/recruiting.h"
#include "kite/module/data_window.h"
#include "kite/module/member_windows.h"
#include "kite/module/rank_board.h"
#include "kite/module/sheet_window.h"

namespace kite {

// What an official can do with one member.
struct TeamManageMod {
  std::int64_t roleId = 0;
};
namespace {

using namespace engine;
using namespace GameDef;
using look::ButtonKind;

bool isSelf(const CorpsMember& member) { return member.roleId == the<RoleManager>().getRoleId(); }

// Sorting by power first and then stably by post leaves each post's members in order of power.
// Swapping the two sorts, or using an unstable second one, would lose that. The work is done on a
// copy, so the manager's own list keeps its order.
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
  // Impeachment is tested first and doesn't depend on the viewer's post, so for a long absent
  // holder of CORPS_POS_1 it replaces the manage button. An absence of exactly impeachAfterSeconds
  // already counts.
  if (member.corpsPost == CORPS_POS_1 && member.awaySeconds >= impeachAfterSeconds) {
    action = rowButton("team_impeach", askToImpeach, ButtonKind::Red);
  } else if (TeamManager::isChief() || corpsMemberWindows().mayRemove(member.roleId)) {
    action = rowButton(
        "team_manage", [id = member.roleId] { open(TeamManageMod{id}); }, ButtonKind::Blue);
  }
  return personRow(personOf(member), {action});
}

// Places follow the order in which the members arrive, so the list must come sorted by the same
// score. A score of 0 or less gets place 0 but still takes up a line: scores 50, 20, 0 give places
// 1, 2, 0.
RankView ranking(const char* score, std::vector<CorpsMember> members,
                 std::int64_t (*scoreOf)(const CorpsMember&)) {
  std::vector<RankLine> lines;
  for (const auto& member : members)
    lines.push_back({scoreOf(member) > 0 ? std::int32_t(lines.size()) + 1 : 0,
                     member.name,
                     member.roleId,
                     {postName(member.corpsPost), grouped(scoreOf(member))}});
  return {.columns = {{"team_post", 110}, {score, 150}},
          .lines = rankLines(lines, std::identity())};
}

NodeRef manageSheet(const TeamManageMod& mod) {
  const auto* found = team().members.findMember(mod.roleId);
  // The member may have left, or the player lost the post, since the sheet was opened, so both are
  // checked on every build.
  if (!found || !TeamManager::isTeamOfficial()) return nullptr;
  // The buttons act later, when a new list may have replaced the one that found points into, so
  // they work from this copy.
  const CorpsMember member = *found;
  Nodes actions;
  // Adds a button that runs its action and then closes the sheet. The sheet closes even when the
  // action showed a tip or merely opened a question.
  const auto offer = [&](const char* key, ButtonKind kind, std::function<void()> act) {
    const auto press = [act = std::move(act)] {
      act();
      closeModule<TeamManageMod>();
    };
    actions.push_back(wideButton(key, press, kind));
  };
  const auto id = member.roleId;
  // Chiefs can't change their own post or hand the corps to themselves, but the mark below is open
  // to them on their own row too.
  if (TeamManager::isChief() && !isSelf(member)) {
    const bool isDeputy = member.corpsPost == CORPS_POS_2;
    // The number of deputies is checked at the press, not when the sheet is built, and only for a
    // promotion. The isLeader mark is sent along as it stands, so a change of post doesn't alter
    // it.
    offer(isDeputy ? "team_demote" : "team_make_deputy", ButtonKind::Yellow, [=] {
      if (!isDeputy && team().members.getFuTuanNum() >= mostDeputies) return showTip("error_22411");
      team().members.reqCorpsAppointReq(id, isDeputy ? CORPS_POS_3 : CORPS_POS_2, member.isLeader);
    });
    offer("team_hand_over", ButtonKind::Blue, [=] {
      // The chief's post may pass to someone else while the question is open, hence the isChief
      // condition.
      ask({.name = "TeamMemberModule:handOver",
           .text = getLang("team_hand_over_ask", member.name),
           .still = TeamManager::isChief,
           .yes = [id] { team().members.reqCorpsDemiseChiefReq(id); }});
    });
  }
  if (TeamManager::isChief()) {
    offer(member.isLeader ? "team_unmark" : "team_mark", ButtonKind::Blue,
          [=] { team().members.reqCorpsLeaderSettingReq(id, !member.isLeader); });
  }
  // This is the test memberRow uses, so an official who isn't chief but may remove this member
  // finds this one button here.
  if (corpsMemberWindows().mayRemove(id))
    offer("member_remove", ButtonKind::Red,
          [=] { corpsMemberWindows().askToRemove(personOf(member)); });
  return sheet({personRow(personOf(member)), inColumns(std::move(actions), 2)});
}

const ListStyle listStyle{.gap = 8, .padding = 14};
const auto askMembers = [] { team().members.reqCorpsMemberListReq(); };

const auto members = dataWindow<TeamMemberMod>(
    {.title = "team_members",
     .tabs = {{.label = "team_members",
               .page = listPage(membersByPost, memberRow, "", listStyle, recruitingBar),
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

const MembersOnly<TeamMemberMod, TeamManageMod> membersOnly;
const CorpsEntry<TeamMemberMod> entry{
    {"team_members", "ocean rays officer", 10, [] { return team().members.getShownApplyNum(); }}};

}  // namespace
}  // namespace kite
