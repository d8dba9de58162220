#pragma once
#include "kite/rule/activity/descriptor.h"

namespace kite::activity {

// The anniversary shows six pages about the player, each with a reward. Their tabs:
inline constexpr auto recordTab = "activity_1685", huntTab = "activity_1731";
inline constexpr int recordPages = 6;
inline constexpr std::int32_t decoyFlare = 24700257;  // lures a pirate

// Whole days and hours that have begun since then; 0 for a time to come.
std::int64_t begunSince(double from, double now, std::int64_t unit);

}  // namespace kite::activity
