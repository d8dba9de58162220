/*
 * Asks players to confirm actions, and shows help texts and details of things in pop-ups.
 * showAlert first sends a locked question through behindLock, then acts at once if it is silenced
 * for today, and otherwise opens a box whose label follows the text. Either way a yes ends in
 * act(), which checks at the last moment whether it is too late. Label and buttons share one
 * constant question. The pop-ups are opened under _owner, by which clearAlertAll() closes them.
 */
#include "kite/kit/screen/alert_manager.h"

#include "engine/scroll.h"
#include "engine/storage.h"
#include "kite/core/clock.h"
#include "kite/event/role/safe_lock.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/screen/popup.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/text/quality_name.h"
#include "kite/kit/text/time_text.h"
#include "kite/kit/things.h"
#include "kite/rule/bag/item.h"
#include "look/widgets/check_box.h"
#include "look/widgets/item.h"
#include "look/widgets/window.h"

namespace kite {
namespace {

using namespace engine;

constexpr float buttonHeight = 66, buttonWidth = 236;

// Silence holds for one role, one question and one currency: role 7, the name "buy" and price id
// 12 give "NO_TIP_TODAY/7/buy/12". Without a price id the last part is left out.
std::string silenceKey(const Alert& alert) {
  return "NO_TIP_TODAY/" + std::to_string(Game::current().roleId()) + "/" + alert.name +
         (alert.price.id == 0 ? "" : "/" + std::to_string(alert.price.id));
}

// A match counts only if no letter from A to Z follows it, so GEM is not found in GEMSTONE, but is
// found before a space, a digit or the end of the text. At the end, all[size] is the null
// character, which may be read.
bool namesWord(const std::string& text, const std::string& word) {
  const std::string all = capitals(subColorStr(text)), sought = capitals(word);
  for (auto at = all.find(sought); at != all.npos; at = all.find(sought, at + 1))
    if (const char next = all[at + sought.size()]; next < 'A' || next > 'Z') return true;
  return false;
}

// Finds the currencies by their names in the current language, as the text shows them. An empty
// name is skipped because it would be found in every text.
std::vector<std::int32_t> moneyIn(const std::string& question) {
  std::vector<std::int32_t> named;
  for (const auto id : {GameDef::ITEM_GOLD, GameDef::ITEM_GEM, GameDef::ITEM_JUNTUAN_GONGXIAN})
    if (const auto name = itemThing(id).name; !name.empty() && namesWord(question, name))
      named.push_back(id);
  return named;
}

// A question about money that doesn't tell its price would stay silent when it gets dearer.
bool canBeSilenced(const Alert& alert) {
  return alert.noShowTip == AlertNoShowTips::NO_TIP_TODAY &&
         (alert.price.id != 0 || moneyIn(alert.text()).empty());
}

// Whoever agrees to a price for the rest of the day has not agreed to a higher one.
bool isSilencedToday(const Alert& alert) {
  // Both times are reduced to the start of their day, so silence ends with the server's day and
  // not after 24 hours. Agreeing to 100 keeps the question silent at 80 and at 100, but it is
  // asked again at 120.
  const auto& storage = the<Storage>();
  const auto key = silenceKey(alert);
  return canBeSilenced(alert) && storage.has(key) &&
         getZeroTime(double(storage.number(key))) == getZeroTime(getServerTime()) &&
         alert.price.count <= storage.number(key + "/price");
}

void silenceToday(const Alert& alert) {
  const auto key = silenceKey(alert);
  the<Storage>().setNumber(key, std::int64_t(getServerTime()));
  the<Storage>().setNumber(key + "/price", alert.price.count);
}

// Without a `still` function a question is never too late.
bool isTooLate(const Alert& alert) { return alert.still && !alert.still(); }

void act(const Alert& alert) {
  if (isTooLate(alert)) return showTip("alert_tooLate");
  if (alert.yes) alert.yes();
}

// The text of an open question, which follows its price.
class AlertLabel final : public Label {
 public:
  explicit AlertLabel(std::shared_ptr<const Alert> question)
      : Label("", TextStyle{.size = 20, .width = 470, .lineGap = 6, .align = TextAlign::Centre}),
        _question(std::move(question)) {
    // Setting the first text leaves _changedAt at -1, so a question can be answered as soon as it
    // opens. Only a text that changes later starts the half second of waiting.
    setRich(_shown = _question->text());
    run(forever(sequence({call([this] { follow(); }), wait(0.1)})), "follow");
  }
  // Nobody agrees to a price without the time to read it.
  bool isRead() {
    // The text is checked here too, as the last look may be up to 0.1 seconds old: if the price
    // changed just before the tap, _changedAt becomes now and the tap is refused.
    follow();
    return stage()->clock().seconds() - _changedAt >= 0.5;
  }

 private:
  void follow() {
    // Once it is too late, what the text tells about may be gone, so the last text stays and the
    // function isn't called again.
    if (isTooLate(*_question)) return;
    auto text = _question->text();
    if (text == _shown) return;
    setRich(_shown = std::move(text));
    _changedAt = stage()->clock().seconds();
  }

  const std::shared_ptr<const Alert> _question;
  std::string _shown;
  double _changedAt = -1;
};

std::string labelOr(const std::string& label, std::string_view key) {
  return label.empty() ? getLang(key) : label;
}

// A question about money shows how much of it the player has.
NodeRef balanceFor(const std::string& question) {
  auto named = moneyIn(question);
  return named.empty() ? nullptr : balance(std::move(named));
}

}  // namespace

void behindLock(std::function<void()> then) {
  // A listener has to set `refused` during the dispatch, because it is read right after. If none
  // does, the action runs at once.
  EventName::SAFE_LOCK_CHECK check{std::move(then)};
  dispatchEvent(check);
  if (!check.refused) check.then();
}

void AlertManager::showAlert(Alert alert) {
  // The lock flag is cleared before the lambda copies the alert. Otherwise the second ask() would
  // go to the lock again, without end. As this comes before the check for silence, a silenced
  // question still has to pass the lock.
  if (std::exchange(alert.lock, false)) return behindLock([alert] { ask(alert); });
  if (isSilencedToday(alert)) return act(alert);

  auto notToday = canBeSilenced(alert) ? look::checkBox(getLang("alert_notToday")) : nullptr;
  const auto question = std::make_shared<const Alert>(std::move(alert));
  auto text = make<AlertLabel>(question);
  const auto close = [this, name = question->name] { clearAlert(name); };
  // The box is closed before the action runs, so that the action can open a new alert of the same
  // name; closing afterwards would remove that one. A tap that comes before the text is read does
  // nothing and leaves the box open.
  const auto yes = [=, &text = *text] {
    if (!text.isRead()) return;
    if (notToday && notToday->on()) silenceToday(*question);
    close();
    act(*question);
  };
  const auto no = [=] {
    close();
    if (question->no) question->no();
  };

  std::vector<NodeRef> buttons;
  // In the OK mode only the yes button is made, so `no` is never called.
  if (question->mode == AlertMode::YES_NO) {
    buttons.push_back(look::button(
        labelOr(question->noLabel, "alert_no"), no,
        {.kind = look::ButtonKind::Blue, .height = buttonHeight, .width = buttonWidth}));
  }
  buttons.push_back(look::button(labelOr(question->yesLabel, "alert_yes"), yes,
                                 {.height = buttonHeight, .width = buttonWidth}));
  // A question above the alert layer gets no function for closing its box, which leaves the
  // buttons as the way out.
  const bool waits = question->layer > ALERT_LAYER;
  the<Popups>().open(
      _owner, question->name,
      look::alertBox({.title = getLang("alert_title"),
                      .width = 540,
                      .closed = waits ? std::function<void()>() : close},
                     {text, balanceFor(question->text()), notToday}, std::move(buttons)),
      waits ? Close::ByAnswer : Close::ByButton, {question->layer, question->childOrder});
}

void AlertManager::showPureTextTipsAlert(TextTips tips) {
  constexpr float margin = 28;
  const auto close = [this, name = tips.name] { clearAlert(name); };
  auto text = make<Label>(
      "",
      TextStyle{
          .size = tips.textSize, .bold = false, .width = tips.width - 2 * margin, .lineGap = 7});
  text->setRich(tips.text);
  auto content = column({.padding = margin, .across = Align::Start, .width = tips.width}, {text});
  onTap(*content, close, {.look = TapStyle::Look::None});
  // The pop-up is as high as its text with both margins, but leaves 160 of the stage free: on a
  // stage 1000 high it stops at 840 and the rest is scrolled. The text has to be set before its
  // height is read.
  const float highest = the<Stage>().size().height - 160;
  auto scroll = make<Scroll>(content, ScrollStyle{.bounce = false});
  scroll->setSize({tips.width, std::min(text->size().height + 2 * margin, highest)});
  the<Popups>().open(_owner, tips.name,
                     look::panel({}, {scroll}, look::picture::PanelKind::Brackets),
                     Close::OutsideTap);
}

void AlertManager::showThingTipsAlert(NeedKind kind, std::int32_t id, std::int64_t count) {
  constexpr float width = 500, margin = 24;
  const Thing thing = the<Things>().find(kind, id);
  // A thing with its own details shows those instead, and one without a name shows nothing.
  if (thing.showDetails) return thing.showDetails(count);
  if (thing.name.empty()) return;
  auto icon = look::item(thing.quality, {}, count > 0 ? "×" + formatNumber(double(count)) : "", 90);
  icon->setIcon(thing.icon, thing.color);
  const auto color = getQualityColor3b(thing.quality);
  // Levels, chapters and resources have none.
  const bool hasQuality = kind > NeedKind::Chapter && !resourceColor(id);
  auto owned = make<Label>("", look::quietText());
  owned->setRich(getLang("kit_owned") + " " + colored(formatNumber(double(thing.owned)), COLOR_1));
  auto head = column(
      {.gap = 6, .across = Align::Start},
      {make<Label>(thing.name, look::bodyText(23, color)),
       hasQuality ? make<Label>(qualityName(thing.quality), look::bodyText(16, color)) : nullptr,
       owned});
  auto text = make<Label>("", look::quietText(look::type::body));
  text->setRich(thing.text);
  the<Popups>().open(
      _owner, "thingTips",
      look::panel({.gap = 16, .padding = margin, .across = Align::Start, .width = width},
                  {row({.gap = 16}, {icon, head}), text}, look::picture::PanelKind::Brackets),
      Close::OutsideTap);
}

void AlertManager::showReloginAlert(std::string name, std::string text, std::function<void()> again,
                                    std::function<void()> quit) {
  // The mode stays YES_NO, so there is a button for each function, with labels of its own in place
  // of the usual ones.
  showAlert({.name = std::move(name),
             .text = std::move(text),
             .yes = std::move(again),
             .no = std::move(quit),
             .yesLabel = getLang("alert_again"),
             .noLabel = getLang("alert_quit"),
             .layer = PLOT_LAYER,
             .childOrder = 99999});
}

void AlertManager::clearAlert(std::string_view name) { the<Popups>().close(name); }

void AlertManager::clearAlertAll() { the<Popups>().closeAll(_owner); }

}  // namespace kite
