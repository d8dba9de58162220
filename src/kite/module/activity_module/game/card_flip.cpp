/*
 * Plays hands of cards that may turn up stars, driven by two buttons that offer the steps
 * handSteps gives for the current state. A press goes through press(), a question if the step has
 * one, and perform(), which sends a request and notes in _waits which answer is due. New cards
 * arrive in onDraw, which starts the turning, and doRefresh brings caption, reward, prices and
 * buttons up to date. The stars themselves live in ActivityServices, while _shown remembers what
 * the table displays, so that a refresh during a hand touches just the cards that differ.
 */
#include "kite/rule/activity/game/card_flip.h"

#include "engine/sprite.h"
#include "kite/event/event_name.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/screen/popup.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/activity/activity_services.h"
#include "kite/module/activity_module/card.h"
#include "kite/module/activity_module/pieces.h"
#include "kite/rule/activity/ids.h"
#include "look/festive/boxes.h"

namespace kite::activity {
namespace {

using namespace engine;
using Act = HandStep::Act;

constexpr float cardSide = 140;

// Joins the two numbers for the badge of the flip button: 2 left of 5 gives "2/5".
std::string progressOf(std::int64_t left, std::int64_t most) {
  return std::to_string(left) + "/" + std::to_string(most);
}

NodeRef faceOf(bool isStar) {
  auto face = stack({make<Sprite>(look::festive::cardFace(cardSide)),
                     make<Sprite>(look::picture::star(cardSide * 0.62f, isStar))});
  // The glow is added last and so lies over both the card and its star.
  if (isStar) face->add(look::festive::lit({cardSide, cardSide}, cardSide * 0.12f));
  return face;
}

class CardFlip final : public ActivityPage {
 public:
  using ActivityPage::ActivityPage;

  // An answer that came while the page was away was not heard.
  void load() override {
    // Reset before the base class loads, so that nothing drawn from here on still takes an old
    // request for a pending one and keeps the buttons gray.
    _waits = Waits::No;
    ActivityPage::load();
  }

  // The cards without a star turn one after the other.
  bool onDraw(const ActLotteryRsp&) override {
    constexpr double first = 0.04, apart = 0.02;
    _waits = Waits::No;
    double after = first;
    // The answer itself is not read: the draw list of the service must already hold the new stars
    // when this runs.
    const auto& stars = starsNow();
    // Cards that already show a star are skipped and use up no delay. With card 2 shown before,
    // card 1 turns at 0.04, card 3 at 0.06 and card 4 at 0.08.
    for (int number = 1; number <= handCards; ++number) {
      if (_shown.contains(number)) continue;
      _table->card(number).turn(faceOf(stars.contains(number)), after);
      after += apart;
    }
    // Must come before refresh(): doRefresh compares the stars with _shown, and a difference would
    // make it show a card at once, in the middle of its turn.
    _shown = stars;
    refresh();
    return true;
  }

 private:
  // ForCards leaves the hand on the table and just blocks the buttons. ForReward also makes
  // doRefresh treat the hand as over before the answer is there.
  enum class Waits : std::uint8_t { No, ForCards, ForReward };

  static const std::set<std::int32_t>& starsNow() {
    return the<ActivityServices>().getZsytDrawList();
  }

  void registerAll() override {
    on<EventName::REQUEST_REFUSED>([this] {
      // The event does not say which request was refused, so it counts here only while an answer
      // is due.
      if (std::exchange(_waits, Waits::No) != Waits::No) refresh();
    });
    on<ActRewardDrawRsp>([this](auto& claim) {
      if (claim.id == id()) _waits = Waits::No;
    });
  }

  NodeRef initUI() override {
    constexpr int columns = 3;
    const Card::Look look{.side = cardSide, .icon = "anchor", .shuts = 0.2, .opens = 0.2};
    // The cards take no part in the input, hence the empty tap handler; the two buttons play the
    // hand.
    _table = make<CardTable>(handCards, columns, look, recipeOf(state()).palette, [](int) {});
    for (std::size_t i = 0; i < _buttons.size(); ++i) {
      _buttons[i] =
          look::button("", [this, i] { press(i); },
                       {.kind = i == 0 ? look::ButtonKind::Blue : look::ButtonKind::Yellow,
                        .height = look::measure::hugeButton,
                        .width = context().width / 2 - 24});
      _buttons[i]->setName("hand" + std::to_string(i + 1));
    }
    auto ground =
        make<Sprite>(look::festive::stageGround(recipeOf(state()), {context().width, 600}));
    auto all = look::button(getLang("activity_1081"), [this] { showRewards(); },
                            {.kind = look::ButtonKind::Blue, .height = 40});
    all->setName("handRewards");
    auto prize = look::panel({.gap = 8, .padding = {16, 10}, .across = Align::Fill},
                             {row({grow(_caption), all}), row({.height = 88}, {_reward})});
    auto stage = column({.gap = 14, .padding = {10, 14}, .across = Align::Fill},
                        {grow(fittedIn(_table)), prize});
    return grow(column({.across = Align::Fill}, {grow(stack({grow(ground), grow(stage)})),
                                                 look::bottomBar({_buttons[0], _buttons[1]})}));
  }

  void doRefresh() override {
    // With no hand, or with its reward already asked for, the page goes back to its opening look:
    // covered cards, no stars, and the reward for a full hand of stars as the promise.
    const bool isRunning = isHandRunning(state()) && _waits != Waits::ForReward;
    const auto stars = isRunning ? starsNow() : std::set<std::int32_t>();
    for (int number = 1; number <= handCards; ++number) {
      const bool isStar = stars.contains(number);
      if (!isRunning) {
        _table->card(number).cover();
      } else if (isStar != _shown.contains(number)) {
        // Reached without an answer to animate, for example when the page opens on a hand that is
        // under way, so the card changes without the staggered delays.
        isStar ? _table->card(number).show(faceOf(true)) : _table->card(number).cover();
      }
    }
    _shown = stars;
    _caption->setText(isRunning ? getLang("activity_1174", stars.size())
                                : getLang("activity_1165"));
    _reward->removeChildren();
    _reward->add(itemLine(handReward(state(), isRunning ? int(stars.size()) : handCards),
                          context().width - 80, 84));
    const auto steps = handSteps(state(), int(stars.size()));
    // A step and its button share an index, so handSteps must not give more steps than there are
    // buttons.
    for (std::size_t i = 0; i < steps.size(); ++i) {
      const HandStep& step = steps[i];
      _buttons[i]->setText(getLang(step.label));
      if (i == 0) {
        const bool isFree = step.act == Act::Start && step.price == 0;
        _buttons[i]->setKind(isFree ? look::ButtonKind::Green : look::ButtonKind::Blue);
      }
      step.price > 0 ? setPrice(*_buttons[i], {GameDef::ITEM_GOLD, step.price})
                     : clearPrice(*_buttons[i]);
      // Gray for good reason without a word: no detail yet, a step that is not open, or an answer
      // still due.
      const bool isOff = !state().hasDetail || !step.isOpen || _waits != Waits::No;
      const bool isClosed = !whyClosed(step).empty();
      // A closed activity gets just the gray look, because press() has to receive the tap to tell
      // why it is closed.
      isOff ? _buttons[i]->setGray(true) : _buttons[i]->setGrayLook(isClosed);
      const bool canFlip = step.act == Act::Flip && !isOff && !isClosed;
      _buttons[i]->badge().setText(canFlip ? progressOf(state().param(4), reflipsOfHand) : "");
    }
  }

  // Works the step out from the present state instead of keeping the one that was drawn, so
  // press() and the answer to its question judge what holds at that moment.
  HandStep stepAt(std::size_t button) const {
    return handSteps(state(), int(starsNow().size()))[button];
  }

  // In the days for claims a hand can only be ended.
  std::string whyClosed(const HandStep& step) const {
    const bool canEnd = step.act == Act::End && the<ActivityManager>().isRunning(id());
    return canEnd ? "" : the<ActivityManager>().whyClosed(id());
  }

  void press(std::size_t button) {
    const HandStep step = stepAt(button);
    if (const auto why = whyClosed(step); !why.empty()) return showTip(why);
    if (step.question.empty()) return perform(step);
    ask({.name = step.alert,
         .text = getLang(step.question, step.asked),
         .yes = guard([this, button, step] {
           // The state may have moved on while the question was open. If the step now differs in a
           // field, such as its price, the yes is dropped and nothing is spent on terms the player
           // did not see.
           if (sameFields(stepAt(button), step)) perform(step);
         }),
         .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
         .price = {GameDef::ITEM_GOLD, step.price}});
  }

  // Sends at most one request at a time. _waits is set only if the request reports that it went
  // out, and before refresh(), which grays the buttons by it.
  void perform(const HandStep& step) {
    if (_waits != Waits::No) return;
    if (step.act == Act::End) {
      if (the<ActivityManager>().reqActRewardDrawReq(id())) _waits = Waits::ForReward;
    } else if (requestOnce<ActLotteryRsp>(ActLotteryReq{id(), 1, step.kind}, id())) {
      _waits = Waits::ForCards;
    }
    refresh();
  }

  void showRewards() const {
    Nodes rows;
    // Starts at 0, because a hand without a star has its own row too, which makes handCards + 1
    // rows.
    for (int stars = 0; stars <= handCards; ++stars) {
      rows.push_back(look::listRow({look::stars(stars, handCards, 26), space(),
                                    itemLine(handReward(state(), stars), 200, 64)},
                                   look::picture::RowKind::Normal, 80));
    }
    // Static, so that the closing lambda can use the name without a capture.
    static constexpr auto name = "TacticsGiftShowAlert";
    popup(context().owner, name,
          look::dialog({.title = getLang("activity_1081"), .closed = [] { closePopup(name); }},
                       section(std::move(rows))));
  }

  Ref<CardTable> _table;
  std::array<Ref<look::Button>, 2> _buttons;
  const Ref<Label> _caption = make<Label>("", look::titleText(21));
  const BoxRef _reward = row({});
  std::set<std::int32_t> _shown;  // the cards that show a star
  Waits _waits = Waits::No;
};

// The answers name cards, and no items that an alert could show.
const ViewRow cardFlip(GameDef::YYHD_ZSYT_PANEL,
                       {.pages = {{"activity_tab_draw", pageOf<CardFlip>}},
                        .hidesDraws = true,
                        .spends = {GameDef::ITEM_GOLD}});

}  // namespace
}  // namespace kite::activity
