#pragma once
#include "kite/kit/parts/people.h"
#include "kite/module/tab_ui_module.h"
#include "look/widgets/edit_field.h"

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
  std::function<std::string()> whyFull;  // the text key of why nobody else can join, if that is so
  std::function<EntryLimits()> limits;
  std::function<void(const EntryLimits&)> setLimits;
  bool limitsApplications = false;  // else the limits replace the approval
  std::function<void(std::int64_t roleId, const std::string& comment)> invite;
  std::function<bool(std::int64_t roleId)> mayRemove;
  std::function<void(std::int64_t roleId)> remove;
  const char* removeQuestion = "member_remove_ask";  // takes the name

  engine::NodeRef groupRow(const GroupLine& group) const;
  engine::NodeRef applicationsSheet() const;
  engine::NodeRef limitsSheet() const;
  // At most once in 30 seconds.
  void inviteOne(std::int64_t roleId, const std::string& comment) const;
  void askToRemove(const PersonInfo& member) const;
};

// The window from which players are invited: anybody by name, and below that the people of its
// tabs.
class InviteModule : public TabUIModule {
 protected:
  explicit InviteModule(const MemberWindows& windows);
  virtual engine::NodeRef otherWay() { return nullptr; }  // a button beside the one that invites
  engine::NodeRef initUI() override;
  void doLoad() override;
  void registerAll() override;

 private:
  std::string name() const;
  void find();
  void show(const PersonInfo& player);
  void invite();

  const MemberWindows& _windows;
  PersonInfo _player;     // the one with the typed name; id 0: nobody
  int _searches = 0;      // not answered yet
  bool _isAsked = false;  // to invite as soon as they are
  const engine::BoxRef _head = engine::row({}, {});
  const engine::Ref<engine::Label> _about;
  const engine::Ref<look::EditField> _name, _comment;
};

}  // namespace kite
