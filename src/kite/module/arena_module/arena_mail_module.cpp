/*
 * Shows a window that lists battle reports, with counts and bulk actions beneath the list. The
 * read type in the opening data selects one report store, and the player's list, the unread count
 * and the two bulk requests go through it; the top-ten list comes from ArenaManager instead. The
 * server answers registered for refresh rebuild the page and its foot, and choosing a tab rebuilds
 * the foot alone. A tapped row opens the report's detail if the store has it and otherwise
 * requests it.
 */
#include "kite/event/arena/arena.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/arena/arena_manager.h"
#include "kite/message/arena/fair_play.h"
#include "kite/module/data_window.h"
#include "look/widgets/item.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;
using namespace GameDef;

// An empty attacker name means that the player was the attacker, so `attacked` speaks of the
// player, not of the defender. In the player's own view that side's name is replaced, and COLOR_2
// marks the player's success: an attack with result 1, or a defence with another result. The other
// view keeps both names and COLOR_5.
std::string descriptionOf(const ArenaReportBrief& brief, ReportView view) {
  auto attacker = subColorStr(brief.atkerName), defender = subColorStr(brief.defName);
  const bool attacked = brief.atkerName.empty(), attackerWon = brief.result == 1;
  Color outcome = COLOR_5;
  if (view == ARENA_REPORT_TYPE_1) {
    (attacked ? attacker : defender) = getLang(attacked ? "arena_1035" : "arena_you");
    outcome = attacked == attackerWon ? COLOR_2 : COLOR_6;
  }
  return getLang("arena_1026", attacker, defender,
                 colored(getLang(attackerWon ? "mail_1036" : "mail_1037"), outcome));
}

// The reports of the arena in two tabs, or those of fair play in one.
class ArenaEMailModule final : public TabUIModule {
 public:
  ArenaEMailModule() { setTitle(getLang("arena_1004")); }

 private:
  std::int32_t readType() const { return loadData<ArenaEMailMod>().readType; }
  ArenaReports& reports() const { return arenaReportsOf(readType()); }
  // Tab indices start at 1, so 2 is the top-ten tab. For fair play that tab is not built, and the
  // own list is the only one.
  bool showsOwnList() { return tabs().getSelectedIndex() != 2; }

  std::vector<Tab> getTabs() override {
    const auto tab = [this](const char* label, ReportView view, auto briefs) {
      const auto row = [=, this](const ArenaReportBrief& brief) { return reportRow(brief, view); };
      return Tab{.label = label,
                 .page = listPage(briefs, row, "arena_no_reports"),
                 .chosen = [this] { showFoot(); }};
    };
    std::vector all{tab("arena_1005", ARENA_REPORT_TYPE_1, [this] { return reports().list(); })};
    if (readType() != FairPlayReport)
      all.push_back(tab("arena_1006", ARENA_REPORT_TYPE_2,
                        [] { return the<ArenaManager>().getTopTenReportList(); }));
    return all;
  }

  NodeRef initUI() override {
    return grow(column({.across = Align::Fill}, {grow(TabUIModule::initUI()), _foot}));
  }
  void registerAll() override {
    refreshOn<ArenaReadReportRsp, ArenaReportRsp, ArenaDelReportRsp, FairPlayReportRsp>();
  }
  void doRefresh() override {
    TabUIModule::doRefresh();
    showFoot();
  }

  NodeRef reportRow(const ArenaReportBrief& brief, ReportView view) {
    const bool isUnread = brief.readStatus == 0, attacked = brief.atkerName.empty();
    auto icon = look::item(isUnread ? 5 : 1, attacked ? "crossed-swords" : "shield");
    const auto time = timeFormat(getLang("activity_1568"), double(brief.challengeTime));
    return infoRow({.left = icon,
                    .title = descriptionOf(brief, view),
                    .text = getLang("mail_fight_titleText") + "   " + time,
                    .isNew = isUnread && view == ARENA_REPORT_TYPE_1,
                    .tapped = [this, view, id = brief.id] {
                      // The row keeps the id and looks the detail up at the tap, since the store
                      // may have received it after the row was built.
                      const auto* detail = reports().getReportDetail(id);
                      detail ? open(ArenaReportMod{view, *detail, readType()})
                             : reports().reqRead(id);
                    }});
  }

  // An id of 0 asks for all reports of the store. The type is copied into the question, so a later
  // yes goes to the store that was listed when the button was made.
  NodeRef forAll(const char* label, look::ButtonKind kind, const char* alert, const char* question,
                 void (ArenaReports::*send)(std::int64_t)) {
    const auto askFirst = [=, type = readType()] {
      ask({.name = alert,
           .text = getLang(question),
           .yes = [=] { (arenaReportsOf(type).*send)(0); },
           .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
    };
    auto button = wideButton(label, askFirst, kind);
    button->setGray(reports().list().empty());
    return button;
  }

  void showFoot() {
    const bool isOwn = showsOwnList();
    const auto& listed = isOwn ? reports().list() : the<ArenaManager>().getTopTenReportList();
    auto counts = getLang("mail_totalMail_count", listed.size());
    if (isOwn) counts += "    " + getLang("mail_unreadMail_count", reports().unread());
    _foot->removeChildren();
    _foot->add(
        row({.padding = {18, 8}}, {make<Label>(counts, look::bodyText()), space(),
                                   make<Label>(getLang("arena_1030"), look::quietText(16))}));
    // The bulk requests act on the player's own store, so they are left out below the top-ten
    // list.
    if (!isOwn) return;
    _foot->add(look::bottomBar(
        {forAll("mail_btnLabel_remove", look::ButtonKind::Red, "ArenaEMailModule:removeAllEMail",
                "mail_removeAll_mail_tips", &ArenaReports::reqDelete),
         forAll("mail_btnLabel_ignore", look::ButtonKind::Blue, "ArenaEMailModule:doIgnore",
                "mail_huLueAll_mail_tips", &ArenaReports::reqRead)}));
  }

  const BoxRef _foot = column({.across = Align::Fill}, {});
};
const ModuleRow<ArenaEMailModule, ArenaEMailMod> table;

}  // namespace
}  // namespace kite
