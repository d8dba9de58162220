#pragma once
#include "kite/rule/activity/descriptor.h"
#include "kite/rule/activity/task/ids.h"

// Activities that go day by day keep the present day in their first parameter. The key of a row is
// ten times its day plus its place in that day.
namespace kite::activity {

constexpr std::int32_t keyOfDay(std::int32_t day, std::int32_t place) { return 10 * day + place; }
constexpr std::int32_t dayOfKey(std::int32_t key) { return key / 10; }
constexpr std::int32_t placeOfKey(std::int32_t key) { return key % 10; }

// The `style` of a row of the day tasks.
enum DayTaskStyle : std::int32_t { DayBonus = 1, DayLogin, DayOnline, DayRecharge };
// The places in a day of the seven-day programs.
enum WelfarePlace : std::int32_t { WelfareOnline = 1, WelfareRecharge, WelfareGift };

// The welcome for returning players has these rows beside its days.
constexpr std::int32_t welcomeChestsRow = 11, welcomeFormRow = 21;

// The day that a track of the seven-day sign-in shows first: today if it can be claimed, else the
// first day that can, else today.
int firstSignInDay(const ActivityState& state, int track);

}  // namespace kite::activity
