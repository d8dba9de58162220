/*
 * Builds goals and packs for activities that go by days or by time online. Many of their keys come
 * from keyOfDay(), out of a day or a track and a place in it, and progress is looked up under the
 * same key, so builders and lookups must agree on it. goalOfDay() applies the calendar to single
 * goals, with the present day in parameter 1. The sign-in tracks are described by columns instead,
 * and firstSignInDay() finds the day to show in them.
 */
#include "kite/rule/activity/sign_in/days.h"

#include "kite/rule/activity/special/ids.h"

namespace kite::activity {
namespace {

using namespace GameDef;

constexpr auto goalsTab = "activity_tab_goals";
constexpr int week = 7;

// The server counts such a goal by its key. It can be earned on its own day only.
Goal goalOfDay(const ActivityState& state, std::int32_t day, std::int32_t place, Goal goal) {
  goal.key = keyOfDay(day, place);
  goal.counts = own(std::to_string(goal.key));
  if (day > state.param(1)) goal.locked = "activity_day_ahead";
  // The caller must have set `need` already. On day 3, a goal of day 2 that stands at 3 of 5 has
  // expired, while one at 5 of 5 has not.
  goal.isExpired = day < state.param(1) && state.value(goal.key) < goal.need;
  return goal;
}

// `number` holds the style of each task.
std::vector<Goal> dayTasks(const ActivityState& state) {
  auto rows = state.rows();
  // The places, and with them the keys, follow from this order. Rows of the same day and style
  // stay as the table has them; another order would tie the progress to the wrong task.
  std::ranges::stable_sort(
      rows, {}, [](Cell row) { return std::pair(row["starlevel"].id(), row["style"].id()); });
  std::map<std::int32_t, std::int32_t> places;
  std::vector<Goal> goals;
  for (Cell row : rows) {
    const auto day = row["starlevel"].id(), style = row["style"].id();
    Way go = style == DayRecharge ? toRecharge() : Way();
    go.label = "activity_1435";
    // A new day starts at 0 in the map, so its first task gets place 1. Two tasks of day 2 have
    // the keys keyOfDay(2, 1) and keyOfDay(2, 2).
    goals.push_back(goalOfDay(state, day, ++places[day],
                              {.need = row["canshu"].number(),
                               .reward = row["gift"].items(),
                               .title = row["renwudesc"].text(),
                               .go = go,
                               .number = style}));
  }
  return goals;
}

const ActivityRow dayByDay({
    .id = YYHD_DAY_TASKS,
    .period = Period::Phases,
    .parts = {OwnPart{goalsTab},
              Goals{.rule = GoalRule::RowStatus, .layout = GoalLayout::Hidden, .read = dayTasks}},
});

// Without a time online, a login is enough for the first reward of a day.
std::vector<Goal> welfareGoals(const ActivityState& state) {
  std::vector<Goal> goals;
  for (int day = 0; Cell reward : state.series("zxreward_")) {
    ++day;
    const Cell time = state.row().at("time_", day);
    // A day without `time_` needs a count of 1, and its title and style become those of a login;
    // the key stays the same.
    goals.push_back(goalOfDay(state, day, WelfareOnline,
                              {.need = time ? time.number() : 1,
                               .reward = reward.items(),
                               .title = time ? "activity_1472" : "activity_login_reward",
                               .number = time ? DayOnline : DayLogin}));
    goals.push_back(goalOfDay(state, day, WelfareRecharge,
                              {.need = 1,
                               .reward = state.row().at("screward_", day).items(),
                               .title = "activity_1473",
                               .go = toRecharge(),
                               .number = DayRecharge}));
  }
  return goals;
}

// The gift's row tells the tier of the next purchase.
std::int64_t giftsBought(const ActivityState& state, std::int32_t key) {
  const auto* row = state.find(key);
  if (!row) return 0;
  // Tier 3 in `subStatus` means 2 purchases. A row without it holds the count itself, and a
  // missing row means none.
  return row->subStatus.empty() ? row->value : std::max<std::int64_t>(row->subStatus[0] - 1, 0);
}

// The gifts of past days stay on sale.
std::vector<Pack> welfareGifts(const ActivityState& state) {
  std::vector<Pack> packs;
  for (int day = 0; Cell tiers : state.series("gift_")) {
    const Cell prices = state.row().at("price_", ++day);
    const auto key = keyOfDay(day, WelfareGift);
    const auto bought = giftsBought(state, key);
    // There is one purchase for each price: with 3 prices and 1 bought, the second tier is offered
    // at the second price.
    packs.push_back({.key = key,
                     .title = "activity_1475",
                     .goods = tiers.step(bought + 1).items(),
                     .price = {{ITEM_GOLD, prices.step(bought + 1).number()}},
                     .limit = prices.size(),
                     .bought = bought,
                     .isSteady = false,
                     .locked = day > state.param(1) ? "error_23104" : "",
                     .number = day});
  }
  return packs;
}

// Three activities share this layout and differ by id alone.
Activity weekOfWelfare(std::int32_t id) {
  return {
      .id = id,
      .period = Period::Countdown,
      .parts = {
          OwnPart{goalsTab},
          Goals{.rule = GoalRule::RowStatus, .layout = GoalLayout::Hidden, .read = welfareGoals},
          Offers{.layout = OfferLayout::Hidden, .read = welfareGifts}}};
}

const ActivityRow firstWeek(weekOfWelfare(YYHD_WEEK_WELFARE));
const ActivityRow laterWeek(weekOfWelfare(YYHD_WEEK_GIFTS));
const ActivityRow mergeWeek(weekOfWelfare(YYHD_ACT_12122_ID));

const ActivityRow weekOfLogins({
    .id = YYHD_WEEK_LOGIN,
    .parts = {Goals{.need = "",
                    .reward = "day_",
                    .title = "common_10064",
                    .rule = GoalRule::RowStatus,
                    .counts = daysWith(Deed::LoginDay),
                    .layout = GoalLayout::Featured,
                    .showsProgress = false,
                    .adjust =
                        [](auto&, Goal& day) {
                          if (day.number == week) day.title = "activity_1806";
                        }}},
});

// The track's number picks its columns, its key base and its counter. Track 2 reads day2_, and its
// day 3 belongs under keyOfDay(2, 3), where firstSignInDay() looks for it.
Goals signInTrack(int track, DeedName deed) {
  return {.need = "",
          .reward = "day" + std::to_string(track) + "_",
          .title = "common_10064",
          .keyBase = keyOfDay(track, 0),
          .rule = GoalRule::RowStatus,
          .counts = daysWith(deed),
          .counterIn = track,
          .layout = GoalLayout::Hidden};
}

const ActivityRow sevenDays({
    .id = YYHD_ACT_12173_ID,
    .period = Period::Countdown,
    .screen = "SevenDaysSignMod",
    .parts = {signInTrack(1, Deed::LoginDay), signInTrack(2, Deed::Recharged)},
});

std::vector<Goal> festivalDay(const ActivityState& state) {
  // The record's parameter picks the step of the reward, so a single goal with key 1 serves for
  // each day.
  return {{.key = 1,
           .need = 1,
           .reward = state.cell("qdreward").step(state.icon.param).items(),
           .title = "act12048_today"}};
}

// The recharge tiers have the key base 10, which keeps them apart from key 1 of the login goal.
const ActivityRow festivalLogin({
    .id = YYHD_DUANWU_LOGIN,
    .periodTexts = {"activity_1225"},
    .parts = {Goals{.rule = GoalRule::RowStatus,
                    .counts = daily(Deed::LoginDay),
                    .isDaily = true,
                    .layout = GoalLayout::Featured,
                    .read = festivalDay},
              Goals{.need = "shouchong_",
                    .reward = "screward_",
                    .title = "activity_1216",
                    .keyBase = 10,
                    .rule = GoalRule::RowStatus,
                    .counts = during(Deed::Recharged),
                    .heading = "act12048_tiers"},
              Link{.way = {.screen = "RechargeMod",
                           .index = 2,
                           .label = "activity_1007",
                           .closes = "CoreOperationsMod"}}},
});

// Both activities that use these goals read the same counter of time online; they differ in their
// columns.
Goals onlineGoals(std::string need, std::string reward) {
  return {.need = std::move(need),
          .reward = std::move(reward),
          .rule = GoalRule::RowStatus,
          .counts = own("online"),
          .isDaily = true,
          .layout = GoalLayout::Hidden};
}

const ActivityRow onlineGifts({
    .id = YYHD_ONLINE_GIFT,
    .period = Period::Whole,
    .parts = {OwnPart{goalsTab, "chests"}, onlineGoals("gifttime_", "reward_")},
});

const ActivityRow onlineRewards({
    .id = YYHD_ACT_12110_ID,
    .ignoresGrade = true,
    .parts = {OwnPart{goalsTab, "rows"}, onlineGoals("*time", "*wzreward")},
    .claimed =
        [](auto& claim, auto& state) {
          // atoll() gives 0 for text that is empty or doesn't begin with a number, and the stored
          // parameter then stays as it is.
          if (const auto next = std::atoll(claim.param1.c_str())) state.detail.param1 = next;
          return false;
        },
});

const ActivityRow welcomeBack({
    .id = YYHD_ACT_12129_ID,
    .period = Period::Countdown,
    .parts = {TextLine{"activity_1516", "activity_1596", 1},
              Goals{.tab = "activity_1516",
                    .need = "",
                    .reward = "award_",
                    .title = "activity_1519",
                    .rule = GoalRule::RowStatus,
                    .counts = daysWith(Deed::LoginDay),
                    .showsProgress = false},
              TextLine{"activity_1517", "activity_1596", 1}, OwnPart{"activity_1517", "chests"},
              OwnPart{"activity_1518"}},
});

}  // namespace

int firstSignInDay(const ActivityState& state, int track) {
  // Kept within 1 to 7: a parameter of 0 gives day 1, and one of 9 gives day 7.
  const auto today = int(std::clamp<std::int64_t>(state.param(track), 1, week));
  const auto isDue = [&](int day) { return state.status(keyOfDay(track, day)) == ActClaimable; };
  // Today wins if it can be claimed, then the earliest day that can. With today at 5 and already
  // claimed, and days 2 and 3 claimable, the result is 2; with none claimable it is 5.
  for (int day = 1; day <= week && !isDue(today); ++day)
    if (isDue(day)) return day;
  return today;
}

}  // namespace kite::activity
