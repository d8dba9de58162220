/*
 * Gives activities a time window for each player, counted from the first login or the latest
 * return. Both wrappers take a set of rules, replace who it is open to and its span, and hand it
 * back; the one for returners also wraps `update` to reset old progress.
 */
#include "server/activity/task/spans.h"

#include "server/activity/returning.h"
#include "server/login/online_time.h"

namespace server {

void runFrom(Run& run, std::int32_t firstDay, int playDays, int claimDays) {
  auto& icon = run.state.icon;
  icon.time1 = std::int64_t(timeOn(firstDay));
  // The ends are exclusive: from day 100 with 7 days of play and 2 for claims, play ends as day
  // 107 begins and claims as day 109 begins.
  icon.time2 = std::int64_t(timeOn(firstDay + playDays));
  icon.time3 = std::int64_t(timeOn(firstDay + playDays + claimDays));
}

ActivityRules forNewcomers(int playDays, int claimDays, ActivityRules rules) {
  rules.isOpenTo = [days = playDays + claimDays](const Player& p) {
    return dayOf(p.world) < firstLoginDay(p) + days;
  };
  rules.span = [=](Run& run) { runFrom(run, firstLoginDay(run.p), playDays, claimDays); };
  return rules;
}

namespace {

// The last row for players who were away at least so long.
std::int32_t gradeAfter(const ActivityState& state, std::int32_t daysAway) {
  std::int32_t grade = 1;
  // Relies on rows in ascending order of days. With rows of 7, 15 and 30, 20 days away give the
  // second; fewer than 7 keep grade 1.
  for (Cell row : state.table().entries())
    if (row["lixian_day"].number() <= daysAway) grade = std::int32_t(row.key());
  return grade;
}

}  // namespace

ActivityRules forReturners(ActivityRules rules) {
  rules.isOpenTo = isReturning;
  rules.span = [](Run& run) {
    run.state.icon.dangCi = gradeAfter(run.state, daysAwayOf(run.p));
    runFrom(run, dayOf(returnedAt(run.p)), welcomeDays);
  };
  rules.update = [then = rules.update](Run& run) {
    const auto day = dayOf(returnedAt(run.p));
    if (run.number("returnDay") != day) {
      // Clears `returnDay` too, so the day is stored afterwards, and the wrapped update runs last,
      // on the fresh progress.
      run.changeProgress() = {};
      run.set("returnDay", day);
    }
    if (then) then(run);
  };
  return rules;
}

}  // namespace server
