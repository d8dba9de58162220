#pragma once
#include "kite/kit/parts/people.h"
#include "kite/kit/screen/base_page.h"

namespace kite {

// A group in a list of those that can be joined.
struct GroupLine {
  std::int64_t id = 0;
  std::string name, text;
  engine::NodeRef picture = {};
  bool applied = false;
  bool joinsAtOnce = false;
  bool canApply = true;
};

// Who may join a group. A limit of 0 is none.
struct EntryLimits {
  bool needsApproval = false;
  std::int32_t level = 0;
  std::int64_t power = 0;
};

// The windows that every group of players needs, be it a corps or a squad. A feature fills in how
// its own group is read and changed, keeps the result for good, and puts the pieces into its
// modules.
struct MemberWindows {
  std::function<void(std::int64_t groupId)> apply, look;
  std::function<std::vector<PersonInfo>()> applicants;
  std::function<void(std::int64_t roleId, bool accepted)> answer;  // role id 0: every applicant
  std::function<EntryLimits()> limits;
  std::function<void(const EntryLimits&)> setLimits;
  std::function<void(std::int64_t roleId, const std::string& comment)> invite;
  std::function<bool(std::int64_t roleId)> mayRemove;
  std::function<void(std::int64_t roleId)> remove;

  engine::NodeRef groupRow(const GroupLine& group) const;
  engine::NodeRef applicationsSheet() const;
  engine::NodeRef limitsSheet() const;
  // Invites a player by name, at most once in 30 seconds.
  std::unique_ptr<BasePage> invitePage() const;
  void inviteOne(std::int64_t roleId, const std::string& comment) const;
  void askToRemove(const PersonInfo& member) const;
};

}  // namespace kite
