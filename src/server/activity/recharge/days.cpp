/*
 * Answers the named counts that recharge activities ask for, by cutting a run into calendar days
 * and looking up in the player's deeds what each day brought. Days are numbered from 1, the day of
 * the run's `time1`. countRecharges reads a name and picks the count; the streak and the five-day
 * rules wrap it with withCompleteDays to add one more name. The prepare hooks fill rows and
 * parameters from the same counts.
 */
#include <sstream>

#include "kite/rule/activity/recharge/tiers.h"
#include "server/activity/run.h"
#include "server/answer.h"

// The activities that count recharges by the server's days.
namespace server {
namespace {

using namespace GameDef;

constexpr std::int64_t centsOfCredit = 100;

std::int32_t daysOfPlay(const Run& run) {
  // The end is exclusive: the second taken off keeps a run that ends at midnight from counting the
  // day that begins then. From day 10 to the midnight that opens day 17 this gives 16 - 10 + 1 =
  // 7.
  return dayOf(double(run.state.icon.time2) - 1) - dayOf(double(run.state.icon.time1)) + 1;
}

std::int64_t countOnDay(const Run& run, DeedName deed, std::int64_t dayOfRun) {
  // Deeds done after the run must not fill a day, so days past its end count as nothing.
  if (dayOfRun > daysOfPlay(run)) return 0;
  const auto day = dayOf(double(run.state.icon.time1)) + std::int32_t(dayOfRun) - 1;
  return counted(run.p.state(), deed, Days{day, day});
}

std::int64_t daysReaching(const Run& run, DeedName deed, std::int64_t least) {
  std::int64_t days = 0;
  // Stops at today's number. With a `least` of 0 even a day without deeds counts.
  for (int day = 1; day <= run.day(); ++day) days += countOnDay(run, deed, day) >= least;
  return days;
}

// Works out the counts of kite/rule/activity/recharge/tiers.h.
std::optional<std::int64_t> countRecharges(Run& run, const std::string& name) {
  std::string what;
  std::int64_t number = 0;
  // A name is a word, for some counts with a number after a space: "daysPaying 6" is compared as
  // 600 cents. Without a number, 0 stays.
  std::istringstream(name) >> what >> number;
  if (what == "dayOfRun") return run.day();
  if (what == "rechargedOnDay") return countOnDay(run, Deed::Recharged, number);
  if (what == "daysRecharging") return daysReaching(run, Deed::Recharged, number);
  if (what == "daysPaying") return daysReaching(run, Deed::Paid, number * centsOfCredit);
  if (what == "creditsPaid") return run.count(during(Deed::Paid)) / centsOfCredit;
  if (what == "creditsPaidToday") return run.count(daily(Deed::Paid)) / centsOfCredit;
  return {};
}

// A count of the days for which `isComplete` holds, beside the usual ones.
auto withCompleteDays(bool (*isComplete)(Run&, int day)) {
  return [isComplete](Run& run, const std::string& name) -> std::optional<std::int64_t> {
    if (name != "completeDays") return countRecharges(run, name);
    std::int64_t days = 0;
    for (int day = 1; day <= run.day(); ++day) days += isComplete(run, day);
    return days;
  };
}

// Seven days in a row, of which a missed one can be made up with gold.

bool isStreakDayComplete(Run& run, int day) {
  // A day that was made up counts by its taken mark, though its recharge stays too low. The cap
  // keeps a longer run from adding further days.
  return day <= streakDays && (run.taken(day) > 0 || countOnDay(run, Deed::Recharged, day) >=
                                                         run.state.cell("chongzhi").number());
}

void showStreak(Run& run) {
  for (int day = 1; day <= streakDays; ++day) {
    ActDetailRow& row = run.state.put(day);
    row.value = countOnDay(run, Deed::Recharged, day);
    // Claimable means here that a missed day can be made up; today and the days to come stay
    // unmet.
    row.status = isStreakDayComplete(run, day) ? ActClaimed
                 : day < run.day()             ? ActClaimable
                                               : ActUnmet;
  }
}

bool makeUpDay(Run& run, const ActRewardDrawReq& request, ActRewardDrawRsp&) {
  if (request.index == streakPrizeKey) return false;
  // Together with showStreak this lets only missed days of the past be bought. The mark set below
  // under the day's own number is what isStreakDayComplete looks for.
  if (run.state.status(request.index) != ActClaimable) refuse(Code::ActivityLocked);
  run.takeGold(run.state.cell("buqian").number());
  run.markTaken(request.index);
  return true;
}

const RulesRow streak(YYHD_CONTINUOUS_CHARGE, {.count = withCompleteDays(isStreakDayComplete),
                                               .prepare = showStreak,
                                               .claim = makeUpDay});

bool hasMetDay(Run& run, int day) {
  const Cell need = run.state.row().at("chongzhi_", day);
  // A day without a need in the row is never complete, whatever was recharged.
  return need && countOnDay(run, Deed::Recharged, day) >= need.number();
}

const RulesRow fiveDays(YYHD_FIVE_DAYS, {.count = withCompleteDays(hasMetDay)});

// The parameter of each tab names the milestone that the player is working on.
void showMilestones(Run& run) {
  for (int tab : {1, 2}) {
    const auto days = run.count(daysPaying(run.state.row().at("num_", tab).number()));
    const auto needs = run.state.row().at("day_", tab).numbers();
    // One more than the milestones reached: needs of 3, 7 and 15 with 8 days paid give 1 + 2 = 3.
    // Once all are reached it points one past the last.
    run.state.setParam(tab, 1 + std::ranges::count_if(needs, [&](auto n) { return n <= days; }));
  }
}

const RulesRow dailyRecharge(YYHD_DAILY_RECHARGE,
                             {.count = countRecharges, .prepare = showMilestones});
const RulesRow smallGifts(YYHD_SMALL_GIFTS, {.count = countRecharges});

void showGridCounters(Run& run) {
  for (Cell gold : run.state.cell("jinbi").entries()) {
    run.state.put(gridCounterBase + std::int32_t(gold.key())).value =
        run.count(daysRecharging(gold.number()));
  }
}

const RulesRow firstGrid(rechargeGridActivities[0],
                         {.count = countRecharges, .prepare = showGridCounters});
const RulesRow secondGrid(rechargeGridActivities[1],
                          {.count = countRecharges, .prepare = showGridCounters});

}  // namespace
}  // namespace server
