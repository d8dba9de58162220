/*
 * Supplies what two card collections add to the common activity window: the board, the line about
 * chances, the draw offers, the result and the rows of the halls. cardView() bundles these for
 * both, and hasPaintedCards() tells them apart by the id at run time. On the board, refresh()
 * makes all nodes anew from the state, while _chosen outlives it and decides which cell has a
 * button. A draw sends the light over the cells and then calls `done`.
 */
#include "kite/rule/activity/collect/cards.h"

#include "kite/event/activity/collect.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/screen/module_manager.h"
#include "kite/kit/screen/tips_word_manager.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/module/activity_module/collect/gift_links.h"
#include "kite/module/activity_module/draw_result.h"
#include "kite/module/activity_module/light_board.h"
#include "kite/module/activity_module/pieces.h"

// The card collections.
namespace kite::activity {
namespace {

using namespace engine;
using namespace GameDef;
namespace festive = look::festive;

constexpr float gap = 6;

// The nine cards are painted, and the thirty-six are icons.
bool hasPaintedCards(const ActivityState& state) { return state.id() == YYHD_ACT_12169_ID; }

// All cards with their copies. A tap chooses one, to ask for it or to give it away. A draw sends a
// light over them.
class CardBoard final : public DrawStage {
 public:
  // Builds the board at once, so that _running and _skip exist before play() or stopPlaying() uses
  // them.
  explicit CardBoard(const Context& context) : DrawStage(context) { refresh(); }

  void refresh() override {
    // cell() appends a light for each card. Old ones left here would shift the places that the
    // running light reaches.
    _lights.clear();
    const bool isPainted = hasPaintedCards(state());
    const std::size_t columns = isPainted ? 3 : 6;
    // A width of 600 gives (576 + 6) / 3 - 6 = 188 for three columns and 97 - 6 = 91 for six.
    // Rounding down keeps a row within the width.
    const float width = std::floor((context().width - 24 + gap) / float(columns)) - gap;
    const Size size{width, isPainted ? std::round(width * 0.84f) : width};
    auto board = column({.gap = gap, .across = Align::Start}, {});
    const auto cards = cardsOf(state());
    for (std::size_t i = 0; i < cards.size(); ++i) {
      // The first card opens a row as well, so the next line has a last row to add to.
      if (i % columns == 0) board->add(row({.gap = gap}, {}));
      board->children().back()->add(cell(int(i) + 1, cards[i], size));
    }
    // The running light counts cells from 1, and _lights from 0.
    _running = make<RunningLight>(
        [this](int cell, bool isOn) { _lights[std::size_t(cell) - 1]->setVisible(isOn); });
    auto whole = stack({board, _running});
    if (isSetDue(state())) whole->add(festive::lit(board->wantedSize(context().width), 10));
    // Lies over the whole board, but is visible only while a draw plays. A tap then cuts the run
    // short instead of choosing a card.
    _skip = make<Node>();
    _skip->setVisible(false);
    onTap(*_skip, [this] { _running->skip(); }, {.look = TapStyle::Look::None});
    whole->add(grow(_skip));
    setContent(column({.gap = 8, .padding = {0, 6}}, {whole, hint()}));
  }

  void play(const ActLotteryRsp& answer, std::function<void()> done) override {
    constexpr std::int32_t wholeSet = 1;
    // Dropped before the refresh, so that no button stands on a card while the light runs.
    _chosen = 0;
    // Claiming a whole set lands on no single card, so there is nothing to play.
    if (answer.type == wholeSet) return done();
    // Must come before the lines below: it replaces _skip, _running and the lights, and a run
    // started on the old ones would not show.
    refresh();
    _skip->setVisible(true);
    _running->start(drawPart().light.value_or(Light()), int(_lights.size()), answer.index,
                    [this, done] {
                      constexpr double blinking = 0.6;
                      _skip->setVisible(false);
                      // Leaves the last card lit for 0.6 seconds. The name lets stopPlaying() end
                      // this pause.
                      run(sequence({wait(blinking), call(done)}), "rest");
                    });
  }

  void stopPlaying() override {
    // The run may be over and the pause under way, so both are stopped. Otherwise the pause would
    // still call `done`.
    stop("rest");
    _running->cancel();
    _skip->setVisible(false);
  }

 private:
  // Call this once for each place in rising order, as it appends the cell's light to _lights.
  NodeRef cell(int place, std::int32_t card, Size size) {
    const auto copies = copiesOf(state(), place);
    const Thing thing = itemThing(card);
    NodeRef face;
    if (hasPaintedCards(state())) {
      const auto recipe =
          festive::recipeOf(state().cell("kaTu")[place].text(), state().id() + place);
      face = festive::wayEntry(recipe, size, thing.name);
    } else {
      auto icon = make<look::ItemFrame>(size.width);
      icon->setQuality(thing.quality);
      icon->setIcon(thing.icon);
      face = icon;
    }
    // Dims just the face of a card without copies, so that the light and the button above it keep
    // their colours.
    if (copies <= 0) face->setFilter({0.42f, 0.42f, 0.48f, true});
    auto light = stack({make<Fill>(size, Color::hex(0xFFFFFF, 0.35)), festive::lit(size, 10)});
    light->setVisible(false);
    _lights.push_back(light);
    auto whole = stack({face, light});
    if (copies > 0)
      whole->add(grow(
          column({.padding = 4, .along = Align::Start, .across = Align::End},
                 {look::pill({make<Label>("×" + amountText(copies), look::bodyText(15))}, 26)})));
    // This button is why a new choice needs the cells to be built again.
    if (place == _chosen) {
      whole->add(festive::lit(size, 10));
      whole->add(grow(column({.padding = {6, 0, 6, 4}, .along = Align::End, .across = Align::Fill},
                             {chosenButton(place, card, copies)})));
    }
    whole->setName("card" + std::to_string(place));
    onTap(*whole, [this, place] { choose(place); }, {.limit = 10});
    return whole;
  }

  NodeRef chosenButton(int place, std::int32_t card, std::int64_t copies) {
    const auto act = [this, place, card, copies] {
      // With a copy at hand the card is given away, without one the corps is asked for it. The
      // number dates from the last refresh.
      copies > 0 ? give(place, card) : askCorps(state().id(), card, place);
      // No card has place 0, so this ends with nothing chosen, whichever card was.
      choose(0);
    };
    auto button =
        look::button(getLang(copies > 0 ? "activity_1877" : "activity_1876"), act,
                     {.kind = copies > 0 ? look::ButtonKind::Green : look::ButtonKind::Blue,
                      .height = 38,
                      .textSize = 17});
    button->setName("chosenCard");
    return button;
  }

  void give(int place, std::int32_t card) const {
    // Asked at the tap and not when the button is made, so the answer fits the present state.
    if (!canGiveCard(state(), place)) return showTip("activity_1870");
    open(Act12169GiftMod{state().id(), card, place});
  }

  void choose(int place) {
    // A refresh during a run would replace the lights that it switches.
    if (_running->isRunning() || !state().hasDetail) return;
    // A second tap on the same card takes the choice back.
    _chosen = place == _chosen ? 0 : place;
    // Put off to an action, because the refresh removes the very node whose tap is being handled.
    run(call([this] { refresh(); }));
  }

  // The later case wins: a chosen card hides the note about a due set, and that note hides the
  // general hint.
  NodeRef hint() {
    const auto cards = cardsOf(state());
    auto text = getLang(hasPaintedCards(state()) ? "activity_1874" : "activity_2047");
    if (isSetDue(state())) text = colored(getLang("card_set_due"), COLOR_5);
    if (_chosen > 0) {
      const Thing thing = itemThing(cards[std::size_t(_chosen) - 1]);
      text = getLang("card_copies", colored(thing.name, getQualityColor3b(thing.quality)),
                     amountText(copiesOf(state(), _chosen)));
    }
    return row({.height = 30}, {richText(text, look::bodyText(18, COLOR_1))});
  }

  int _chosen = 0;
  std::vector<NodeRef> _lights;
  Ref<RunningLight> _running;
  NodeRef _skip;
};

NodeRef chances(const Context& context) {
  const auto& state = context.state;
  NodeRef prizes;
  if (hasPaintedCards(state)) {
    // The list is held by the handler, since the tap comes long after this call has returned.
    const auto show = [items = state.cell("JituRewaed").items()] {
      open(ActRewardListMod{getLang("activity_1865"), items});
    };
    prizes = look::button(getLang("activity_1873"), show,
                          {.kind = look::ButtonKind::Blue, .height = 40, .width = 130});
  }
  return row(
      {.gap = 14, .padding = {6, 0}},
      {richText(getLang("activity_1875",
                        colored(amountText(std::max<std::int64_t>(state.param(1), 0)), COLOR_5)),
                look::bodyText(19)),
       grow(richText(getLang("activity_1880"))), prizes});
}

void changeOffers(const ActivityState& state, int /*pool*/, DrawOffers& offers) {
  // Only the first offer is changed, so the list must not be empty.
  DrawOffer& offer = offers.front();
  // Cleared before the return below, so the note is gone even without the detail or after the
  // activity has ended.
  offer.freeNote.clear();
  if (!state.hasDetail || !the<ActivityManager>().isRunning(state.id())) return;
  // With a set due, the draw button becomes the one that claims it. It sends type 1, which play()
  // and changeResult() recognise, and neither a free draw nor a lack of means applies.
  if (isSetDue(state)) {
    offer.label = "common_10014";
    offer.free = nullptr;
    offer.missing.clear();
    offer.send = [id = state.id()] { the<ActivityManager>().reqActLotteryReq(id, 1, 1); };
  } else if (offer.send && state.param(1) <= 0) {
    // An offer that has nothing to send is left as it is.
    offer.missing = hasPaintedCards(state) ? "activity_1881" : "activity_2056";
  }
}

void changeResult(const ActivityState& state, const ActLotteryRsp& answer, DrawResult& result) {
  // No further draw is offered after a claim, with none left, or when this draw has made a set due
  // that must be claimed first.
  if (answer.type == 1 || state.param(1) <= 0 || isSetDue(state)) {
    result.again = {};
    return;
  }
  result.line = getLang("activity_1864", amountText(state.param(1)));
  // The former function is copied into the new one before it is replaced, so this does not call
  // itself. It runs when asked, and changes nothing but the labels.
  result.again = [again = result.again] {
    auto offers = again();
    for (auto& offer : offers) offer.label = "activity_1863";
    return offers;
  };
}

// A hall of the museum with its four exhibits. The window behind its button claims the reward.
NodeRef hallRow(const Context& context, const Goal& goal) {
  const auto& state = context.state;
  // Only the keys 2 to 9 are halls. All others get the common row.
  if (goal.key <= 1 || goal.key >= 10) return goalRow(context, goal);
  Nodes exhibits;
  for (int number = 0; auto card : cardsOfTarget(state, goal.key)) {
    // Whether an exhibit is held depends on its own row being claimed, and not on the copies. The
    // rows count from 1, so the number is raised before use.
    const bool isHeld = state.status(targetCardRow(goal.key, ++number)) == ActClaimed;
    auto icon = itemIcon({card}, 76);
    if (!isHeld) icon->setFilter({0.42f, 0.42f, 0.48f, true});
    const Thing thing = itemThing(card);
    TextStyle style = look::quietText(14, isHeld ? COLOR_1 : COLOR_7);
    style.width = 100;
    style.align = TextAlign::Centre;
    style.lines = 2;
    exhibits.push_back(column({.gap = 4, .along = Align::Start, .width = 104, .height = 122},
                              {icon, make<Label>(thing.name, style)}));
  }
  // The id and the goal are copied, as both arguments may be gone by the time of the tap.
  const auto show = [id = state.id(), goal] {
    open(ActGetRewardMod{id, goal.key, getLang(goal.title), goal.reward});
  };
  auto button =
      look::button(getLang("activity_1873"), show, {.kind = look::ButtonKind::Blue, .width = 116});
  button->setName("hall" + std::to_string(goal.key));
  // Takes up the free width, which moves the button to the far end of the row.
  exhibits.push_back(space());
  exhibits.push_back(withDot(button, goal.status == ActClaimable));
  auto head = row({.gap = 10, .padding = {14, 5}},
                  {grow(richText(getLang(goal.title), look::bodyText(19))), goalProgress(goal)});
  auto all =
      column({.gap = 10, .padding = {2, 2, 2, 8}, .across = Align::Fill},
             {stack({.across = Align::Fill},
                    {grow(make<Sprite>(festive::goalRibbon(goal.status == ActClaimable))), head}),
              row({.padding = {12, 0}}, std::move(exhibits))});
  return look::panel({.across = Align::Fill}, {all});
}

int moreOnBoard(const ActivityState& state, const std::string& tab) {
  // Other tabs, and the board before its detail has come, add nothing to the count.
  const bool isBoard = tab == "activity_1861" || tab == "activity_2044";
  return isBoard && state.hasDetail ? moreWaitingOnBoard(state) : 0;
}

// One view serves both collections, so its functions must look at the state they are given and not
// assume which collection it is.
OwnView cardView() {
  return {.parts = {{"chances", chances}},
          .stage = stageOf<CardBoard>,
          .goalRow = hallRow,
          .drawOffers = changeOffers,
          .result = changeResult,
          .badge = moreOnBoard,
          .selected = answerLink};
}

const ViewRow nineCards(YYHD_ACT_12169_ID, cardView());
const ViewRow museum(YYHD_ACT_12193_ID, cardView());

}  // namespace
}  // namespace kite::activity
