/*
 * Lays out activities that run day by day, with a tab for each day and the goals of the chosen day
 * below. Both layouts build their tabs from the day in the goal keys and read state.param(1) as
 * the number of the present day. The task view locks the tabs beyond that day, while the welfare
 * view starts from it and says on later days how many days are left. The countdown for time online
 * runs to the moment in state.param(2).
 */
#include "kite/rule/activity/sign_in/days.h"

#include "kite/module/activity_module/choice_page.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "kite/rule/activity/special/ids.h"

// The programs that go day by day, with a tab for each day.
namespace kite::activity {
namespace {

using namespace engine;
using namespace GameDef;

std::vector<Choice> dayTabs(const ActivityState& state) {
  std::vector<Choice> days;
  for (const Goal& goal : allGoals(state)) {
    // Days without a goal of their own get a tab too: goals of days 1, 1 and 3 give three tabs.
    // The text counts from 1, the vector from 0.
    while (std::ssize(days) < dayOfKey(goal.key))
      days.push_back({getLang("activity_1429", std::ssize(days) + 1)});
    // The flag goes on the newest tab, so the goals must come in rising order of day, the first
    // being day 1 or later.
    days.back().waits |= goal.status == ActClaimable;
  }
  return days;
}

int presentDay(const ActivityState& state) {
  // When param(1) has run past the last day, the last tab counts as present: 9 with seven tabs
  // gives 7.
  return int(std::min<std::int64_t>(state.param(1), std::ssize(dayTabs(state))));
}

// While the online time of today is not reached, it counts down.
NodeRef onlineLeft(const ActivityState& state, const Goal& goal) {
  // A null result means there is nothing to count down, which includes goals that are locked for
  // another reason.
  if (goal.number != DayOnline || goal.status != ActUnmet || !goal.locked.empty()) return nullptr;
  return row({countdownTo(double(state.param(2)), [](double seconds) {
    return seconds >= 1 ? getLang("activity_1460", formatTime(seconds)) : "";
  })});
}

std::vector<Choice> lockedDayTabs(const ActivityState& state) {
  auto days = dayTabs(state);
  const auto today = std::max<std::int64_t>(state.param(1), 0);
  // Indexes start at 0, so with param(1) at 3 the first locked index is 3, the tab of day 4.
  // Before the details have come, no tab is locked.
  for (auto day = today; state.hasDetail && day < std::ssize(days); ++day) {
    days[std::size_t(day)].locked = [ahead = day - today] {
      // Reckoned when the text is asked for, not when the tabs are built. If today is 3, day 4
      // waits until midnight and day 5 waits 86400 seconds more.
      const auto seconds = ahead * 86400 + getZeroLeftTime(getServerTime());
      return getLang("activity_1430", formatTime(double(seconds)));
    };
  }
  return days;
}

// Whether the task is done; an expired one says so on its button.
NodeRef taskStanding(const Context& context, const Goal& goal) {
  if (!context.state.hasDetail || goal.status == ActExpired) return nullptr;
  const bool isDone = goal.status != ActUnmet;
  return make<Label>(getLang(isDone ? "common_10026" : "common_10045"),
                     look::bodyText(16, isDone ? COLOR_2 : COLOR_6));
}

NodeRef tasksOfDay(const Context& context, int day) {
  Nodes parts;
  for (const Goal& goal : allGoals(context.state)) {
    if (dayOfKey(goal.key) != day) continue;
    // The bonus gets a large panel in place of a row, and skips the standing and the countdown.
    if (goal.number == DayBonus) {
      parts.push_back(prizePanel(context, goal,
                                 {.title = getLang(goal.title),
                                  .picture = make<Sprite>(look::festive::heroPicture(
                                      {.palette = "gold", .hero = "chest"}, 120))}));
      continue;
    }
    parts.push_back(goalRow(context, goal, taskStanding(context, goal)));
    parts.push_back(onlineLeft(context.state, goal));
  }
  return below(std::move(parts));
}

const ViewRow dayTasks(YYHD_DAY_TASKS,
                       {.pages = choicePage({.choices = lockedDayTabs, .content = tasksOfDay})});

NodeRef welfareOfDay(const Context& context, int day) {
  const auto& state = context.state;
  const auto gifts = packsOf(state, offersOf(state));
  Nodes parts;
  parts.push_back(heroOn(recipeOf(state).palette, "gift",
                         {context.width - 28, heroHeight(gifts.empty() ? 230 : 180)}));
  // Day 5 seen on day 3 says 2.
  if (state.hasDetail && day > state.param(1))
    parts.push_back(frameText(context, getLang("activity_1477", day - state.param(1))));
  for (const Goal& goal : allGoals(state)) {
    if (dayOfKey(goal.key) != day) continue;
    PrizePanel panel{.title = getLang(goal.title), .under = onlineLeft(state, goal)};
    if (goal.number == DayLogin) {
      panel.text = getLang("activity_login_text");
      panel.picture = look::item(5, "calendar");
    } else if (goal.number == DayOnline) {
      panel.text = onlineText(goal.need);
      panel.picture = look::item(5, "stopwatch");
    } else {
      panel.text = getLang("activity_1474");
      panel.picture = look::item(5, "gold-stack");
    }
    parts.push_back(prizePanel(context, goal, std::move(panel)));
  }
  // Packs carry the number of their day, so only those of the open tab are listed, below the
  // goals.
  for (const Pack& gift : gifts)
    if (gift.number == day) parts.push_back(packRow(context, offersOf(state), gift));
  return below(std::move(parts));
}

// Returns a fresh view at each call, so the three activities below share one layout without
// sharing an object.
OwnView welfareView() {
  return {
      .pages = choicePage(
          {.choices = dayTabs, .content = welfareOfDay, .first = presentDay, .keepsFirst = true})};
}

const ViewRow firstWeek(YYHD_WEEK_WELFARE, welfareView());
const ViewRow laterWeek(YYHD_WEEK_GIFTS, welfareView());
const ViewRow mergeWeek(YYHD_ACT_12122_ID, welfareView());

}  // namespace
}  // namespace kite::activity
