#pragma once
#include "kite/manager/corps/corps_area.h"

namespace kite {

// The members of the player's corps with their posts, and those who apply to it.
class CorpsMembers final : public CorpsArea {
 public:
  using Members = std::vector<CorpsMember>;

  const Members& getMemberList() const { return _session->members.rows(); }
  Members getMemberListNotMe() const;
  Members getWeekGongXianList() const;
  Members getMemberCanyuList() const;  // by the wars that each has fought in
  const CorpsMember* findMember(std::int64_t roleId) const {
    return _session->members.find(roleId);
  }
  const CorpsMember* getMemberInfo() const { return findMember(_session->lastChanged); }
  int getFuTuanNum() const;  // deputies
  int getLeaderNum() const;
  static void sortByPower(Members& members);
  static void sortByGongXian(Members& members);

  void reqCorpsMemberListReq() { request(CorpsMemberListReq{}); }
  void reqCorpsKickoutReq(std::int64_t roleId);
  void reqCorpsAppointReq(std::int64_t roleId, std::int32_t post, std::int32_t isLeader);
  void reqCorpsLeaderSettingReq(std::int64_t roleId, std::int32_t isLeader);
  void reqCorpsDemiseChiefReq(std::int64_t roleId);
  void reqCorpsImpeachChiefReq() { request(CorpsImpeachChiefReq{}); }

  const std::vector<CorpsApplicant>& getApplyList() const { return _session->applicants.rows(); }
  int getApplyNum() const { return _session->applyNum; }
  int getShownApplyNum() const;  // only officials are shown applications
  void reqCorpsApplyListReq() { request(CorpsApplyListReq{}); }
  void reqCorpsProcessApplyReq(std::int64_t roleId, CorpsVerdict verdict);  // role id 0: all
  void updateApplyJoinList();

 private:
  struct Session {
    KeyedList<CorpsMember> members{{.key = &CorpsMember::roleId}};
    // Names of members who are being removed: the new list may come before the confirmation.
    std::map<std::int64_t, std::string> removed;
    std::int64_t lastChanged = 0;
    KeyedList<CorpsApplicant> applicants{{.key = &CorpsApplicant::roleId}};
    int applyNum = 0;
  };
  void registerArea() override;
  void left() override { updateApplyJoinList(); }
  void rspLeaderSetting(CorpsLeaderSettingRsp& answer);
  void rspDemiseChief(CorpsDemiseChiefRsp& answer);
  void rspProcessApply(CorpsProcessApplyRsp& answer);

  PerLogin<Session> _session{this};
};

}  // namespace kite
