/*
 * Keeps the members and applicants of the corps in step with the server: the requests go out from
 * here, and the handlers bound in registerArea change the session's lists when answers come. Both
 * lists are keyed by role id. The sorted getters work on copies and leave the stored order alone.
 * The number of applicants is held apart from their list, so a change to that list has to be
 * followed by updateApplyJoinList, which renews the number and tells the windows.
 */
#include "kite/manager/corps/corps_members.h"

#include "kite/event/event_name.h"
#include "kite/manager/role/role_manager.h"
#include "kite/rule/corps/corps.h"

namespace kite {

using namespace GameDef;

void CorpsMembers::registerArea() {
  const auto announce = &CorpsMembers::updateApplyJoinList;
  on<CorpsMemberListRsp>(replace(_session->members, &CorpsMemberListRsp::memberList));
  on<CorpsAppointRsp>(patch(_session->members, &CorpsAppointRsp::roleId,
                            [this](auto& member, auto& answer) {
                              member.corpsPost = answer.corpsPost;
                              _session->lastChanged = member.roleId;
                            }),
                      tip("team_1102"));
  on<CorpsLeaderSettingRsp>(&CorpsMembers::rspLeaderSetting, tip("team_1102"));
  on<CorpsDemiseChiefRsp>(&CorpsMembers::rspDemiseChief, tip("team_1019"));
  on<CorpsKickoutRsp>(
      [this](auto& removal) {
        // Extracting the name uses it up, so a second confirmation for the same role shows no tip.
        // It does not depend on the member still being listed.
        if (const auto removed = _session->removed.extract(removal.roleId))
          showTip("corps_member_removed", removed.mapped());
      },
      erase(_session->members, &CorpsKickoutRsp::roleId));

  // announce comes last for each of these answers because it counts the rows that the step before
  // it leaves.
  on<CorpsApplyListRsp>(replace(_session->applicants, &CorpsApplyListRsp::applyList), announce);
  on<CorpsApplyNotify>(merge(_session->applicants, &CorpsApplyNotify::info), announce);
  on<CorpsProcessApplyRsp>(&CorpsMembers::rspProcessApply, announce);
}

CorpsMembers::Members CorpsMembers::getMemberListNotMe() const {
  const auto own = the<RoleManager>().getRoleId();
  return _session->members.view([own](auto& member) { return member.roleId != own; });
}

CorpsMembers::Members CorpsMembers::getWeekGongXianList() const {
  auto members = getMemberList();
  sortByGongXian(members);
  return members;
}

// The totals are added up in a copy, so calling this again does not count the same wars twice.
// With joinTotal.value at 0, wars joined 2 and 3 times give 5. Equal totals keep their order.
CorpsMembers::Members CorpsMembers::getMemberCanyuList() const {
  auto members = getMemberList();
  for (auto& member : members)
    for (const auto& [war, times] : member.joinWarTimesList) member.joinTotal.value += times;
  std::ranges::stable_sort(members, std::greater(), [](auto& one) { return one.joinTotal.value; });
  return members;
}

int CorpsMembers::getFuTuanNum() const {
  return int(std::ranges::count(getMemberList(), CORPS_POS_2, &CorpsMember::corpsPost));
}

int CorpsMembers::getLeaderNum() const {
  return int(std::ranges::count_if(getMemberList(), &CorpsMember::isLeader));
}

void CorpsMembers::sortByPower(Members& members) {
  std::ranges::stable_sort(members, std::greater(), &CorpsMember::power);
}

// Compares gongXian first and power only on a tie: 50 with power 10 comes before 40 with power
// 900.
void CorpsMembers::sortByGongXian(Members& members) {
  std::ranges::stable_sort(members, std::greater(),
                           [](auto& one) { return std::pair(one.gongXian, one.power); });
}

void CorpsMembers::reqCorpsKickoutReq(std::int64_t roleId) {
  // The name is noted before the request goes out, while the row still exists. For a role that is
  // not listed no name is kept, and the confirmation then shows no tip.
  if (const auto* member = _session->members.find(roleId)) _session->removed[roleId] = member->name;
  requestOnce<CorpsKickoutRsp>(CorpsKickoutReq{roleId}, roleId);
}

void CorpsMembers::reqCorpsAppointReq(std::int64_t roleId, std::int32_t post,
                                      std::int32_t isLeader) {
  request(CorpsAppointReq{roleId, post, isLeader});
}

void CorpsMembers::reqCorpsLeaderSettingReq(std::int64_t roleId, std::int32_t isLeader) {
  request(CorpsLeaderSettingReq{roleId, isLeader});
}

void CorpsMembers::reqCorpsDemiseChiefReq(std::int64_t roleId) {
  requestOnce<CorpsDemiseChiefRsp>(CorpsDemiseChiefReq{roleId});
}

// At most one member stays marked. All marks are cleared before the new one is set; the other way
// round would wipe it too. An unknown role returns early and leaves the old mark, and a
// leaderLabel of 0 leaves nobody marked.
void CorpsMembers::rspLeaderSetting(CorpsLeaderSettingRsp& answer) {
  auto& members = _session->members;
  auto* marked = members.find(answer.roleId);
  if (!marked) return;
  members.changeAll([](auto& member) { member.isLeader = 0; });
  marked->isLeader = answer.leaderLabel;
  _session->lastChanged = answer.roleId;
}

// Changes both posts in place instead of asking for the list again. Either step is skipped if its
// role is not listed.
void CorpsMembers::rspDemiseChief(CorpsDemiseChiefRsp& answer) {
  auto& members = _session->members;
  if (auto* chief = members.find(answer.roleId)) chief->corpsPost = CORPS_POS_1;
  if (auto* own = members.find(the<RoleManager>().getRoleId())) own->corpsPost = CORPS_POS_3;
  _session->applyNum = 0;
}

// The stored number is kept whatever the player's post is, and the post is checked at each call:
// with 3 applicants an official gets 3, others get 0.
int CorpsMembers::getShownApplyNum() const {
  return isCorpsOfficial(role().junTuanPos) ? _session->applyNum : 0;
}

void CorpsMembers::reqCorpsProcessApplyReq(std::int64_t roleId, CorpsVerdict verdict) {
  requestOnce<CorpsProcessApplyRsp>(CorpsProcessApplyReq{roleId, verdict}, roleId);
}

// A single applicant leaves the list whichever verdict came, and isPass only picks the tip. After
// all were accepted, the old rows stand until the requested list arrives.
void CorpsMembers::rspProcessApply(CorpsProcessApplyRsp& answer) {
  if (answer.roleId != 0) {
    _session->applicants.erase(answer.roleId);
    showTip(answer.isPass == AcceptApplicant ? "team_1094" : "team_1095");
  } else if (answer.isPass == RefuseApplicant) {
    _session->applicants.replace({});
    showTip("corps_all_declined");
  } else {
    reqCorpsApplyListReq();  // applicants for whom there was no room still wait
    showTip("corps_all_accepted");
  }
}

void CorpsMembers::updateApplyJoinList() {
  _session->applyNum = int(_session->applicants.size());
  dispatchEvent(EventName::TAB_MODULE_SET_UNREAD{"TeamMemberMod", 1, getShownApplyNum()});
  dispatchEvent(EventName::APPLY_NUM{getShownApplyNum()});
}

}  // namespace kite
