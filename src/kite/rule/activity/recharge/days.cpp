/*
 * Describes the activities that reward recharging on separate days, from streaks to grids of
 * boxes. A row joins such parts as goals, a single prize and a link, and names the counts that
 * measure them. Where a count depends on the goal's number or on the table, an `adjust` function
 * sets it from the activity's state.
 */
#include "kite/rule/activity/recharge/tiers.h"

// The activities that count the days on which the player recharges.
namespace kite::activity {
namespace {

using namespace GameDef;

// The final prize is an item whose contents the page shows.
const ActivityRow streak({
    .id = YYHD_CONTINUOUS_CHARGE,
    .parts = {singleGoal({.key = streakPrizeKey,
                          .reward = "reward",
                          .title = "act12025_prize",
                          .counts = own("completeDays"),
                          .need = [](auto&) { return streakDays; }}),
              OwnPart{goalsTab, "days"}, Link{.way = toRecharge()}},
    .params = {{2, dayOfRun()}},
});

// Goal 3 gets the count of day 3 alone. Parameter 1 is the day of the run, so on day 3 the goals
// of days 1 and 2 are expired and that of day 3 is not.
void asDay(const ActivityState& state, Goal& day) {
  day.counts = rechargedOnDay(day.number);
  day.isExpired = day.number < state.param(1);
}

// The prize asks for as many complete days as the row has `chongzhi_` amounts, the same series
// that makes the daily goals. `asDay` relies on parameter 1 being set here.
const ActivityRow fiveDays({
    .id = YYHD_FIVE_DAYS,
    .period = Period::Whole,
    .periodTexts = {"activity_1032"},
    .parts = {Goals{.need = "chongzhi_",
                    .title = "activity_day",
                    .rule = GoalRule::RowStatus,
                    .adjust = asDay},
              singleGoal({.key = fiveDaysPrizeKey,
                          .reward = "spereward",
                          .title = "act12112_prize",
                          .counts = own("completeDays"),
                          .need =
                              [](auto& state) { return std::ssize(state.series("chongzhi_")); }}),
              Link{.way = toRecharge()}},
    .params = {{1, dayOfRun()}},
});

// The daily gift gives no `need`, so singleGoal asks for 1 of today's count.
const ActivityRow rechargeDays({
    .id = YYHD_RECHARGE_DAYS,
    .period = Period::Whole,
    .parts = {singleGoal({.key = 21,
                          .reward = "dayreward",
                          .title = "activity_1576",
                          .counts = daily(Deed::Recharged),
                          .heading = "activity_1575",
                          .isDaily = true}),
              Goals{
                  .counts = daysWith(Deed::Recharged), .counterIn = 1, .heading = "activity_1577"},
              Link{.way = toRecharge()}},
});

const ActivityRow threeDays({
    .id = YYHD_THREE_DAYS,
    .periodTexts = {"activity_1032"},
    .parts = {singleGoal({.key = 30,
                          .reward = "txreward",
                          .title = "activity_1742",
                          .counts = daysWith(Deed::Recharged),
                          .need = [](auto& state) { return state.cell("recharge").number(); },
                          .go = toRecharge(),
                          .counterIn = 1}),
              Goals{.title = "activity_1606", .counts = recharged(), .counterIn = 2}},
});

// Milestone k of tab t has the key 10 t + k.
Goals milestones(int tab) {
  // Tab 2 reads `day_2` and `leireward_2` and has the keys 21, 22 and so on; an eleventh milestone
  // in tab 1 would also get 21.
  const auto number = std::to_string(tab);
  return {.need = "day_" + number,
          .reward = "leireward_" + number,
          .title = "activity_1775",
          .keyBase = 10 * tab,
          .rule = GoalRule::RowStatus,
          .adjust = [tab](const ActivityState& state, Goal& goal) {
            // A day counts by the tab's own amount in `num_`, the series that also sets the daily
            // goals, so the count has to wait for the row.
            goal.counts = daysPaying(state.row().at("num_", tab).number());
          }};
}

const ActivityRow dailyRecharge({
    .id = YYHD_DAILY_RECHARGE,
    .period = Period::Countdown,
    .parts = {Goals{.need = "num_",
                    .reward = "dayreward_",
                    .title = "activity_1777",
                    .rule = GoalRule::RowStatus,
                    .counts = creditsPaidToday(),
                    .counterIn = 3,
                    .isDaily = true},
              milestones(1), milestones(2), Link{.way = toRecharge()}},
});

// The boxes stand row by row: a row for each amount of gold, a column for each number of days.
void asBox(const ActivityState& state, Goal& box) {
  // At least 1, since an empty `days` list would otherwise mean a division by zero.
  const auto columns = std::max<std::int64_t>(state.cell("days").size(), 1);
  // Cells count from 1, hence the shift down and up again: with three columns, box 5 takes 4 % 3 +
  // 1 = 2 and 4 / 3 + 1 = 2, the second number of days and the second amount.
  box.need = state.cell("days")[(box.number - 1) % columns + 1].number();
  box.counts = daysRecharging(state.cell("jinbi")[(box.number - 1) / columns + 1].number());
}

Activity grid(std::int32_t id) {
  return {.id = id,
          .parts = {TextLine{goalsTab, "activity_1893", 2},
                    Goals{.reward = "reward", .rule = GoalRule::RowStatus, .adjust = asBox},
                    Link{.way = toRechargeClosing()}},
          .params = {{2, daily(Deed::Recharged)}}};
}
const ActivityRow firstGrid(grid(rechargeGridActivities[0]));
const ActivityRow secondGrid(grid(rechargeGridActivities[1]));

}  // namespace
}  // namespace kite::activity
