/*
 * Builds the windows about members that several kinds of group can share: rows of groups,
 * applications, entry limits, removal and invitations. What differs from group to group comes from
 * the members of MemberWindows, such as limits, whyFull and mayRemove, and the nodes made here
 * hold on to that object, so it must outlive them. InviteModule looks a player up by name while
 * the name is being typed, and _searches and _isAsked match the answers with what stands in the
 * field.
 */
#include "kite/module/member_windows.h"

#include "kite/game/answers.h"
#include "kite/kit/parts/inputs.h"
#include "kite/kit/parts/press_unless.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/text/lexicon.h"
#include "kite/kit/text/typed_text.h"
#include "kite/manager/corps/team_manager.h"
#include "look/widgets/check_box.h"
#include "look/widgets/edit_field.h"

namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

// The form that says how players join, and whom the group takes.
class LimitsForm final : public Box {
 public:
  // setApproval comes after the two limits are shown, because it may empty them again: a group
  // that doesn't limit applications has no limits while approval is needed.
  explicit LimitsForm(const MemberWindows& windows)
      : Box(Flow::Column, {.gap = 14, .across = Align::Fill}, {}), _windows(windows) {
    const EntryLimits now = windows.limits();
    _level.show(now.level);
    _power.show(now.power);
    setApproval(now.needsApproval);
    for (auto& part : std::initializer_list<NodeRef>{
             look::sectionHead(getLang("armyWar_81")), row({.along = Align::Start}, {_byApproval}),
             row({.along = Align::Start}, {_atOnce}), look::sectionHead(getLang("armyWar_82")),
             _level.line(), _power.line(), dialogButton("member_save", [this] { save(); })})
      add(part);
  }

 private:
  // A limit counts while its box is ticked.
  struct Limit {
    Ref<look::CheckBox> box;
    Ref<look::EditField> field;
    const char *none, *unreadable;  // the tips

    // Zero stands for no limit, both here and in value(): the box is unticked and the field is
    // left empty, so that its hint shows.
    void show(std::int64_t value) {
      box->setOn(value > 0);
      field->setValue(value > 0 ? std::to_string(value) : "");
    }
    NodeRef line() const { return row({grow(row({.along = Align::Start}, {box})), field}); }
    // None, and a tip, when it can't be saved.
    std::optional<std::int64_t> value() const {
      // An unticked box gives 0 whatever the field says. A ticked one needs digits alone: "30"
      // gives 30, while an empty field and "-5" each bring their own tip and no value.
      if (!box->on()) return 0;
      const auto& text = field->value();
      const bool isNumber = std::ranges::all_of(text, [](char c) { return c >= '0' && c <= '9'; });
      if (!text.empty() && isNumber) return std::atoll(text.c_str());
      showTip(text.empty() ? none : unreadable);
      return {};
    }
  };

  Limit limit(const char* label, const char* name, std::size_t digits, const char* none,
              const char* unreadable) {
    Limit made{
        look::checkBox(getLang(label)),
        look::editField({.hint = getLang("member_no_limit"), .width = 240, .longest = digits}),
        none, unreadable};
    made.field->setName(name);
    // Typing ticks the box and emptying the field unticks it. If the group can't limit
    // applications, setting a limit also switches to joining at once. The handler refers to the
    // box and the field themselves and not to made, which is gone after the return.
    made.field->onEvent([this, &box = *made.box, &field = *made.field](Edit::Event event) {
      if (event != Edit::Event::Changed) return;
      box.setOn(!field.value().empty());
      if (box.on() && !_windows.limitsApplications) setApproval(false);
    });
    return made;
  }

  // Keeps exactly one of the two boxes ticked. Choosing approval clears both limits in a group
  // that doesn't limit applications; in the other cases the limits stay as they are.
  void setApproval(bool isNeeded) {
    _byApproval->setOn(isNeeded);
    _atOnce->setOn(!isNeeded);
    if (!isNeeded || _windows.limitsApplications) return;
    _level.show(0);
    _power.show(0);
  }

  void save() {
    const auto level = _level.value();
    // The power is read only if the level could be, so a form with two mistakes shows one tip at a
    // time. The level field takes 5 digits at the longest, at most 99999, so the cast to 32 bits
    // loses nothing.
    const auto power = level ? _power.value() : std::nullopt;
    if (power) _windows.setLimits({_byApproval->on(), std::int32_t(*level), *power});
  }

  const MemberWindows& _windows;
  // The state passed in is ignored: a tap on the box that is already ticked ticks it again, so the
  // pair can't end up with neither chosen.
  const Ref<look::CheckBox> _byApproval =
      look::checkBox(getLang("team_1011"), true, [this](bool) { setApproval(true); });
  const Ref<look::CheckBox> _atOnce =
      look::checkBox(getLang("team_1012"), false, [this](bool) { setApproval(false); });
  Limit _level = limit("member_least_level", "leastLevel", 5, "team_1104", "team_1106");
  Limit _power = limit("member_least_power", "leastPower", 14, "team_1105", "team_1107");
};

}  // namespace

NodeRef MemberWindows::groupRow(const GroupLine& group) const {
  // The id is copied for the taps, since the group is only a reference that may be gone by then.
  const auto id = group.id;
  Ref<look::Button> join;
  if (group.canApply) {
    // An application already made comes before the way of joining, so such a group shows a grey
    // "team_1143" even if it lets players in at once.
    const char* label = group.applied       ? "team_1143"
                        : group.joinsAtOnce ? "member_join"
                                            : "team_1008";
    join = look::button(
        getLang(label), [this, id] { apply(id); },
        {.kind = group.joinsAtOnce ? ButtonKind::Green : ButtonKind::Yellow, .width = 116});
    join->setGray(group.applied);
  }
  auto line =
      look::listRow({group.picture,
                     grow(column({.gap = 5, .across = Align::Start},
                                 {make<Label>(group.name, look::bodyText(look::type::rowTitle)),
                                  make<Label>(group.text, look::quietText(16))})),
                     join});
  onTap(*line, [this, id] { look(id); });
  return line;
}

NodeRef MemberWindows::applicationsSheet() const {
  // Serves single applicants and the buttons for all, which pass 0 as the id. Accepting is held
  // back while whyFull gives a reason; refusing needs no room and has no such check.
  const auto verdict = [this](const char* label, std::int64_t id, bool accepted, float width) {
    const auto tapped = [=, this] { answer(id, accepted); };
    auto button =
        look::button(getLang(label), tapped,
                     {.kind = accepted ? ButtonKind::Green : ButtonKind::Red, .width = width});
    return accepted ? pressUnless(whyFull, std::move(button), tapped) : button;
  };
  auto list = make<List<PersonInfo>>(ListStyle{.gap = 8}, [=](const PersonInfo& person) {
    return personRow(person, {verdict("member_refuse", person.id, false, 104),
                              verdict("member_accept", person.id, true, 104)});
  });
  list->setPlaceholder(make<Label>(getLang("member_no_applicants"), look::quietText()));
  list->show(applicants());
  const auto all = row({.gap = 12}, {verdict("team_1060", 0, false, 240),
                                     verdict("member_accept_all", 0, true, 240)});
  // The count is right only after list->show(). The height follows it between limits: no
  // applicants get 1.5 rows, which leaves room for the placeholder, 3 get 3, and 12 get 5 and
  // scroll.
  const float height = std::clamp(float(list->count()), 1.5f, 5.f) * (look::measure::row + 8);
  return sheet({column({.across = Align::Fill, .height = height}, {grow(list)}),
                list->count() > 0 ? all : nullptr});
}

NodeRef MemberWindows::limitsSheet() const { return sheet({make<LimitsForm>(*this)}); }

// Both obstacles, a full group and a pause that is still running, end in a tip before
// checkInviteCdTime is called or anything is sent.
void MemberWindows::inviteOne(std::int64_t roleId, const std::string& comment) const {
  if (const auto why = whyFull(); !why.empty()) return showTip(why);
  auto& pause = the<TeamManager>().joining;
  if (pause.getInviteCdTime() > 0) return showTip("team_1242", pause.getInviteCdTime());
  pause.checkInviteCdTime();
  invite(roleId, comment);
}

// The question holds the id and not the member, whose reference may be gone when the player
// answers. It gets mayRemove as a test of its own, so the right to remove isn't settled once and
// for all when the question opens.
void MemberWindows::askToRemove(const PersonInfo& member) const {
  ask({.name = "MemberWindows:remove",
       .text = getLang(removeQuestion, member.name),
       .still = [this, id = member.id] { return mayRemove(id); },
       .yes = [this, id = member.id] { remove(id); }});
}

InviteModule::InviteModule(const MemberWindows& windows)
    : _windows(windows),
      _about(make<Label>("", look::quietText(16))),
      _name(look::editField(
          {.hint = getLang("member_name_hint"), .longest = 12, .enter = [this] { invite(); }})),
      _comment(wordsField(
          {.hint = getLang("member_comment_hint"), .longest = 60, .enter = [this] { invite(); }})) {
}

NodeRef InviteModule::initUI() {
  _name->onEvent([this](Edit::Event event) {
    if (event == Edit::Event::Changed) find();
  });
  auto button = wideButton("member_invite", [this] { invite(); });
  button->setName("invite");
  return column(
      {.across = Align::Fill},
      {row({.padding = {14, 14, 14, 6}},
           {grow(look::panel(
               {.gap = 12, .padding = 14, .across = Align::Fill},
               {row({.gap = 14},
                    {_head, grow(column({.gap = 8, .across = Align::Fill},
                                        {row({.gap = 10},
                                             {make<Label>(getLang("team_1214"), look::bodyText()),
                                              grow(_name)}),
                                         _comment, row({.along = Align::Start}, {_about})}))}),
                row({.gap = 12}, {button, otherWay()})}))}),
       grow(TabUIModule::initUI())});
}

// The name must be emptied before show({}), which reads it: with a name left over and no search
// running, it would put up the text for a search that found nobody.
void InviteModule::doLoad() {
  TabUIModule::doLoad();
  _name->setValue("");
  _comment->setValue("");
  _searches = 0;
  _isAsked = false;
  show({});
}

void InviteModule::registerAll() {
  on<GetRoleInfobyNameRsp>(ifAskedHere([this](auto& found) {
    const auto& info = found.info;
    // Counted down before show(), which reads the number. After typing "A", "An", "Ann" three
    // answers are due: the first two are dropped because their names differ from "Ann", and the
    // last is taken without comparing, so that it can also say that nobody was found.
    _searches = std::max(_searches - 1, 0);
    if (_searches > 0 && info.name != name()) return;  // the answer to what stood there before
    show({.id = info.roleId,
          .name = info.name,
          .looks = info.looks,
          .level = info.lv,
          .text = getLang("team_power_line", formatNumber(double(info.power)))});
    // An invitation asked for during the search goes out now. If further answers are still due,
    // invite() sets the wish again and waits on.
    if (std::exchange(_isAsked, false)) invite();
  }));
}

std::string InviteModule::name() const { return std::string(trimmed(_name->value())); }

// Every change of the name asks who has it.
void InviteModule::find() {
  // A changed name cancels an invitation that was waiting, so it can't go to a player other than
  // the one meant. The search is counted before show({}), or the text would say for a moment that
  // nobody was found.
  _isAsked = false;
  if (!name().empty()) ++_searches;
  show({});
  if (name().empty()) return;
  the<TeamManager>().joining.reqGetRoleInfobyNameReq(name());
}

void InviteModule::show(const PersonInfo& player) {
  constexpr float side = 104;
  _player = player;
  _head->removeChildren();
  _head->add(player.id == 0 ? look::item(1, "character", "", side)
                            : playerHead(player.looks, side, player.id));
  // With a player it shows level and power. Without one it shows the general text as long as the
  // name is empty or an answer is due, and "team_1230" once the search has ended without a result.
  _about->setText(player.id != 0 ? getLang("people_level", player.level) + "   " + player.text
                  : name().empty() || _searches > 0 ? getLang("member_invite_text")
                                                    : getLang("team_1230"));
}

void InviteModule::invite() {
  if (name().empty()) return showTip("team_1223");
  // While answers are due, _player may not belong to the name in the field, so the wish is only
  // noted and the handler of the answer calls this again. With none due it goes on at once, and an
  // id of 0 means that nobody was found.
  _isAsked = _searches > 0;
  if (_isAsked) return;
  if (_player.id == 0) return showTip("team_1230");
  _windows.inviteOne(_player.id, checkSensitiveWord(_comment->value()));
}

}  // namespace kite
