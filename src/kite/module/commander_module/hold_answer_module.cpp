/*
 * Shows a quiz question with two options under a countdown, sends the number of the chosen option
 * to the server and marks the options once the result is back. doLoad() clears the state, asks the
 * server to open the question and starts the clock. A tap goes through reply(), and the server's
 * response fills _outcome and redraws the window before it closes. _isAnswered and _outcome
 * together tell the stages apart: unanswered, answered but waiting, and judged.
 */
#include "engine/sprite.h"
#include "kite/config/commander/city.h"
#include "kite/event/commander/commander.h"
#include "kite/game/answers.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/text/time_text.h"
#include "kite/manager/commander/commander_manager.h"
#include "kite/module/dialog_module.h"
#include "kite/module/showcase.h"
#include "kite/rule/role/role.h"
#include "look/scenery/officer.h"
#include "look/widgets/panel.h"

namespace kite {

using namespace engine;

// The question of the square: two answers, and little time. It closes by itself, and whoever leaves
// without an answer has had their turn.
class HoldAnswerModule final : public DialogModule {
 public:
  HoldAnswerModule() { setTitle(getLang("commander_10253")); }

 private:
  static constexpr auto delay = "HoldAnswerModule:delayTime";
  static constexpr double outcomeSeconds = 3;

  void registerAll() override {
    // A player who has tapped but has no outcome yet gets the tip before the window closes. With
    // an outcome on show, or without a tap, this handler just closes it.
    addEvent<AskAnswerInfoNotify>([this] {
      if (_isAnswered && !_outcome) showTip("quiz_too_late");
      close();
    });
    on<AskAnswerReplyRsp>(ifAskedHere([this](auto& outcome) {
      _outcome = outcome;
      refresh();
      addCaller(delay, [this] { close(); }, 1, outcomeSeconds);
    }));
  }
  NodeRef initUI() override { return _room; }

  void doLoad() override {
    _question = the<CommanderManager>().square.getTuMuId();
    // Cleared before the base class loads, so that nothing drawn for this question shows the
    // outcome of an earlier one.
    _isAnswered = false;
    _outcome.reset();
    the<CommanderManager>().square.reqAskAnswerOpenReq();
    DialogModule::doLoad();
    if (config<zhuchengwendaCfg>().find(_question)) startClock();
  }
  void doUnLoad(Reopen reopen) override {
    // The notice can close the window while the delayed close is still pending, so that call is
    // withdrawn here.
    removeCaller(delay);
    if (!_isAnswered) {
      // Options are numbered from 1, so 0 stands for no answer. It is sent even if the question
      // has no row, but the tip is kept for a question that could be shown.
      the<CommanderManager>().square.reqAskAnswerReplyReq(0);
      if (config<zhuchengwendaCfg>().find(_question)) showTip("quiz_unanswered");
    }
    dispatchEvent(EventName::ZHU_CHENG_ANSWER_OVER{});
    DialogModule::doUnLoad(reopen);
  }

  // The window closes a second early, so that an answer in the last moment still counts.
  void startClock() {
    const auto* quiz = config<wendacommonCfg>().find(1);
    std::int64_t seconds = quiz ? quiz->WentiTime : 0;
    const auto begun = the<CommanderManager>().square.getTimeLeft();
    // The server's remaining time can shorten the configured time but not lengthen it. With 10
    // seconds configured and 6.8 left, the value is cut to 6, the countdown runs for 5 and the
    // label starts at 6.
    if (begun.sent > 0) seconds = std::min(seconds, std::int64_t(begun.left()));
    const auto text = [](double left) {
      // Adds back the second taken off the countdown, so the label ends at 1 and not at 0.
      return getLang("common_10159") + " " + formatTime(left + 1);
    };
    auto clock = countdownLabel(Countdown{seconds - 1}, text, [this] { close(); });
    clock->setStyle(look::bodyText(20, look::palette::amber));
    _clock->add(clock);
  }
  void reply(std::int32_t answer) {
    _isAnswered = true;
    // Takes away the label that was given close() as its ending, so the window can wait for the
    // outcome.
    _clock->removeChildren();
    the<CommanderManager>().square.reqAskAnswerReplyReq(answer);
  }

  void doRefresh() override {
    const auto* row = config<zhuchengwendaCfg>().find(_question);
    _lines->removeChildren();
    if (!row) {
      _lines->add(note(getLang("quiz_tomorrow")));
      return;
    }
    for (auto& part :
         Nodes{speaker(), centred(getLang(row->wenti), look::bodyText(22)),
               option(1, "A.", row->answer1), option(2, "B.", row->answer2),
               look::sectionHead(getLang("quiz_reward")), rewards(row->reward, {.names = true}),
               note(getLang(_outcome ? "quiz_tomorrow" : "quiz_one_try"))})
      _lines->add(std::move(part));
  }

  // None while it is open, and after an outcome that nobody knows.
  std::optional<bool> isRight() const {
    // A result other than 0 or 1 counts as unknown: the options stay unmarked, though the closing
    // note already changes because _outcome is set.
    if (!_outcome || (_outcome->result != 0 && _outcome->result != 1)) return {};
    return _outcome->result == 1;
  }
  NodeRef speaker() const {
    constexpr int mayor = 7;
    const auto* words = !isRight()   ? "commander_10254"
                        : *isRight() ? "commander_10255"
                                     : "commander_10256";
    auto speech =
        look::inset({.padding = 16, .width = 300}, {richText(getLang(words), look::bodyText())});
    return showcase(3, {576, 210},
                    row({.padding = {24, 0}, .along = Align::Start, .across = Align::End},
                        {make<Sprite>(look::officerBust(mayor, 196))}),
                    {row({.padding = 20, .along = Align::End}, {speech})});
  }
  // The outcome marks the right answer, and the given one if it was wrong.
  NodeRef option(std::int32_t number, const char* letter, const std::string& text) {
    const bool isChosen = isRight() && _outcome->answerId == number;
    // doRefresh() builds options only after it has found the row of _question, and this
    // dereference relies on that.
    const bool isSolution =
        isRight() && config<zhuchengwendaCfg>().find(_question)->right == number;
    const bool isJudged = isChosen || isSolution;
    // If option 2 is right and the player chose 1, option 1 gets the cross and the highlighted
    // row, and option 2 the check mark. If the player chose 2, it gets both check mark and
    // highlight, and option 1 stays plain.
    const Color color = !isJudged ? COLOR_1 : isSolution ? COLOR_2 : COLOR_6;
    auto mark = isJudged ? make<Sprite>(look::icon(isSolution ? "check-mark" : "cross-mark", 36,
                                                   {look::shades(color), 1.3f, 2}))
                         : nullptr;
    auto line =
        look::listRow({stack({.width = 44}, {make<Label>(letter, look::titleText(26))}),
                       grow(make<Label>(getLang(text), look::bodyText(20, color))), mark},
                      isChosen ? look::picture::RowKind::New : look::picture::RowKind::Normal, 72);
    onTap(*line, [this, number] { reply(number); });
    return line;
  }

  // Kept apart from _clock, because a refresh empties this column and must not take the running
  // countdown with it.
  const BoxRef _lines = column({.gap = 12, .across = Align::Fill}, {});
  const BoxRef _clock = row({.height = 28}, {});
  // Built from the two boxes above, so it has to be declared after them.
  const NodeRef _room = sheet({_lines, _clock});
  std::int32_t _question = 0;
  bool _isAnswered = false;
  std::optional<AskAnswerReplyRsp> _outcome;
};
const ModuleRow<HoldAnswerModule, HoldAnswerMod> quiz;

}  // namespace kite
