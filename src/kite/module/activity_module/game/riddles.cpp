/*
 * Lets the player open a lantern, shows the riddle that comes of it, and sends the answer. What is
 * open, owned or over is read from the activity's state; the page itself remembers only what it
 * has sent and which card it shows. A tap leads through press() or answer() to claim(), and then
 * to a refresh in which doRefresh() chooses between the lanterns, a waiting panel and the riddle's
 * card. The marks _opening and _answered bridge the time until the state changes, and a refused
 * request clears them.
 */
#include "kite/rule/activity/game/riddles.h"

#include "kite/event/event_name.h"
#include "kite/kit/parts/inputs.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/rows.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/chat/chat_manager.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/module/chat_module/chat_parts.h"
#include "kite/rule/activity/game/ids.h"
#include "kite/rule/chat/markup.h"

namespace kite::activity {
namespace {

using namespace engine;

bool areOver(const ActivityState& state) {
  // Without the rank row the riddles count as not over.
  const auto* rank = state.findRankRow(riddleRank);
  return rank && rank->value == riddlesOver;
}

class Riddles final : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;

  void load() override {
    // Cleared before the base class loads, so no earlier wait holds back a tap, and a riddle that
    // is still open gets a new card.
    _opening = _answered = _shown = 0;
    ActivityPage::load();
  }

 private:
  void registerAll() override {
    // A refusal brings no new state that would end the wait. If the marks stayed, the waiting
    // panel would remain, and press() and answer() would go on ignoring taps.
    on<EventName::REQUEST_REFUSED>([this] {
      _opening = _answered = 0;
      refresh();
    });
  }

  NodeRef initUI() override {
    auto ground =
        make<Sprite>(look::festive::stageGround(recipeOf(state()), {context().width, 760}));
    return grow(stack({grow(ground), grow(make<Scroll>(_room))}));
  }

  // The card is made anew only for another riddle, so that a refresh spares a half-typed answer.
  void doRefresh() override {
    const auto riddle = openRiddle(state());
    // The awaited riddle is here, so the wait for it ends.
    if (riddle != 0) _opening = 0;
    // Once the state has moved on from the answered riddle, to another or to none, the next one
    // may be answered.
    if (riddle != _answered) _answered = 0;
    // Pressing lantern 2 sets _opening to 2, and the waiting panel counts as a card while the
    // riddle is 0. When riddle 17 arrives, _opening returns to 0 and card 17 is built. After its
    // answer _answered is 17, so the lanterns come back even though the state still names riddle
    // 17.
    const bool isCard = the<ActivityManager>().isRunning(id()) &&
                        (_opening != 0 || (riddle != 0 && _answered == 0));
    if (isCard && riddle != 0 && riddle == _shown) return showHelp();
    // It stays 0 for the lanterns and the waiting panel, so the riddle that follows them is sure
    // to get its card.
    _shown = isCard ? riddle : 0;
    _room->removeChildren();
    if (!isCard) {
      _room->add(lanterns());
    } else if (const auto* question = config<qiangdaCfg>().find(riddle)) {
      _room->add(card(*question));
      // Comes after card(), which makes the help button that is set here.
      showHelp();
    } else {
      // Stands while a lantern is being opened, and also for a riddle that the config doesn't
      // have.
      _room->add(look::panel({.padding = 60},
                             {make<Label>(getLang("riddle_opening"), look::titleText(24))}));
    }
  }

  // The lanterns.

  NodeRef lanterns() {
    auto both = row({.gap = 12, .across = Align::Fill}, {});
    for (int kind = 1; kind <= lanternKinds; ++kind) both->add(grow(lantern(kind)));
    return column({.gap = 12, .padding = {14, 14}, .across = Align::Fill},
                  {look::sectionHead(getLang("activity_1650")), both, sources()});
  }

  NodeRef lantern(int kind) {
    const auto item = state().row().at("huadeng_", kind).id();
    const Thing thing = itemThing(item);
    const auto count = lanternsOf(state(), kind);
    auto light = make<Sprite>(
        look::festive::heroPicture({kind == 1 ? "crimson" : "royal", "rays", thing.icon}, 230));
    light->run(forever(sequence({rotateTo(1.4, -4), rotateTo(1.4, 4)})));
    auto open =
        look::button(getLang("activity_1645"), [this, kind] { press(kind); }, {.width = 190});
    open->setName("lantern" + std::to_string(kind));
    if (!state().hasDetail) open->setGray(true);
    if (count == 0) block(*open, getLang("activity_none_found"));
    blockAfterPlay(*open, id());
    if (areOver(state())) block(*open, getLang("activity_1660"));
    const auto held =
        getLang("armory_newOwn", colored(amountText(count), count > 0 ? COLOR_2 : COLOR_6));
    TextStyle about = look::quietText(17, COLOR_1);
    // The text wraps within half the page less 70: a page of 640 leaves it 250.
    about.width = context().width / 2 - 70;
    about.align = TextAlign::Centre;
    return look::panel({.gap = 10, .padding = 14},
                       {light, make<Label>(thing.name, look::titleText(22)),
                        stack({.height = 88}, {richText(thing.text, about)}),
                        richText(held, look::bodyText(19)), open});
  }

  void press(int kind) {
    // A second tap is ignored while a riddle is awaited. Kind 1 is sent as firstLantern and kind 2
    // as the number after it, the same two numbers that answer() uses. The wait begins only if the
    // request went out; otherwise the button can be pressed again.
    if (_opening != 0 || !claim(1, firstLantern + kind - 1, OpenRiddle)) return;
    _opening = kind;
    refreshSoon();
  }

  // Where lanterns are found, and how many of them were found today.
  NodeRef sources() const {
    const auto found = [&](int row) {
      const auto* counter = state().findRankRow(row);
      // A source without a counter has given nothing yet.
      return counter ? counter->value : 0;
    };
    // The numbers of the limits don't run in step with those of the counters: counters 1, 2, 3 and
    // 4 go with limits 1, 4, 3 and 2. The pairs below must stay as they are.
    const auto most = [&](int number) { return state().row().at("rewardnum_", number).number(); };
    TextStyle style = look::bodyText(18);
    style.lineGap = 8;
    return look::panel({.gap = 12, .padding = 16, .across = Align::Fill},
                       {look::sectionHead(getLang("riddle_sources")),
                        richText(getLang("activity_1654", found(1), most(1), found(2), most(4),
                                         found(3), most(3), found(4), most(2)),
                                 style)},
                       look::picture::PanelKind::Brackets);
  }

  // The riddle.

  NodeRef card(const qiangdaCfg& question) {
    TextStyle style = chatTextStyle(24);
    style.width = context().width - 110;
    style.align = TextAlign::Centre;
    style.lineGap = 8;
    auto words = column({.height = 170}, {chatLabel(getLang(question.neirong), style)});
    words->setName("riddle" + std::to_string(question.id));
    _help = wideButton("common_help", [this] { callForHelp(); }, look::ButtonKind::Blue);
    _help->setName("riddleHelp");
    _help->guard(1);
    // A typed riddle shows the lantern of kind 2, and one with choices that of kind 1.
    const auto lanternItem = state().row().at("huadeng_", isTypedRiddle(question) ? 2 : 1).id();
    auto lantern = make<Sprite>(
        look::festive::heroPicture({"crimson", "rays", itemThing(lanternItem).icon}, 170));
    return column(
        {.gap = 14, .padding = {14, 14}, .across = Align::Fill},
        {row({lantern}),
         look::panel({.gap = 16, .padding = 20, .across = Align::Fill},
                     {words, isTypedRiddle(question) ? input(question) : choices(question)},
                     look::picture::PanelKind::Brackets),
         look::panel({.gap = 8, .padding = 14}, {_helpLeft, _help})});
  }

  NodeRef choices(const qiangdaCfg& question) {
    const std::string* answers[] = {&question.answerA, &question.answerB, &question.answerC,
                                    &question.answerD};
    Nodes buttons;
    // The small letter is sent and the capital is shown: 'c' picks the third answer, is labelled
    // "C" and goes out as "c".
    for (char letter = 'a'; letter <= 'd'; ++letter) {
      const std::string label{char(letter - 'a' + 'A')};
      auto button = look::button(label + ": " + getLang(*answers[letter - 'a']),
                                 [this, letter] { answer(std::string{letter}); },
                                 {.kind = look::ButtonKind::Blue, .height = 62, .textSize = 19});
      button->setName("answer" + label);
      buttons.push_back(button);
    }
    return inColumns(std::move(buttons), 2);
  }

  NodeRef input(const qiangdaCfg&) {
    // The field writes into a member that outlives the card, so the answer to an earlier riddle
    // has to be emptied first.
    _typed.clear();
    auto field = editField(
        _typed, {nl2Str},
        {.hint = getLang("activity_1653"), .longest = 60, .enter = [this] { confirmTyped(); }});
    field->setName("riddleAnswer");
    auto confirm = look::button(getLang("update_tips8"), [this] { confirmTyped(); },
                                {.kind = look::ButtonKind::Yellow, .width = 150});
    confirm->setName("confirmAnswer");
    return column({.gap = 8, .across = Align::Fill},
                  {richText(getLang("activity_1644"), look::bodyText(19)),
                   row({.gap = 12}, {grow(field), confirm})});
  }

  void confirmTyped() {
    // An answer of nothing but spaces counts as empty and isn't sent.
    if (_typed.find_first_not_of(' ') == _typed.npos) return showTip("activity_1647");
    if (!inFont(_typed)) showTip("guide_6");
    answer(_typed);
  }

  void answer(const std::string& words) {
    // The riddle is looked up again at the tap, so the words go to the one that is open now.
    // Nothing is sent if there is none or if an answer is already on its way.
    const auto* question = config<qiangdaCfg>().find(openRiddle(state()));
    if (!question || _answered != 0) return;
    const bool isSent =
        claim(question->id, isTypedRiddle(*question) ? firstLantern + 1 : firstLantern,
              AnswerRiddle, words);
    if (!isSent) return;
    // Set only after the request went out, so a failed one leaves the card open for another try.
    _answered = question->id;
    refreshSoon();
  }

  // The riddle goes into the world chat, and whoever reads it there may know the answer.
  void callForHelp() {
    const auto riddle = openRiddle(state());
    if (riddle == 0) return;
    // The chat message carries the riddle's number in a markup span. The activity is told of the
    // call for help only if the chat took the message.
    if (the<ChatManager>().sendWordMsg({{WorldTab}, markupSpan('a', {riddle})}))
      request(ActRewardDrawReq{id(), 1, 0, AskForHelp});
  }

  void showHelp() {
    // Also runs when the card is kept, so the number of calls left and the button's colour follow
    // the state while the typed words stay.
    const auto left = state().param(4);
    _helpLeft->setRich(
        getLang("activity_1646", colored(amountText(left), left > 0 ? COLOR_2 : COLOR_6)));
    if (_help) _help->setGray(left <= 0);
  }

  // Tells whether the request went out; press() and answer() set their marks by it. Opening and
  // answering differ only in the values passed here.
  bool claim(std::int32_t index, std::int32_t kind, std::int32_t what,
             std::string words = {}) const {
    return the<ActivityManager>().reqActRewardDrawReq(id(), index, kind, what, std::move(words));
  }

  // After the tap, because it rebuilds the tapped button.
  void refreshSoon() {
    addCaller("refresh", [this] { refresh(); }, 1, 0);
  }

  const BoxRef _room = column({.along = Align::Start, .across = Align::Fill}, {});
  const Ref<Label> _helpLeft = make<Label>("", look::bodyText(19));
  Ref<look::Button> _help;
  std::string _typed;
  int _opening = 0;            // the lantern whose riddle is awaited
  std::int32_t _answered = 0;  // the riddle whose answer was sent
  // The riddle whose card stands in the room, or 0.
  std::int32_t _shown = 0;
};

int waitingAt(const ActivityState& state, const std::string& tab) {
  // The badge is 1 or 0 and no count: it asks only whether a lantern of either kind is left while
  // the riddles aren't over.
  return tab == "activity_1642" && !areOver(state) &&
         (lanternsOf(state, 1) > 0 || lanternsOf(state, 2) > 0);
}

const ViewRow riddles(GameDef::YYHD_ACT_12141_ID,
                      {.pages = {{"activity_1642", pageOf<Riddles>}}, .badge = waitingAt});

}  // namespace
}  // namespace kite::activity
