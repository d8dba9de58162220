/*
 * The mailbox: one tab for reports of battles and scouting, one for mails. Both pages share
 * BoxPage, which shows a choice of boxes, the list of the chosen one and a bar of buttons, and
 * asks the page for records and buttons at each refresh. The pages keep no records of their own
 * but read them from the manager. Rows of either kind pass through Entry, so they look alike. The
 * window asks the server for both lists when it loads, and refreshes when answers come.
 */
#include "engine/sprite.h"
#include "kite/event/service/mail.h"
#include "kite/kit/names.h"
#include "kite/kit/parts/people.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/main_icon.h"
#include "kite/kit/text/typed_text.h"
#include "kite/manager/service/mail_manager.h"
#include "kite/module/data_window.h"
#include "kite/module/world_module/map_kinds.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;

MailManager& mail() { return the<MailManager>(); }
Reports& reports() { return mail().reports; }

// The row of a report or a mail. Players write its texts, so they are drawn as they stand.
struct Entry {
  NodeRef icon;
  std::string title, text;
  Color color = COLOR_1;
  std::int64_t time = 0;
  bool isUnread = false;
  const char* sign = nullptr;  // an icon below the time
  std::function<void()> tapped;
};

NodeRef entryRow(Entry entry) {
  // The style is taken by value, so the limit to one line holds for this label only.
  const auto oneLine = [](const std::string& text, TextStyle style) {
    style.lines = 1;
    return make<Label>(nl2Str(text), style);
  };
  auto words = column({.gap = 6, .across = Align::Start},
                      {oneLine(entry.title, look::bodyText(look::type::rowTitle, entry.color)),
                       oneLine(entry.text, look::quietText())});
  auto right = column({.gap = 6, .across = Align::End},
                      {make<Label>(formatTimeToStr(double(entry.time)), look::quietText(15)),
                       entry.sign ? brassIcon(entry.sign, 30) : nullptr});
  // An unread entry shows it twice, by the dot on its icon and by the kind of its row.
  auto whole =
      look::listRow({withDot(entry.icon, entry.isUnread), grow(words), right},
                    entry.isUnread ? look::picture::RowKind::New : look::picture::RowKind::Normal);
  onTap(*whole, std::move(entry.tapped));
  return whole;
}

NodeRef reportRow(const ReportBrief& brief) {
  // A report that is neither scouting nor attack is treated as a defense.
  const bool isScouting = brief.type == ScoutReport, attacked = brief.type == AttackReport;
  // Only 1 is a victory; every other result counts as a defeat. An attack with result 1 gets
  // crossed swords and COLOR_2, with result 0 the same icon and COLOR_6. For scouting the result
  // plays no part.
  const bool hasWon = brief.result == 1;
  const char* titleKey = isScouting ? "mail_scout_report"
                         : attacked ? (hasWon ? "mail_attack_won" : "mail_attack_lost")
                                    : (hasWon ? "mail_defense_won" : "mail_defense_lost");
  const auto other = getLang("mail_report_place", nameOf(brief.otherId, brief.otherName),
                             getLang("codeWord_132", brief.otherLv), tileText(brief.pos));
  return entryRow({.icon = look::item(isScouting ? 3
                                      : hasWon   ? 2
                                                 : 6,
                                      isScouting ? "binoculars"
                                      : attacked ? "crossed-swords"
                                                 : "shield"),
                   .title = getLang(titleKey),
                   .text = other,
                   .color = isScouting ? COLOR_1
                            : hasWon   ? COLOR_2
                                       : COLOR_6,
                   .time = brief.sendTime,
                   .isUnread = brief.read == 0,
                   .sign = brief.collected == 1 ? "round-star" : nullptr,
                   .tapped = [id = brief.id] { reports().reqGetReportDetailInfo(id); }});
}

NodeRef mailRow(const MailRecord& record) {
  const bool isPersonal = record.oppsiteId != 0;
  // Only a sent mail gets the words for a receiver; otherwise the name stands alone, as that of
  // the sender.
  const auto other =
      record.type == MailSent ? getLang("mail_to", record.oppsiteName) : record.oppsiteName;
  // Unread and uncollected are separate states: a mail that was read keeps its present until the
  // attachments are taken.
  return entryRow(
      {.icon = isPersonal ? playerHead({record.oppsiteHead}) : look::item(5, "envelope"),
       .title = record.title.empty() ? getLang("mail_no_title") : record.title,
       .text = other + ": " + record.contentBrief,
       .time = record.sendTime,
       .isUnread = record.state == 0,
       .sign = record.hasReward() ? "present" : nullptr,
       .tapped = [id = record.id] { mail().reqReadEMail(OneMail, id); }});
}

// One of several lists, chosen above it, with buttons below.
template <class Record>
class BoxPage : public BasePage {
 protected:
  BoxPage(std::vector<std::string> names, NodeRef (*rowOf)(const Record&), const char* noneKey)
      : _list(make<List<Record>>(ListStyle{.gap = 8, .padding = 14}, rowOf)) {
    _list->setPlaceholder(make<Label>(getLang(noneKey), look::quietText()));
    // The pages pass keys, which are replaced by their texts before the tabs take them over.
    for (auto& name : names) name = getLang(name);
    _boxes = look::tabs(std::move(names), [this](int) { refresh(); }, {.height = 44});
  }
  // Counts from 1, as do the indexes handed to setSelectedIndex.
  int box() const { return _boxes->getSelectedIndex(); }
  virtual std::vector<Record> records() = 0;
  virtual Nodes buttons() = 0;
  static Ref<look::Button> button(const char* key, std::function<void()> pressed, bool isUseful,
                                  look::ButtonKind kind = look::ButtonKind::Blue) {
    auto made = wideButton(key, std::move(pressed), kind, 146);
    // A button without use stays in its place and turns gray, so the others do not shift.
    made->setGray(!isUseful);
    return made;
  }
  // Nothing is deleted before the player agrees: the request is sent only as the answer to the
  // question.
  static void askToClear(const char* question, std::function<void()> clear) {
    ask({.name = "MailMod:deleteRead", .text = getLang(question), .yes = clear});
  }

  Ref<look::Tabs> _boxes;

 private:
  NodeRef initUI() override {
    return grow(column({.across = Align::Fill},
                       {column({.padding = {14, 12, 14, 0}, .across = Align::Fill}, {_boxes}),
                        grow(_list), _foot}));
  }
  void doRefresh() override {
    _list->show(records());
    // The buttons are made anew each time, because their gray depends on the records. A page that
    // returns none gets no bar at all.
    _foot->removeChildren();
    if (auto shown = buttons(); !shown.empty()) _foot->add(look::bottomBar(std::move(shown)));
  }

  const Ref<List<Record>> _list;
  const BoxRef _foot = column({.across = Align::Fill}, {});
};

class ReportsPage final : public BoxPage<ReportBrief> {
 public:
  ReportsPage()
      : BoxPage({"mail_battles", "mail_scouting", "mail_saved"}, reportRow, "mail_no_reports") {
    // Opens the box that was looked at last. The manager remembers it, since the page itself does
    // not outlast the window.
    _boxes->setSelectedIndex(reports().getReportTabIndex());
  }

 private:
  std::vector<ReportBrief> records() override {
    // Reading the records also stores the chosen box. Every refresh comes through here, so a
    // change of box is remembered without a handler of its own.
    reports().setReportTabIndex(box());
    return box() == Reports::Collection ? reports().getAllCollectedInfo()
                                        : reports().getReportBriefInfo(box());
  }
  Nodes buttons() override {
    // Saved reports can be neither deleted nor marked as read all at once.
    if (box() == Reports::Collection) return {};
    // The number of a box is not the category that the requests expect, so it is translated here.
    const auto category = box() == Reports::Scouting ? ScoutReports : BattleReports;
    const auto briefs = records();
    // Saved reports do not count as deletable. This test only decides whether the button is gray;
    // the request itself names no single report, just 0 and the category.
    const auto canGo = [](auto& brief) { return brief.read == 1 && brief.collected == 0; };
    return {button(
                "mail_delete_read",
                [=] {
                  askToClear("mail_delete_read_question",
                             [=] { reports().reqDeleteReport(0, category); });
                },
                std::ranges::any_of(briefs, canGo)),
            button(
                "mail_read_all", [=] { reports().reqToSetAllReadReport(category); },
                std::ranges::count(briefs, 0, &ReportBrief::read) > 0)};
  }
};

class MailsPage final : public BoxPage<MailRecord> {
 public:
  MailsPage() : BoxPage({"mail_inbox", "mail_sent"}, mailRow, "mail_no_mail") {
    // Always begins with the inbox, unlike the reports, which return to their last box.
    _boxes->setSelectedIndex(1);
  }

 private:
  std::vector<MailRecord> records() override {
    return box() == 1 ? mail().getReciveEMailInfo() : mail().getSendEMailInfo();
  }
  Nodes buttons() override {
    // A mail that was read but still holds attachments does not count. If the box has no others,
    // the button for deleting is gray.
    const auto canGo = [](auto& record) { return record.state == 1 && !record.hasReward(); };
    const bool isInbox = box() == 1;
    // The scope says which box is cleared, and the id is 0 because no single mail is meant.
    const auto clear = [scope = isInbox ? AllMail : AllSentMail] {
      mail().reqDeleteMail(0, scope);
    };
    const auto* question = isInbox ? "mail_delete_read_question" : "mail_delete_sent_question";
    // Only deleting depends on the box on display. The tests for reading all and collecting all
    // look at the received mails even while the sent ones are shown.
    return {button(
                isInbox ? "mail_delete_read" : "mail_delete_sent",
                [=] { askToClear(question, clear); }, std::ranges::any_of(records(), canGo)),
            button(
                "mail_read_all", [] { mail().reqReadEMail(AllMail); }, mail().getUnreadMails() > 0),
            button(
                "mail_write", [] { open(WriteEMailMod{}); }, true),
            button(
                "mail_collect_all", [] { mail().reqGetAllAttachmentReq(); },
                std::ranges::any_of(mail().getReciveEMailInfo(), &MailRecord::hasReward),
                look::ButtonKind::Green)};
  }
};

class MailModule final : public TabUIModule {
 public:
  MailModule() { setTitle(getLang("mail_title")); }

 private:
  std::vector<Tab> getTabs() override {
    return {{"mail_reports", [] { return std::make_unique<ReportsPage>(); }},
            {"mail_messages", [] { return std::make_unique<MailsPage>(); }}};
  }
  int firstTab() const override {
    // An index of 0 means that the caller has no wish, as tabs count from 1.
    if (const auto index = loadData<MailMod>().index) return index;
    // Reports come first: the mails open only if getReportWDnum gives 0 and there are unread
    // mails. With 0 and 3 the result is 2, with 2 and 3 it is 1, and with nothing new it is 1 too.
    return reports().getReportWDnum() == 0 && mail().getUnreadMails() > 0 ? 2 : 1;
  }
  void registerAll() override {
    // Answers for both pages are listed here. One that changes a list but is missing would leave
    // the old rows on display until the next refresh.
    refreshOn<ReportBriefRsp, ReportBriefNotify, ReportFightInfoRsp, ReportScoutInfoRsp,
              ReportReadAllRsp, ReportCollectRsp, ReportDeleteRsp, MailInfoRsp, MailInfoNotify,
              MailDelNotify, ReadMailRsp, DelMailRsp, GetMailRewardRsp, GetAllAttachmentRsp>();
  }
  void doLoad() override {
    TabUIModule::doLoad();
    // Until the answers arrive, the pages show what the manager already has; ReportBriefRsp and
    // MailInfoRsp then refresh them.
    reports().reqReportBriefReq();
    mail().reqGetMailInfo();
  }
};
const ModuleRow<MailModule, MailMod> table;
const MainEntry<MailMod> entry{{.name = "mail_title", .icon = "envelope", .order = 6}};

}  // namespace
}  // namespace kite
