/*
 * Builds the raffle pages: one prize that grows with the number of entries, a ladder of such
 * prizes, and a row of boxes unlocked by gold. The first two share the ticket row, and all three
 * use the same enter button, which claims the raffle row of the activity. The winner is read from
 * that same row, where an empty name means that nothing is drawn yet. raffleView and
 * prizeLadderView hand two of the pages out as views for use elsewhere.
 */
#include "kite/module/activity_module/draw/raffles.h"

#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/parts/rewards.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "kite/rule/activity/draw/raffles.h"
#include "look/widgets/bar.h"

namespace kite::activity {
namespace {

using namespace engine;

// A missing row and an empty name are treated alike: the raffle is still open.
std::string winnerText(const ActivityState& state) {
  const auto* row = state.find(raffleRow);
  return row && !row->value1.empty() ? getLang("activity_1404", colored(row->value1, COLOR_1))
                                     : getLang("activity_raffle_open");
}

bool takesEntries(const ActivityState& state) {
  return the<ActivityManager>().whyClosed(state.id()).empty();
}

// The caller gives the reason that stands in the way, or an empty text if there is none. Someone
// who has entered, or whose details are not loaded, gets a plain grey button; the reason is
// attached only for those who could still enter.
Ref<look::Button> enterButton(const ActivityState& state, const std::string& inTheWay) {
  const bool hasEntered = state.param(enteredIn) != 0;
  const auto enter = [id = state.id()] {
    the<ActivityManager>().reqActRewardDrawReq(id, raffleRow);
  };
  auto button = wideButton(hasEntered ? "activity_1407" : "activity_1406", enter,
                           look::ButtonKind::Green, 190);
  if (!state.hasDetail || hasEntered) {
    button->setGray(true);
  } else {
    block(*button, inTheWay);
    blockAfterPlay(*button, state.id());
  }
  button->setName("enterRaffle");
  return button;
}

// The ticket, with how many there are and how many it takes, and the button that spends it.
NodeRef entryRow(const ActivityState& state) {
  const auto ticket = state.cell("itemid").id();
  // An entry takes one ticket, which is also the 1 in the cost text, so having more than none is
  // enough.
  const bool hasTicket = state.value(ticket) > 0;
  const auto name = itemThing(ticket).name;
  return row({.gap = 12}, {itemIcon({ticket}, 56),
                           richText(costText(state.value(ticket), 1), look::bodyText(20)), space(),
                           enterButton(state, hasTicket ? "" : getLang("common_10083", name))});
}

NodeRef prizeOf(const ActivityState& state, int number, float side) {
  return itemIcon(rafflePrize(state, number), side);
}

NodeRef raffle(const Context& context, const std::string& note) {
  const auto& state = context.state;
  // The number at the first step picks the wording: above 1 it is put into the title, otherwise
  // the text for a single winner is used.
  const auto first = state.cell("canyu").step(1).number();
  const auto* entry = state.find(raffleRow);
  const bool isDrawn = entry && !entry->value1.empty();
  const auto winner = isDrawn ? entry->value1 : getLang("common_10068");
  auto texts = column(
      {.gap = 8, .across = Align::Start},
      {richText(first > 1 ? getLang("activity_1632", first) : getLang("raffle_one_winner"),
                look::titleText(22)),
       richText(getLang("activity_1409", state.param(entriesIn))),
       richText(getLang("activity_1631", colored(winner, COLOR_1)), look::bodyText(18, COLOR_5))});
  // The picture follows the number of entries, so it changes as soon as prizeReached gives another
  // step.
  auto prize = prizeOf(state, prizeReached(state, state.param(entriesIn)), 120);
  prize->setName("rafflePrize");
  return framed({row({.gap = 20}, {prize, grow(texts)}),
                 isDrawn ? nullptr : frameText(context, getLang(note)), entryRow(state)});
}

// Each prize stands above the part of the bar that leads to it.
NodeRef prizeLadder(const Context& context) {
  const auto& state = context.state;
  const auto entries = state.param(entriesIn);
  const int reached = prizeReached(state, entries);
  auto prizes = row({.along = Align::Fill}, {});
  // The key of an entry is the prize number and its value the entries it takes. With prize 2
  // reached, 1 and 2 get a yellow tag and full opacity, while 3 gets a grey tag and is dimmed.
  for (Cell mark : state.cell("canyu").entries()) {
    const int number = int(mark.key());
    auto prize = prizeOf(state, number, 96);
    if (number > reached) prize->setOpacity(150);
    prizes->add(column({.gap = 6}, {look::festive::tag(getLang("activity_1408", mark.number()),
                                                       number <= reached ? look::ButtonKind::Yellow
                                                                         : look::ButtonKind::Gray),
                                    prize}));
  }
  return framed({look::sectionHead(getLang("activity_raffle_prizes")), prizes,
                 look::bar({look::BarKind::Yellow}, raffleProgress(state, entries), 1,
                           getLang("activity_1409", entries)),
                 frameText(context, winnerText(state)), entryRow(state)});
}

// The truth value is returned as a count, so the badge is 1 or 0.
int entryBadge(const ActivityState& state, const std::string&) {
  return canEnter(state) && takesEntries(state);
}

const ViewRow server(12096, prizeLadderView());
const ViewRow treasury(12140, raffleView("activity_1633"));

// The box that the gold has reached is lit. A tap on any tells what it takes.
NodeRef boxes(const Context& context) {
  const auto& state = context.state;
  const auto gold = state.param(raffleGoldIn);
  const auto needs = state.series("Act_12097Cfg:condition_");
  const auto contents = state.series("Act_12097Cfg:reward_");
  const int reached = boxReached(state, gold);
  auto label = make<Label>(getLang("activity_1414", amountText(gold)), look::titleText(24));
  auto line = row({.along = Align::Fill}, {});
  // Needs and contents come as two separate series. Going up to the shorter one keeps both indexes
  // in range if their lengths differ.
  for (std::size_t i = 0; i < std::min(needs.size(), contents.size()); ++i) {
    const int number = int(i) + 1;
    auto box = look::item(number + 1, number < 3 ? "present" : "locked-chest", {}, 96);
    // One box at most is lit, the highest reached and not those before it. With reached at 0 none
    // is, as the boxes count from 1.
    auto lit = stack({box, number == reached ? look::festive::lit({96, 96}, 12) : nullptr});
    auto all = column({.gap = 8},
                      {lit, make<Label>(getLang("activity_1412", amountText(needs[i].number())),
                                        look::bodyText(17))});
    all->setName("box" + std::to_string(number));
    // The title and the items are copied into the handler, so a later tap does not need the state
    // from which this page was built.
    onTap(*all, [title = getLang("activity_1412", amountText(needs[i].number())),
                 items = contents[i].items()] { rewardSheet(title, {{"", items}}); });
    line->add(all);
  }
  // The first need is taken as the least, so the series has to begin with the smallest amount. An
  // empty series gives 0.
  const auto least = amountText(needs.empty() ? 0 : needs.front().number());
  const auto note = getLang("activity_box_raffle", least);
  // Until a box is reached, the note about the least amount doubles as the reason on the button.
  auto enter = enterButton(state, reached > 0 ? "" : note);
  return framed({heroOn("gold", "chest", {context.width - 64, grownHeight(460)}), row({label}),
                 line, frameText(context, note), row({enter})});
}

const ViewRow boxRaffle(12097, {.parts = {{"boxes", boxes}},
                                .badge = [](const ActivityState& state, const std::string&) {
                                  return int(canEnterForBox(state) && takesEntries(state));
                                }});

}  // namespace

OwnView raffleView(const std::string& note) {
  // The note is captured by value because the view is used after this function has returned, when
  // the caller's string may be gone.
  const auto make = [note](const Context& context) { return raffle(context, note); };
  return {.parts = {{"raffle", make}}, .badge = entryBadge};
}
OwnView prizeLadderView() { return {.parts = {{"raffle", prizeLadder}}, .badge = entryBadge}; }

}  // namespace kite::activity
