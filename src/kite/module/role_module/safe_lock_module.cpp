/*
 * Guards the player's goods with a second password, in one dialog whose body is swapped between
 * four pages. The dialog starts at entering or setting up, as the caller's mode says; turnTo
 * builds the fields of a page and confirm sends the request that fits it. The fields write into
 * three shared strings, which confirm reads. Answers from the server move things on: a right
 * answer to the question leads to choosing anew, and a newly set password is at once used to
 * unlock.
 */
#include "kite/config/role/settings.h"
#include "kite/game/answers.h"
#include "kite/kit/parts/inputs.h"
#include "kite/manager/role/safe_lock_manager.h"
#include "kite/module/dialog_module.h"
#include "kite/rule/role/safe_lock.h"

namespace kite {
namespace {

using namespace engine;

SafeLockManager& lock() { return the<SafeLockManager>(); }

// Asks for the second password, or lets the player choose one. Who has forgotten it answers the
// security question and then chooses a new one.
class SafeLockModule final : public DialogModule {
  enum class Page { Enter, SetUp, Question, Reset };

  float width() const override { return 560; }

  void registerAll() override {
    // Who has just chosen the password need not type it a third time.
    on<SetSafeLockRsp>(ifOk(&SetSafeLockRsp::isSucc, ifAskedHere([this] {
      // Keeps the manager's question id in step with what was just set. Without an answer it
      // becomes 0, which turnTo reads as having no way to recover the password.
      lock().setVerifyIssuesId(_answer.empty() ? 0 : _question);
      lock().reqUnlockSafeLockReq(_password);
    })));
    on<VerifySafeLockIssuesRsp>(
        ifOk(&VerifySafeLockIssuesRsp::isCorrect, ifAskedHere([this] { turnTo(Page::Reset); })));
  }
  NodeRef initUI() override {
    setTitle(getLang("safelock_title"));
    turnTo(loadData<SafeLockMod>().mode == SafeLockMod::SetUp ? Page::SetUp : Page::Enter);
    return _body;
  }

  NodeRef field(std::string& typed, const char* hint, bool isFirst) {
    // The address tells which string this is, so hand in the member itself and not a copy: the
    // answer is readable and has its own length limit, while both passwords are hidden.
    const bool isAnswer = &typed == &_answer;
    // Building a field empties its string, so nothing typed on one page is carried over to a field
    // of the next.
    typed.clear();
    return editField(typed, {atMost(isAnswer ? longestSafeLockAnswer : longestPassword)},
                     {.hint = getLang(hint),
                      .height = 52,
                      .secret = !isAnswer,
                      .focused = isFirst,
                      .enter = [this] { confirm(); }});
  }
  NodeRef questionChooser() {
    auto text = make<Label>("", look::bodyText());
    // The label is held by plain reference. It sits in the same row as the button that runs this
    // step, so the two live together.
    const auto step = [this, &text = *text] {
      // Goes to the next id and back to 1 where there is none: with rows 1 to 3, the steps run 0,
      // 1, 2, 3, 1. The ids must therefore follow one another from 1; a gap would hide the later
      // questions.
      _question = config<YanzhengwentiCfg>().find(_question + 1) ? _question + 1 : 1;
      if (const auto* row = config<YanzhengwentiCfg>().find(_question))
        text.setText(getLang(row->question));
    };
    // Starting from 0 makes the first step land on question 1, so a question is chosen before the
    // button is ever pressed.
    _question = 0;
    step();
    return row({.gap = 10}, {grow(text), look::roundButton("cycle", step)});
  }
  void turnTo(Page page) {
    _page = page;
    const bool chooses = page == Page::SetUp || page == Page::Reset;
    const auto* intro = chooses               ? "safelock_choose"
                        : page == Page::Enter ? "safelock_enter"
                                              : "safelock_answer_it";
    Nodes parts{row({.gap = 18},
                    {make<Sprite>(look::icon("padlock", 84, {look::brassShades, 2, 3})),
                     grow(make<Label>(getLang(intro),
                                      look::quietText(look::type::body, look::palette::ice)))})};
    if (page == Page::Question) {
      parts.insert(parts.end(), {make<Label>(lock().getVerifyIssues(), look::bodyText()),
                                 field(_answer, "safelock_answer", true)});
    } else {
      parts.push_back(field(_password, "safelock_password", true));
    }
    if (chooses)
      parts.insert(parts.end(), {field(_repeated, "safelock_again", false), questionChooser(),
                                 field(_answer, "safelock_answer", false)});
    // Recovery is offered while entering, and then just if a question was stored; the null in
    // place of the button leaves the other one alone in the row.
    const bool canRecover = page == Page::Enter && lock().getVerifyIssuesId() != 0;
    parts.push_back(
        row({.gap = 12}, {canRecover ? wideButton(
                                           "safelock_forgot", [this] { turnTo(Page::Question); },
                                           look::ButtonKind::Blue, 236)
                                     : nullptr,
                          wideButton(
                              chooses               ? "safelock_set"
                              : page == Page::Enter ? "safelock_open"
                                                    : "common_sure",
                              [this] { confirm(); }, look::ButtonKind::Yellow, 236)}));
    _body->removeChildren();
    for (auto& part : parts) _body->add(std::move(part));
  }

  void confirm() {
    // This page has no password field, so it must be dealt with before the password check below,
    // which would look at an unrelated string.
    if (_page == Page::Question) {
      if (SafeLockManager::checkAnswer(_answer))
        lock().reqVerifySafeLockIssuesReq(lock().getVerifyIssuesId(), _answer);
      return;
    }
    if (!SafeLockManager::checkPossward(_password)) return;
    if (_page == Page::Enter) return lock().reqUnlockSafeLockReq(_password);
    // The two passwords are compared on the choosing pages alone, as entering has no second field.
    if (_password != _repeated) return showTip("safelock_differ");
    if (SafeLockManager::checkAnswer(_answer))
      lock().reqSetSafeLockReq(
          {_password, _question, _answer,
           _page == Page::Reset ? SetSafeLockReq::Reset : SetSafeLockReq::First});
  }

  Page _page = Page::Enter;
  std::int32_t _question = 0;
  std::string _password, _repeated, _answer;
  // Made once and handed out by initUI; later pages change its children, so the dialog keeps the
  // same body throughout.
  const BoxRef _body = column({.gap = 16, .padding = 24, .across = Align::Fill}, {});
};
const ModuleRow<SafeLockModule, SafeLockMod> table;

}  // namespace
}  // namespace kite
