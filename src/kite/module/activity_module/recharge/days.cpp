/*
 * Builds the pages of activities that reward recharging over several days: a streak, single days,
 * totals of days, daily amounts and a grid of amounts by days. Goals and counters are read from
 * the activity's state and turned into cards, panels or rows, whose buttons claim a reward or open
 * a window. Each ViewRow ties an activity id to the functions that draw it, either as parts and
 * goal lists or as a page of choices. The drawing functions keep nothing between calls; what they
 * show comes from the state they are given, and its numbered parameters mean something different
 * in each activity.
 */
#include "kite/config/bag/item.h"
#include "kite/kit/parts/chest_track.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/unit_figure.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/bag/payment.h"
#include "kite/module/activity_module/choice_page.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "look/widgets/bar.h"

// The pages of activities that count the days on which the player recharges.
namespace kite::activity {
namespace {

using namespace engine;
using namespace GameDef;
namespace festive = look::festive;

std::string dayText(std::int64_t day) { return getLang("activity_day", amountText(day)); }

// A card of a calendar with the goal's rewards and its button.
NodeRef goalCard(const Context& context, const Goal& goal, const std::string& title, bool isLit) {
  // Three cards share the width after 44 is set aside for the space around them: a width of 644
  // gives 200 each. Rounding down keeps the three from growing wider than the page.
  const Size size{std::floor((context.width - 44) / 3), roomy(230, 290)};
  const TextStyle style = isLit ? look::brassText(18) : look::bodyText(18);
  return stack({make<Sprite>(festive::dayCard(size, isLit)),
                grow(column({.padding = {0, 0, 0, 10}, .along = Align::Fill},
                            {row({.height = festive::dayCardStrip},
                                 {make<Label>(title, look::fitted(title, style, size.width - 16))}),
                             itemLine(goal.reward, size.width - 20, 96),
                             row({.height = 62}, {goalButton(context.state.id(), goal)})}))});
}

// Seven days in a row.

void askToMakeUp(const ActivityState& state, int day) {
  // The id, the price and the day are copied into the callbacks, which don't hold on to `state`.
  // That lets `.still` look up the current state and compare it with what the question showed: the
  // day must still be claimable and the price unchanged.
  const auto id = state.id();
  const auto price = state.cell("buqian").number();
  ask({.name = "ContinuousChargeCell.onClickCollect",
       .text = getLang("activity_1134", price),
       .still =
           [=] {
             const auto now = the<ActivityManager>().stateOf(id);
             return now.status(day) == ActClaimable && now.cell("buqian").number() == price;
           },
       .yes = [=] { the<ActivityManager>().reqActRewardDrawReq(id, day); }});
}

// In this activity a claimable day is one that can be made up for, so it gets a button that asks
// about the price instead of a plain claim. A claimed day gets a tick, and any other day leaves
// `mark` null. The button's callback refers to `state`, which must outlive it.
NodeRef streakDay(const Context& context, int day) {
  const auto& state = context.state;
  const auto need = state.cell("chongzhi").number(), value = state.value(day);
  const bool isToday = state.param(2) == day;
  NodeRef mark;
  if (state.status(day) == ActClaimed) {
    mark = festive::tick(18);
  } else if (state.status(day) == ActClaimable) {
    auto makeUp = look::button(getLang("activity_1133"), [&state, day] { askToMakeUp(state, day); },
                               {.height = 44, .width = 124});
    blockAfterEnd(*makeUp, state.id());
    makeUp->setName("makeUp" + std::to_string(day));
    mark = makeUp;
  }
  // The bar is held at its end while the text gets the true amount: with 150 paid of 100 needed,
  // the bar is given 100 of 100 and the text 150.
  return look::listRow(
      {column({.gap = 3, .width = 80},
              {make<Label>(dayText(day), look::bodyText(20, isToday ? COLOR_5 : COLOR_1)),
               isToday ? festive::tag(getLang("recharge_today"), look::ButtonKind::Red, 15)
                       : nullptr}),
       grow(column({.gap = 3, .across = Align::Fill},
                   {row({.along = Align::Start},
                        {make<Label>(getLang("activity_1567"), look::quietText(15))}),
                    look::bar({look::BarKind::Blue, 0, 26}, double(std::min(value, need)),
                              double(need), progressText(value, need))})),
       row({.width = 124}, {mark})},
      isToday ? look::picture::RowKind::New : look::picture::RowKind::Normal, roomy(78, 104));
}

// Days are numbered from 1, since the day is at once the key of its status, the key of its value
// and the number in its label.
NodeRef streakDayList(const Context& context) {
  Nodes days;
  for (int day = 1; day <= streakDays; ++day) days.push_back(streakDay(context, day));
  return column({.gap = 6, .across = Align::Fill}, std::move(days));
}

NodeRef streakPrize(const Context& context, const Goal& goal) {
  PrizePanel panel{.title = getLang(goal.title, amountText(goal.need))};
  // If the first reward is a box listed in DaoJlibaoCfg, the panel names what is inside it. With
  // no reward, or an item that isn't such a box, the panel's own list stays empty.
  if (const auto* box =
          goal.reward.empty() ? nullptr : config<DaoJlibaoCfg>().find(goal.reward[0].id))
    for (const auto& entry : box->item_list) panel.items.push_back({entry.id, entry.count});
  return prizePanel(context, goal, std::move(panel));
}

// The days are drawn as a part of their own, while streakPrize draws the goals of the activity.
const ViewRow streak(YYHD_CONTINUOUS_CHARGE,
                     {.parts = {{"days", streakDayList}}, .goalRow = streakPrize});

// Five days, each with a reward that expires.

std::vector<Choice> fiveDayChoices(const ActivityState& state) {
  std::vector<Choice> days;
  for (const Goal& day : allGoals(state)) {
    // The prize for all five days is among the goals too, but it isn't a day to choose;
    // fiveDayContent shows it below whichever day is chosen.
    if (day.key == fiveDaysPrizeKey) continue;
    days.push_back({dayText(day.number),
                    day.status == ActExpired ? "frost rays chest" : "royal rays chest",
                    day.status == ActClaimable, day.status == ActClaimed});
  }
  return days;
}

// The choice serves as the key of a goal, as the number in the title and as the day compared with
// parameter 1, so keys and day numbers must agree.
NodeRef fiveDayContent(const Context& context, int chosen) {
  const Goal day = goalWithKey(context.state, chosen);
  const Goal prize = goalWithKey(context.state, fiveDaysPrizeKey);
  // Never below 0, and the bar relies on that. With 500 needed and 200 paid, 300 is missing and
  // the bar shows 200 of 500; with 700 paid, nothing is missing and it shows 500 of 500.
  const auto missing = std::max<std::int64_t>(day.need - day.value, 0);
  const bool isToday = chosen == context.state.param(1);
  return below(
      {heroOn(day.status == ActExpired ? "frost" : "royal", "gift",
              {context.width - 28, heroHeight(210)}),
       prizePanel(
           context, day,
           {.title = dayText(chosen),
            .text = missing == 0 ? getLang("activity_1106", amountText(day.value))
                    : isToday ? getLang("activity_1478", amountText(day.value), amountText(missing))
                              : getLang("act12112_other_day", amountText(day.need)),
            .under =
                look::bar({look::BarKind::Yellow}, double(day.need - missing), double(day.need))}),
       prizePanel(context, prize,
                  {.title = getLang(prize.title),
                   .text = getLang("act12112_days", prize.value, prize.need),
                   .picture = make<Sprite>(festive::heroPicture(recipeOf(context.state), 150))})});
}

// The page opens on the day in parameter 1, the same one that fiveDayContent treats as today.
const ViewRow fiveDays(
    YYHD_FIVE_DAYS, {.pages = choicePage({.choices = fiveDayChoices,
                                          .content = fiveDayContent,
                                          .first = [](auto& state) { return int(state.param(1)); },
                                          .returnsToFirst = true})});

// Cards for numbers of days, below the reward of each day.

NodeRef dayCards(const Context& context, const Goals& part) {
  const auto goals = goalsOf(context.state, part);
  // The daily part has one reward, so only its first goal is drawn, as a panel with a picture that
  // opens the item's details. The check for empty must stay ahead of goals[0]; a daily part
  // without goals ends as a grid with no cards.
  if (part.isDaily && !goals.empty()) {
    const auto unitId = context.state.cell("dshow").id();
    auto unit = thingPicture(itemThing(unitId), 110);
    // The id is copied, as the tap comes after this function has returned.
    onTap(*unit, [unitId] { the<AlertManager>().showItemTipsAlert(unitId); });
    return prizePanel(context, goals[0], {.title = getLang(goals[0].title), .picture = unit});
  }
  Nodes cards;
  for (const Goal& goal : goals) {
    cards.push_back(goalCard(context, goal, getLang(goal.title, amountText(goal.need)),
                             goal.status == ActClaimable));
  }
  return inColumns(std::move(cards), 3);
}

const ViewRow rechargeDays(YYHD_RECHARGE_DAYS, {.goalList = dayCards});

// A special reward for three days, above the tiers.

NodeRef dayStations(std::int64_t days, std::int64_t need) {
  // Draws a tick for each day and a bar between neighbours. With 2 days done of 3, the first two
  // ticks and the bar between them are lit, while the second bar is empty and the third tick is
  // darkened. The comparison of days serves as a bar value of 1 or 0, so a bar is full or empty
  // and nothing between.
  auto line = row({.gap = 8, .padding = {8, 0}}, {});
  for (std::int64_t day = 1; day <= need; ++day) {
    if (day > 1) line->add(grow(look::bar({look::BarKind::Yellow, 0, 12}, days >= day)));
    auto dot = festive::tick(14);
    if (days < day) dot->setFilter({0.25f, 0.25f, 0.35f});
    line->add(row({.gap = 6}, {dot, make<Label>(dayText(day), look::bodyText(17))}));
  }
  return line;
}

NodeRef specialReward(const Context& context, const Goals& part) {
  // A part without a `read` function counts as one without goals and isn't passed to goalsOf. The
  // result is then null, as it is for an empty list.
  const auto goals = part.read ? goalsOf(context.state, part) : std::vector<Goal>();
  if (goals.empty()) return nullptr;
  return prizePanel(context, goals[0],
                    {.title = getLang(goals[0].title, amountText(goals[0].need)),
                     .under = dayStations(context.state.param(1), goals[0].need)});
}

const ViewRow threeDays(YYHD_THREE_DAYS, {.goalList = specialReward});

// Two daily amounts, each with a daily reward and milestones.

std::vector<Choice> dailyChoices(const ActivityState& state) {
  std::vector<Choice> tabs;
  const auto goals = allGoals(state);
  for (Cell amount : state.series("num_")) {
    // Tabs count from 1. A goal belongs to a tab if its key is the tab's number, which is the
    // daily reward, or if its key divided by 10 is, which are the milestones: tab 2 has key 2 and
    // keys 20 to 29. This holds only below 10 tabs, since key 10 would fit both tab 10 and tab 1.
    const int tab = int(tabs.size()) + 1;
    const auto waits = [tab](const Goal& goal) {
      return goal.status == ActClaimable && (goal.key == tab || goal.key / 10 == tab);
    };
    tabs.push_back({.label = getLang("activity_1776", priceText(amount.number())),
                    .waits = std::ranges::any_of(goals, waits)});
  }
  return tabs;
}

// Shows the amount of today from the goal keyed by the tab, then the milestones that share its
// number.
NodeRef dailyContent(const Context& context, int tab) {
  const auto& state = context.state;
  const Goal today = goalWithKey(state, tab);
  const auto paid =
      colored(amountText(today.value), today.value >= today.need ? COLOR_2 : COLOR_6, COLOR_7);
  Nodes cards;
  std::int64_t days = 0;
  for (const Goal& goal : allGoals(state)) {
    // The daily goals drop out here too, because a key of one digit divided by 10 gives 0, which
    // is no tab.
    if (goal.key / 10 != tab) continue;
    // Each milestone carries the count of days as its value, and the last one read stands in the
    // heading. A tab without milestones shows 0.
    days = goal.value;
    cards.push_back(goalCard(context, goal, getLang(goal.title, amountText(goal.need)),
                             state.param(tab) == goal.number));
  }
  return below({heroOn(tab == 1 ? "ocean" : "royal", tab == 1 ? "gift" : "chest",
                       {context.width - 28, heroHeight(170)}),
                prizePanel(context, today,
                           {.title = getLang(today.title, priceText(today.need)),
                            .text = getLang("activity_1784", paid, amountText(today.need)),
                            .under = note(getLang("activity_1840"))}),
                look::sectionHead(getLang("act12158_days", days)), inColumns(std::move(cards), 3)});
}

const ViewRow dailyRecharge(YYHD_DAILY_RECHARGE, {.pages = choicePage({.choices = dailyChoices,
                                                                       .content = dailyContent})});

// A grid of boxes: amounts of gold by numbers of days.

NodeRef gridBox(std::int32_t actId, const Goal& box) {
  // Whatever is neither unmet nor claimable is drawn as claimed, so an expired box looks the same
  // as an opened one.
  const Chest chest = box.status == ActUnmet       ? Chest::Locked
                      : box.status == ActClaimable ? Chest::Waiting
                                                   : Chest::Claimed;
  auto picture = chestPicture(chest, 76);
  picture->setName("goal" + std::to_string(box.key));
  // The tap opens a window with the rewards in every state of the box, also while it is locked.
  // The box is copied into the callback.
  onTap(*picture,
        [=] { open(ActGetRewardMod{actId, box.key, getLang("codeWord_115"), box.reward}); },
        {.limit = 10});
  return picture;
}

NodeRef grid(const Context& context, const Goals& part) {
  constexpr float headWidth = 170;
  const auto& state = context.state;
  const auto boxes = goalsOf(state, part);
  const auto days = state.cell("days").numbers();
  // An empty node as wide as the first column of the rows pushes the day headings over the boxes
  // they belong to.
  auto head = row({.padding = {24, 0}}, {make<Node>(Size{headWidth, 1})});
  for (auto count : days)
    head->add(grow(row({make<Label>(getLang("activity_1891", count), look::titleText(20))})));
  Nodes lines{head};
  // `next` runs on from row to row instead of starting again, because the boxes come as one flat
  // list: all day counts of the first amount, then those of the second. With 3 day counts, the
  // second row starts at boxes[3]. Another order of goals or days would put boxes under the wrong
  // headings.
  for (std::size_t next = 0; Cell gold : state.cell("jinbi").entries()) {
    // Each amount has its own counter, found by adding the key of its entry to the base.
    const auto counted = state.value(gridCounterBase + std::int32_t(gold.key()));
    Nodes cells{
        column({.gap = 2, .across = Align::Start, .width = headWidth},
               {make<Label>(getLang("activity_1892", gold.number()), look::bodyText(21, COLOR_5)),
                make<Label>(getLang("activity_1894", counted), look::quietText())})};
    // Both indices advance together, also where a box is missing. Such a cell is null, but it
    // keeps its place in the row.
    for (std::size_t i = 0; i < days.size(); ++i, ++next)
      cells.push_back(
          grow(row({next < boxes.size() ? gridBox(state.id(), boxes[next]) : nullptr})));
    lines.push_back(
        look::listRow(std::move(cells), look::picture::RowKind::Normal, roomy(106, 138)));
  }
  return column({.gap = 7, .across = Align::Fill}, std::move(lines));
}

const ViewRow firstGrid(rechargeGridActivities[0], {.goalList = grid});
const ViewRow secondGrid(rechargeGridActivities[1], {.goalList = grid});

}  // namespace
}  // namespace kite::activity
