/*
 * Shows one battle report in full, with the actions that fit the viewer. Everything is drawn from
 * the ArenaReportMod that opened the window: a refresh empties the scrolled room and the foot,
 * then fills them again. The foot joins the owner's buttons, which depend on the view, with a
 * replay, which depends on the defender list. Deleting goes to the report store of the read type,
 * and the window closes on the answer, not on the player's yes.
 */
#include "engine/scroll.h"
#include "kite/event/arena/arena.h"
#include "kite/event/service/mail.h"
#include "kite/game/answers.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/arena/arena_reports.h"
#include "kite/manager/service/mail_manager.h"
#include "kite/module/arena_module/arena_share.h"
#include "kite/module/base_window.h"
#include "kite/module/mail_module/report_body.h"
#include "kite/module/share_chooser.h"
#include "kite/rule/role/ids.h"
#include "look/widgets/panel.h"

namespace kite {
namespace {

using namespace engine;
using look::ButtonKind;

// One report of the arena or of fair play. Those who fought it can delete and share it.
class ArenaReportModule final : public BaseWindow {
 public:
  ArenaReportModule() { setTitle(getLang("mail_fight_titleText")); }

 private:
  const ArenaReportMod& mod() const { return loadData<ArenaReportMod>(); }

  void registerAll() override {
    on<ArenaDelReportRsp>(ifAskedHere([this] { close(); }));
  }
  NodeRef initUI() override {
    return grow(column({.across = Align::Fill}, {grow(make<Scroll>(_room)), _foot}));
  }

  void doRefresh() override {
    _room->removeChildren();
    _foot->removeChildren();
    if (!mod().info) return;
    // Works on a copy, because the defender's name is replaced by the one that arenaNameOf gives.
    // Header, headline, body and buttons then agree on it.
    auto report = *mod().info;
    report.defName = arenaNameOf(report.defId, report.defName);
    _room->add(section({reportHeader(report, mod().openType), headline(report),
                        reportBody(report, mod().openType)}));

    auto buttons = mod().openType == GameDef::ARENA_REPORT_TYPE_1 ? ownersButtons(report) : Nodes();
    // Without a defender list there is no replay button. The request takes the id of the battle,
    // not that of the report.
    if (!report.defList.empty()) {
      const auto replay = [id = report.battleId] {
        the<MailManager>().reports.reqFightReportReq(id);
      };
      buttons.push_back(wideButton("mail_btnLabel_video", replay, ButtonKind::Yellow, 150));
    }
    if (!buttons.empty()) _foot->add(look::bottomBar(std::move(buttons)));
  }

  // Report type 0 is the player's attack, so the name after VS is the defender's; for other types
  // it is the attacker's.
  static NodeRef headline(const ArenaReportDetail& report) {
    const bool isAttack = report.reportType == 0;
    const auto time = timeFormat(getLang("activity_1568"), double(report.challengeTime));
    return look::pill(
        {make<Label>(getLang(isAttack ? "arena_1043" : "arena_1044"), look::bodyText(18, COLOR_5)),
         grow(
             make<Label>("VS " + (isAttack ? report.defName : report.atkerName), look::bodyText())),
         make<Label>(time, look::quietText())},
        look::measure::touch);
  }

  Nodes ownersButtons(const ArenaReportDetail& report) {
    constexpr float width = 132;
    const auto readType = mod().readType;
    Share share = shareOf(arenaSharePayload(report, readType));
    share.isPaced = false;
    const bool attacked = report.atkerId == the<RoleManager>().getRoleId();
    const WriteEMailMod letter{attacked ? report.defName : report.atkerName};
    auto write =
        wideButton("mail_btnLabel_write", [letter] { open(letter); }, ButtonKind::Blue, width);
    // The opponent of an attack may have an id that belongs to no player, and then there is nobody
    // to write to. If the player defended, defId is their own and the button is not grayed.
    write->setGray(!isPlayerId(report.defId));
    // A report that cannot be shared leaves a null node in the middle, which the bar has to
    // accept.
    return {wideButton(
                "common_10005", [readType, id = report.id] { askToDelete(id, readType); },
                ButtonKind::Red, width),
            canShare(share) ? wideButton(
                                  "mail_btnLabel_operat",
                                  [this, share] { showShareChooserIfChatting(*this, share); },
                                  ButtonKind::Blue, width)
                            : nullptr,
            write};
  }

  // Static, with the ids copied, so that the open question needs nothing from the window.
  static void askToDelete(std::int64_t id, std::int32_t readType) {
    ask({.name = "ArenaReportModule.Remove",
         .text = getLang("mail_remove_Onemail_tips"),
         .yes = [=] { arenaReportsOf(readType).reqDelete(id); },
         .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
  }

  const BoxRef _room = column({.across = Align::Fill}, {}),
               _foot = column({.across = Align::Fill}, {});
};
const ModuleRow<ArenaReportModule, ArenaReportMod> table;

}  // namespace
}  // namespace kite
