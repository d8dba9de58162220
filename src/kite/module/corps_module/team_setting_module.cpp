/*
 * Lists the commands open to a corps' officials and holds the forms behind them. Each command is
 * one entry in a table with its texts, the post it needs, the function it runs and a check that
 * can name a reason against it; commandRow turns an entry into a row. Most of the work ends in a
 * request through team(), after asking for a text or for gold. The notices and the joining limits
 * have small windows of their own that share one form class.
 */
#include "kite/game/answers.h"
#include "kite/kit/parts/press_unless.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/data_window.h"
#include "kite/module/member_windows.h"
#include "kite/module/sheet_window.h"
#include "kite/rule/bag/item.h"
#include "kite/rule/common.h"

namespace kite {

// Carries no data; the type alone tells open which window is meant.
struct TeamLimitsMod {};

namespace {

using namespace engine;

void rename() {
  askForText({"team_rename",
              "team_name_hint",
              "team_rename",
              longestCorpsName,
              [](auto& name) { team().reqCorpsChangeNameReq(name); },
              answeredBy<CorpsChangeNameRsp>([](auto& answer) { return answer.result == 0; }),
              corpsRecord().corpsName,
              {GameDef::ITEM_GOLD, commonCfg("corpsRenameGold")}});
}

void setContact() {
  askForText({"team_contact", "team_contact_hint", "member_save", longestCorpsContact,
              [](auto& contact) { team().reqCorpsSetWeChatReq(contact); },
              answeredBy<CorpsSetWeChatRsp>(), corpsRecord().weChat});
}

// What is begun for one corps isn't meant for the next.
std::string ownCorps() { return std::to_string(role().junTuanId); }

void writeMail() {
  // The level is checked before the text is asked for, so nobody writes a mail that they can't
  // send yet.
  const auto limit = the<RoleManager>().checkChatOrMail(LevelLimit::CorpsMail);
  if (!limit.allowed) return showTip("common_needLevel", limit.level);
  askForText({.title = "team_mail",
              .hint = "team_message_hint",
              .button = "team_send",
              .send = [](auto& content) { team().news.reqCorpsSendEMailReq(content); },
              .answer = answeredBy<CorpsSendEMailRsp>(),
              .draft = &draftOf("team_mail", ownCorps())});
}

// Calls reach only those who are online.
std::string whyNoCall() {
  // An empty list means that the members haven't arrived yet, so the call isn't held back. Once
  // they are known, someone other than the player must have awaySeconds of 0: a corps with the
  // player alone online gives "team_nobody_online".
  const bool isKnown = !team().members.getMemberList().empty();
  const bool isHeard =
      std::ranges::count(team().members.getMemberListNotMe(), 0, &CorpsMember::awaySeconds) > 0;
  return isKnown && !isHeard ? "team_nobody_online" : "";
}

void callToArms() {
  // The notice of a call carries the caller's name, and only one with the player's own name counts
  // as the answer. Another official's call arriving at the same time would otherwise be taken for
  // this one.
  askForText({.title = "team_call",
              .hint = "team_message_hint",
              .button = "team_send",
              .send = [](auto& words) { team().news.reqCorpsBuyCallupReq(words); },
              .answer = answeredBy<CorpsCallNotify>(
                  [](auto& call) { return call.name == role().jueSeMing; }),
              .price = {GameDef::ITEM_GOLD, commonCfg("corpsCallGold")},
              .refuses =
                  [](auto&) {
                    // The row was checked when it was pressed, but the last members may have gone
                    // offline while the player was writing, so it is checked again before gold is
                    // spent.
                    const auto reason = whyNoCall();
                    if (!reason.empty()) showTip(reason);
                    return !reason.empty();
                  },
              .draft = &draftOf("team_call", ownCorps())});
}

void moveToLeader() {
  spendGold("team_move_ask", commonCfg("corpsMoveGold"),
            [] { team().news.reqCorpsLeaderMigrateReq(); });
}

void askMembers() { team().members.reqCorpsMemberListReq(); }

// One row of the settings list. The actions are plain function pointers, so the lambdas put here
// can't capture anything and must read the corps' state when they run.
struct Command {
  const char *name, *text, *icon, *button;
  // The highest post number that may still use the command; smaller numbers rank higher.
  std::int32_t lowestPost;
  void (*run)();
  // An empty string means that nothing stands against the command, which is also the default.
  std::string (*whyNot)() = [] { return std::string(); };
};

std::string whyNoAlarm() {
  // A running pause is reported before the lack of listeners, and the two can hold at once.
  const auto pause = team().news.getAlarmCdTime();
  return pause > 0 ? getLang("error_16395", formatTime(pause)) : whyNoCall();
}

std::string whyNoMove() {
  // A player who is a leader has nobody to move to, so this comes before the question of whether
  // the corps has one at all.
  if (the<RoleManager>().getLeader()) return "team_move_self";
  return team().members.getLeaderNum() > 0 ? "" : "error_22430";
}

std::vector<Command> commands() {
  using namespace GameDef;
  std::vector<Command> all{
      {"team_limits", "team_limits_text", "checklist", "team_edit", CORPS_POS_2,
       [] { open(TeamLimitsMod{}); }},
      {"team_notices", "team_notices_text", "quill-ink", "team_edit", CORPS_POS_2,
       [] { open(TeamNoticeMod{}); }},
      {"team_contact", "team_contact_text", "smartphone", "team_edit", CORPS_POS_2, setContact},
      {"team_rename", "team_rename_text", "id-card", "team_edit", CORPS_POS_1, rename},
      {"team_mail", "team_mail_text", "envelope", "team_write", CORPS_POS_2, writeMail},
      {"team_call", "team_call_text", "bugle-call", "team_write", CORPS_POS_3, callToArms,
       whyNoCall},
      {"team_alarm", "team_alarm_text", "siren", "team_sound", CORPS_POS_3,
       [] { team().news.reqCorpsAlarmReq(); }, whyNoAlarm},
      {"team_move", "team_move_text", "flying-flag", "team_move_button", CORPS_POS_3, moveToLeader,
       whyNoMove}};
  return all;
}

NodeRef commandRow(const Command& command) {
  // A command marked CORPS_POS_2 is open to CORPS_POS_1 and CORPS_POS_2 and closed to CORPS_POS_3.
  // Closed commands keep their row, with a text in place of the button.
  const bool allowed = role().junTuanPos <= command.lowestPost;
  const char* only =
      command.lowestPost == GameDef::CORPS_POS_1 ? "team_chief_only" : "team_officials_only";
  return infoRow(
      {.left = look::item(3, command.icon),
       .title = getLang(command.name),
       .text = getLang(command.text),
       .right = allowed ? NodeRef(pressUnless(command.whyNot,
                                              rowButton(command.button, {}, look::ButtonKind::Blue),
                                              command.run))
                        : stack({.width = 132}, {richText(getLang(only))})});
}

NodeRef noticeSheet(const TeamNoticeMod&) {
  const auto inner = textField("team_notice_hint", corpsRecord().announceInner, longestCorpsNotice);
  const auto outer = textField("team_outer_hint", corpsRecord().annouceOuter, longestCorpsNotice);
  // A text that the player leaves alone may have been changed by another official meanwhile.
  const auto textOf = [](const look::EditField& field, const std::string& opened,
                         const std::string& present) {
    // If the sheet opened with "A" and the record now says "B", an untouched field sends "B",
    // while a field changed to "C" sends "C".
    const auto text = cleanText(field);
    return text == opened ? present : text;
  };
  // The texts for comparison are taken from the fields at opening and cleaned in the same way as
  // later, so the cleaning alone never looks like an edit. The record is read only at the press.
  const auto save = [=, innerText = cleanText(*inner), outerText = cleanText(*outer)] {
    const auto& corps = corpsRecord();
    // The request carries all the settings together, so the joining type and limits go along with
    // their present values and aren't changed by saving a notice.
    team().reqCorpsSettingReq({corps.joinType, corps.lvLimit, corps.powerLimit,
                               textOf(*inner, innerText, corps.announceInner),
                               textOf(*outer, outerText, corps.annouceOuter)});
  };
  return sheet({look::sectionHead(getLang("team_for_members")), inner,
                look::sectionHead(getLang("team_for_visitors")), outer,
                dialogButton("member_save", save)});
}

// A form that closes once its settings are saved.
template <NodeRef (*content)(), const char* title>
class SettingsForm final : public DialogModule {
  NodeRef initUI() override {
    setTitle(getLang(title));
    return content();
  }
  void registerAll() override {
    on<CorpsSettingRsp>(ifAskedHere([this] { close(); }));
  }
};

NodeRef notices() { return noticeSheet({}); }
NodeRef limits() { return corpsMemberWindows().limitsSheet(); }
// These are named arrays because a string literal can't be a template argument.
constexpr char noticesTitle[] = "team_notices", limitsTitle[] = "team_limits";

// The member list is asked for here because whyNoCall and whyNoMove judge by it. PlayerAttrNotify
// rebuilds the rows, which depend on the player's post.
const auto settings = dataWindow<TeamSettingMod>(
    {.title = "team_settings",
     .tabs = {{.page = listPage(commands, commandRow), .chosen = askMembers}},
     .refreshOn = messages<PlayerAttrNotify>()});
const ModuleRow<SettingsForm<notices, noticesTitle>, TeamNoticeMod> noticeRow;
const ModuleRow<SettingsForm<limits, limitsTitle>, TeamLimitsMod> limitsRow;
const MembersOnly<TeamSettingMod, TeamNoticeMod, TeamLimitsMod> membersOnly;

}  // namespace
}  // namespace kite
