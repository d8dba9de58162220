/*
 * Works out rewards for days logged in, time spent online and recharges. Most rules write values
 * into the run's state before or after the goals are read, and expectOnline arranges for the
 * client to be told again when an online goal is due. Online time keeps growing without any
 * request, so parameters carry a time along with the seconds or in place of them. The welcome for
 * returning players takes over its claims itself, because its chests share one row and its form
 * needs a name.
 */
#include "kite/rule/activity/sign_in/days.h"

#include "kite/message/activity/sign_in.h"
#include "kite/rule/activity/special/ids.h"
#include "server/activity/claims.h"
#include "server/activity/returning.h"
#include "server/activity/task/spans.h"
#include "server/answer.h"
#include "server/login/online_time.h"
#include "server/names.h"

// Rewards for days and for time online.
namespace server {
namespace {

using namespace GameDef;
using Counted = std::optional<std::int64_t>;

constexpr int week = 7;

// Needs an activity with a goals part, since the result is dereferenced unchecked; the first such
// part is used. The goals reflect the state at the time of the call.
std::vector<Goal> goalsIn(const Run& run) {
  const auto part =
      std::ranges::find_if(run.activity.parts, [](auto& each) { return !!each.goals; });
  return goalsOf(run.state, *part->goals);
}

// When a count of online seconds will have reached the need, if the player stays. The client is
// told again then.
std::int64_t expectOnline(Run& run, std::int64_t seconds, std::int64_t need) {
  // With the clock at 1000, 200 seconds online and a need of 500, this is 1300. Once the need is
  // met, the time is not in the future and no reminder is set.
  const auto time = std::int64_t(run.p.world.now) + need - seconds;
  if (seconds < need) run.remindAt(double(time));
  return time;
}

// Programs that go day by day.

std::int64_t doneOnDay(const Run& run, std::int32_t day, std::int32_t style) {
  // Day 1 is the date on which the run starts, so a run from date 100 has its day 3 on date 102.
  const auto date = dayOf(double(run.state.icon.time1)) + day - 1;
  if (style == DayOnline) return onlineSeconds(run.p, {date, date});
  return counted(run.p.state(), style == DayLogin ? Deed::LoginDay : Deed::Recharged, {date, date});
}

// The rows get their values before the goals are read, because these decide what has expired.
void showDays(Run& run) {
  run.state.setParam(1, run.day());
  const auto goals = goalsIn(run);
  std::set<std::int32_t> unfinishedDays;
  for (const Goal& goal : goals) {
    // The bonus depends on the other goals of its day, so it has to wait for the second loop.
    if (goal.number == DayBonus) continue;
    const auto day = dayOfKey(goal.key);
    // A locked goal counts as nothing done, so it also holds back the bonus of its day.
    const auto done = !goal.locked.empty() ? 0 : doneOnDay(run, day, goal.number);
    // Capped at the need, so 5000 seconds for a need of 3600 show as 3600.
    run.state.put(goal.key).value = std::min(done, goal.need);
    if (done < goal.need) unfinishedDays.insert(day);
    if (goal.number == DayOnline && day == run.day() && done < goal.need)
      run.state.setParam(2, expectOnline(run, done, goal.need));
  }
  // The bonus gets 1 if no other goal of its day is unfinished, and 0 otherwise.
  for (const Goal& goal : goals)
    if (goal.number == DayBonus)
      run.state.put(goal.key).value = !unfinishedDays.contains(dayOfKey(goal.key));
}

// A value of 0 gives tier 1, a value of 1 gives tier 2. This runs as detail, when the values of
// the rows are final.
void showGiftTiers(Run& run) {
  for (auto& row : run.state.detail.detailList)
    if (run.id != YYHD_DAY_TASKS && placeOfKey(row.index) == WelfareGift)
      row.subStatus = {row.value + 1};
}

// The name of an own count here is the key of a row, written as a number. The count hands back the
// value that showDays put into that row, which is why prepare has to fill the rows first.
ActivityRules dayByDay() {
  return {.count = [](Run& run, const std::string& key) { return run.state.value(std::stoi(key)); },
          .prepare = showDays,
          .detail = showGiftTiers};
}

const RulesRow dayTasks(YYHD_DAY_TASKS, forNewcomers(week, 1, dayByDay()));
// The gifts stay on sale for a day after the last goals.
const RulesRow firstWeek(YYHD_WEEK_WELFARE, forNewcomers(week + 1, 0, dayByDay()));
const RulesRow laterWeek(YYHD_WEEK_GIFTS, dayByDay());
const RulesRow mergeWeek(YYHD_ACT_12122_ID, dayByDay());
// A newcomer has two weeks to collect its seven days.
const RulesRow sevenDays(YYHD_ACT_12173_ID,
                         forNewcomers(2 * week, 0, {.prepare = [](Run& run) {
                                        // The run outlasts the rewards, so the two tracks stop at
                                        // the seventh day: on day 10, a count of 10 becomes 7.
                                        for (int track : {1, 2})
                                          run.state.setParam(
                                              track,
                                              std::min<std::int64_t>(run.state.param(track), week));
                                      }}));
const RulesRow festivalLogin(YYHD_DUANWU_LOGIN,
                             {.prepare = [](Run& run) { run.state.icon.param = run.day(); }});

// Gifts for the time online today.

Counted onlineToday(Run& run, const std::string&) {
  return onlineSeconds(run.p, today(run.p.world));
}

void showReachedChests(Run& run) {
  const auto seconds = *onlineToday(run, {});
  const auto goals = goalsIn(run);
  // Only the first unmet goal gets a reminder. It has to be found before the next step removes the
  // unmet rows from the state.
  if (const auto next = std::ranges::find(goals, ActUnmet, &Goal::status); next != goals.end())
    expectOnline(run, seconds, next->need);
  std::erase_if(run.state.detail.detailList, [](auto& row) { return row.status == ActUnmet; });
  run.state.setParam(1, seconds);
  run.state.setParam(2, std::int64_t(run.p.world.now));
}

const RulesRow onlineGifts(YYHD_ONLINE_GIFT, {.count = onlineToday, .detail = showReachedChests});

// The first parameter is the time at which the first row that is not claimed is due.
void showNextReward(Run& run) {
  const auto seconds = *onlineToday(run, {});
  const auto goals = goalsIn(run);
  // Going backwards, each unclaimed goal overwrites the parameter, so the first one in order has
  // the last word. With needs of 300 and 600, the first claimed, 400 seconds online and the clock
  // at 1000, it ends as 1200.
  for (auto goal = goals.rbegin(); goal != goals.rend(); ++goal)
    if (goal->status != ActClaimed) run.state.setParam(1, expectOnline(run, seconds, goal->need));
}

void tellNextReward(Run& run, const ActRewardDrawReq&, ActRewardDrawRsp& answer) {
  // The state was read before the claim; only a new reading moves the parameter on to the next
  // reward.
  run.read();
  answer.param1 = std::to_string(run.state.param(1));
}

const RulesRow onlineRewards(YYHD_ACT_12110_ID, {.count = onlineToday,
                                                 .detail = showNextReward,
                                                 .claimed = tellNextReward});

// The welcome for returning players. The second parameter tells when the online time was counted.

void showWelcome(Run& run) {
  const auto seconds = onlineSeconds(run.p, since(returnedAt(run.p)));
  const auto claimed = run.taken(welcomeChestsRow);
  run.state.setParam(1, daysAwayOf(run.p));
  run.state.setParam(2, std::int64_t(run.p.world.now));
  // The status holds the number of chests claimed and the value the seconds online, which
  // claimNextChest reads back.
  run.state.put(welcomeChestsRow) = {welcomeChestsRow, std::int32_t(claimed), seconds};
  run.state.put(welcomeFormRow).value1 = nameToday(run.p.world, run.text("friend"));
  const auto times = run.state.series("time_");
  const auto isAhead = [=](Cell time) { return time.number() > seconds; };
  if (const auto next = std::ranges::find_if(times, isAhead); next != times.end())
    expectOnline(run, seconds, next->number());
  // The number of claimed chests is also the position of the next one, counted from 0: after two
  // claims, times[2] belongs to the third. Once all are claimed, the check keeps the index in
  // range.
  if (claimed < std::ssize(times))
    run.state.icon.num += seconds >= times[std::size_t(claimed)].number();
}

// Chests are claimed strictly in order, all under one key: with two taken, the third is next. Past
// the last chest there is no need in the table, and this is tested first, so the answer is that
// all is claimed.
void claimNextChest(Run& run) {
  const auto chest = run.taken(welcomeChestsRow) + 1;
  const Cell need = run.state.row().at("time_", chest);
  const bool isDue = run.state.value(welcomeChestsRow) >= need.number();
  claimGoal(run, {.key = welcomeChestsRow,
                  .reward = run.state.row().at("olaward_", chest).items(),
                  .status = !need   ? ActClaimed
                            : isDue ? ActClaimable
                                    : ActUnmet});
}

// The stored name doubles as the mark that the reward was given, so a second try in the same run
// is refused. It is saved as the role has it, not as it was typed.
void nameFriend(Run& run, const std::string& name) {
  if (!run.text("friend").empty()) refuse(Code::ActivityClaimed);
  const RoleId named = roleNamed(run.p.world, name);
  if (named == 0) refuse(Code::WelcomeUnknownName);
  if (named == run.p.id) refuse(Code::WelcomeOwnName);
  run.setText("friend", roleAt(run.p.world, named).jueSeMing);
  run.give(run.state.cell("relate_1").items());
}

// True keeps the descriptor from answering as well; claims on any other row are left to it.
bool claimWelcome(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  if (request.index == welcomeChestsRow) claimNextChest(run);
  if (request.index == welcomeFormRow) nameFriend(run, request.param1);
  return request.index == welcomeChestsRow || request.index == welcomeFormRow;
}

const RulesRow welcome(YYHD_ACT_12129_ID,
                       forReturners({.detail = showWelcome,
                                     .claim = claimWelcome,
                                     .ends = byClaims({{welcomeChestsRow, 0}})}));

}  // namespace
}  // namespace server
