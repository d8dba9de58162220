/*
 * Takes a clock time typed on an on-screen keypad and turns it into a request to start the drill.
 * Digit keys feed the selected field, hour or minute, and a refresh redraws both fields from the
 * stored values. Confirming compares the chosen time with the server clock, then asks the player,
 * and the request leaves only on yes. The proposal, the comparison, the question and the request
 * all follow the same choice between UTC and device time.
 */
#include "kite/core/clock.h"
#include "kite/game/answers.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/module/corps_module/corps_parts.h"
#include "kite/module/corps_module/drill/drill_parts.h"
#include "kite/module/dialog_module.h"

namespace kite {
namespace {

using namespace engine;

Calendar clockAt(double time) { return calendar(time, sharesUtc() ? Zone::Utc : Zone::Device); }

// The chief types the hour and the minute at which the drill starts.
class TeamYanxiTimeModule final : public DialogModule {
  enum Field { Hour, Minute };

  NodeRef initUI() override {
    setTitle(getLang("team_yanxi_11"));
    Nodes fields, keys;
    for (const auto field : {Hour, Minute}) {
      _fields[field] = look::button("", [=, this] { select(field); },
                                    {.height = 72, .width = 120, .textSize = 36});
      _fields[field]->setName(field == Hour ? "hour" : "minute");
      fields.push_back(_fields[field]);
      fields.push_back(make<Label>(getLang(field == Hour ? "team_yanxi_14" : "team_yanxi_15"),
                                   look::bodyText(22)));
    }
    // Borrows locals by reference, which is fine because it is called only while initUI runs. The
    // press callbacks outlive it, so they capture by value.
    const auto key = [&](std::string text, std::function<void()> pressed) {
      keys.push_back(
          look::button(text, std::move(pressed), {.kind = look::ButtonKind::Blue, .height = 60}));
    };
    for (const int digit : {1, 2, 3, 4, 5, 6, 7, 8, 9, 0}) {
      // Typing 4 and then 5 passes 4 and then 45.
      key(std::to_string(digit), [=, this] { type(_typed * 10 + digit); });
      keys.back()->setName("key" + std::to_string(digit));
    }
    // Clears the whole field, not just its last digit.
    key(getLang("team_yanxi_delete"), [this] { type(0); });
    key(getLang("team_yanxi_enter"), [this] {
      if (_selected == Hour) select(Minute);
    });
    return sheet({note(getLang("team_yanxi_16") + (sharesUtc() ? " (UTC)" : "")),
                  row({.gap = 12}, std::move(fields)), inColumns(std::move(keys), 3),
                  dialogButton("team_yanxi_13", [this] { confirm(); }),
                  centred(getLang("team_yanxi_12"), look::quietText(17, look::palette::amber))});
  }

  void registerAll() override {
    on<CorpsBossStartRsp>(tip("team_yanxi_19"), ifAskedHere([this] { close(); }));
  }

  void doLoad() override {
    // The clock drops the seconds, hence the extra minute. With N minutes of notice at 10:00:40,
    // the proposal reads N + 1 minutes past ten, still N minutes and 20 seconds away.
    const auto proposed = clockAt(getServerTime() + (drillNoticeMinutes + 1) * 60);
    _values = {proposed.hour, proposed.min};
    select(Hour);
    DialogModule::doLoad();
  }

  void doRefresh() override {
    for (const auto field : {Hour, Minute}) {
      _fields[field]->setText(formatText("%02d", _values[field]));
      _fields[field]->setKind(field == _selected ? look::ButtonKind::Green
                                                 : look::ButtonKind::Blue);
    }
  }

  void select(Field field) {
    _selected = field;
    // The next digit replaces the value instead of extending it: with 14 shown, pressing 9 gives
    // 09.
    _typed = 0;
    refresh();
  }

  void type(int number) {
    // The capped number is also what the next digit extends. In the hour, 2 and 9 make 29, stored
    // as 23, and a further 1 makes 231, again 23. The number therefore can't grow without bound,
    // and the field holds a valid time after each key.
    _values[_selected] = _typed = std::min(number, _selected == Hour ? 23 : 59);
    refresh();
  }

  void confirm() const {
    // Built once and copied into the answer callback, so what is sent is exactly what the question
    // showed.
    const CorpsBossStartReq start{loadData<TeamYanxiTimeMod>().bossId, _values[Hour],
                                  _values[Minute], sharesUtc()};
    const auto now = clockAt(getServerTime());
    // Both times are minutes since midnight in the same zone: 20:30 becomes 1230.
    const auto when = drillStartAt(start.hour * 60 + start.min, now.hour * 60 + now.min);
    if (when == DrillStart::TooSoon) return showTip("team_yanxi_18");
    const bool isToday = when == DrillStart::Today;
    ask({.name = isToday ? "TeamYanxiTimePanel.showOkAlert" : "TeamYanxiTimePanel.showNotAlert",
         .text =
             getLang(isToday ? "team_yanxi_20" : "team_yanxi_17",
                     formatText("%02d:%02d", start.hour, start.min) + (sharesUtc() ? " UTC" : ""),
                     nameOf(start.bossId), drill().getOneBossLvById(start.bossId)),
         .yes = [start] { drill().reqCorpsBossStartReq(start); },
         .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
  }

  std::array<Ref<look::Button>, 2> _fields;
  // Indexed by Field, as is _fields, so Hour must stay 0 and Minute 1.
  std::array<int, 2> _values{};
  Field _selected = Hour;
  // What has been typed since the field was selected; the shown value may still be the proposal.
  int _typed = 0;
};

const ModuleRow<TeamYanxiTimeModule, TeamYanxiTimeMod> table;

}  // namespace
}  // namespace kite
