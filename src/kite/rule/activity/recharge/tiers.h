#pragma once
#include "kite/rule/activity/descriptor.h"
#include "kite/rule/activity/recharge/ids.h"

// What the activities that reward recharging have in common.
namespace kite::activity {

inline constexpr auto goalsTab = "activity_tab_goals", shopTab = "activity_tab_shop";

// The gold that was bought, and spent, while the activity is played.
Count recharged();
Count goldSpent();
// The server works these out for the activities of server/activity/recharge/days.cpp.
Count dayOfRun();
Count rechargedOnDay(int day);            // of the run
Count daysRecharging(std::int64_t gold);  // the days of the run with at least so much
Count daysPaying(std::int64_t credits);   // the same in money
Count creditsPaid();
Count creditsPaidToday();

Way toRechargeClosing(std::string window = "CoreOperationsMod", std::int32_t index = 2);

// A goal that stands alone. Without anything to count it can be claimed at once.
struct SingleGoal {
  std::int32_t key = 1;
  std::string reward;  // a column
  std::string title;   // text key
  Count counts = {};
  std::function<std::int64_t(const ActivityState&)> need = {};  // absent: 1
  Way go = {};
  std::string heading = {};
  GoalLayout layout = GoalLayout::List;
  bool isDaily = false;
  int counterIn = 0;  // with one, it needs no row before it is claimed
};
Goals singleGoal(SingleGoal single);

// The recharge tab of the special sales.
Goals rechargeTargets(std::string tab);

// The experience that a player gets on top, in 1/10000, by the levels above the world level.
std::int64_t getExpBonusValue(const ActivityState& state, std::int64_t levelGap);

// The present stage of the merit track (1) and of the recharge track (2) of the monthly tracks.
std::vector<Goal> monthlyTracks(const ActivityState& state);

// When a red envelope that was given at that time opens: at night it waits for the next opening
// hour. Each side names the midnight before a time by its own clock.
double envelopeOpens(const ActivityState& state, double givenAt,
                     const std::function<double(double time)>& midnightBefore);

// Keys of rows and claims beside the numbered tiers.
inline constexpr std::int32_t streakDays = 7, streakPrizeKey = 11, fiveDaysPrizeKey = 100,
                              gridCounterBase = 100, envelopeKey = 100, luckGiftBase = 10;

}  // namespace kite::activity
