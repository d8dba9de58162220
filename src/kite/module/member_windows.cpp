#include "kite/module/member_windows.h"

#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/text/lexicon.h"
#include "kite/manager/corps/team_manager.h"
#include "look/widgets/check_box.h"
#include "look/widgets/edit_field.h"

namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

bool isNumber(const look::EditField& field) {
  return std::ranges::all_of(field.value(), [](char c) { return c >= '0' && c <= '9'; });
}

std::int64_t numberIn(const look::EditField& field) {
  return std::max<std::int64_t>(std::atoll(field.value().c_str()), 0);
}

Ref<look::EditField> numberField(const char* name, std::int64_t value, std::size_t digits) {
  auto field =
      look::editField({.hint = getLang("member_no_limit"), .width = 240, .longest = digits});
  field->setName(name);
  if (value > 0) field->setValue(std::to_string(value));
  return field;
}

class InvitePage final : public BasePage {
 public:
  explicit InvitePage(const MemberWindows& windows) : _windows(windows) {}

 private:
  NodeRef initUI() override {
    const auto find = [this] {
      if (_name->value().empty()) return the<TipsWordManager>().showKey("member_name_hint");
      _asked = true;
      the<TeamManager>().joining.reqGetRoleInfobyNameReq(_name->value());
    };
    return grow(section(
        {note(getLang("member_invite_text")), _name, _comment, dialogButton("member_invite", find)},
        14));
  }

  void registerAll() override {
    on<GetRoleInfobyNameRsp>([this](auto& found) {
      if (!std::exchange(_asked, false)) return;
      if (found.info.roleId == 0) return the<TipsWordManager>().showKey("team_1230");
      _windows.inviteOne(found.info.roleId, checkSensitiveWord(_comment->value()));
    });
  }

  const MemberWindows& _windows;
  bool _asked = false;
  const Ref<look::EditField> _name =
      look::editField({.hint = getLang("member_name_hint"), .longest = 12});
  const Ref<look::EditField> _comment = look::editField(
      {.hint = getLang("member_comment_hint"), .height = 110, .wraps = true, .longest = 60});
};

}  // namespace

NodeRef MemberWindows::groupRow(const GroupLine& group) const {
  const auto id = group.id;
  Ref<look::Button> join;
  if (group.canApply) {
    const char* label = group.applied       ? "member_applied"
                        : group.joinsAtOnce ? "member_join"
                                            : "member_apply";
    join = look::button(
        getLang(label), [this, id] { apply(id); },
        {.kind = group.joinsAtOnce ? ButtonKind::Green : ButtonKind::Yellow, .width = 116});
    join->setGray(group.applied);
  }
  auto line =
      look::listRow({group.picture,
                     grow(column({.gap = 5, .across = Lie::Start},
                                 {make<Label>(group.name, look::bodyText(look::type::rowTitle)),
                                  make<Label>(group.text, look::quietText(16))})),
                     join});
  onTap(*line, [this, id] { look(id); });
  return line;
}

NodeRef MemberWindows::applicationsSheet() const {
  const auto verdict = [this](const char* label, std::int64_t id, bool accepted, float width) {
    return look::button(getLang(label), [=, this] { answer(id, accepted); },
                        {.kind = accepted ? ButtonKind::Green : ButtonKind::Red, .width = width});
  };
  auto list = make<List<PersonInfo>>(ListStyle{.gap = 8}, [=](const PersonInfo& person) {
    return personRow(person, {verdict("member_refuse", person.id, false, 92),
                              verdict("member_accept", person.id, true, 92)});
  });
  list->setPlaceholder(make<Label>(getLang("member_no_applicants"), look::quietText()));
  list->show(applicants());
  const auto all = row({.gap = 12}, {verdict("member_refuse_all", 0, false, 240),
                                     verdict("member_accept_all", 0, true, 240)});
  const float height = std::clamp(float(list->count()), 1.5f, 5.f) * (look::measure::row + 8);
  return sheet({column({.across = Lie::Fill, .height = height}, {grow(list)}),
                list->count() > 0 ? all : nullptr});
}

NodeRef MemberWindows::limitsSheet() const {
  const EntryLimits now = limits();
  const auto approval = look::checkBox(getLang("member_needs_approval"), now.needsApproval);
  const auto level = numberField("leastLevel", now.level, 3);
  const auto power = numberField("leastPower", now.power, 10);
  const auto line = [](const char* label, NodeRef field) {
    return row({grow(make<Label>(getLang(label), look::bodyText())), std::move(field)});
  };
  const auto save = [=, this] {
    if (!isNumber(*level)) return the<TipsWordManager>().showKey("team_1106");
    if (!isNumber(*power)) return the<TipsWordManager>().showKey("team_1107");
    setLimits({approval->on(), std::int32_t(numberIn(*level)), numberIn(*power)});
  };
  return sheet({row({.along = Lie::Start}, {approval}), line("member_least_level", level),
                line("member_least_power", power), dialogButton("member_save", save)});
}

std::unique_ptr<BasePage> MemberWindows::invitePage() const {
  return std::make_unique<InvitePage>(*this);
}

void MemberWindows::inviteOne(std::int64_t roleId, const std::string& comment) const {
  auto& pause = the<TeamManager>().joining;
  if (pause.getInviteCdTime() > 0)
    return the<TipsWordManager>().showKey("team_1242", pause.getInviteCdTime());
  pause.checkInviteCdTime();
  invite(roleId, comment);
}

void MemberWindows::askToRemove(const PersonInfo& member) const {
  ask({.name = "MemberWindows:remove",
       .text = getLang("member_remove_ask", member.name),
       .still = [this, id = member.id] { return mayRemove(id); },
       .yes = [this, id = member.id] { remove(id); }});
}

}  // namespace kite
