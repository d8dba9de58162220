#pragma once
#include "kite/rule/activity/parts.h"

namespace kite::activity {

// Ten prizes around a large one, for prices of the activity's own.
Draw elevenPrizes(const std::string& tab);

constexpr std::int32_t shipResearch = 12076, researchTargets = 12104, tankWheel = 12083;

// The tank wheel trades its points for draws. Requests ask for so many.
constexpr std::int32_t pointsDraw = 99;
constexpr int tankPointsIn = 3;

}  // namespace kite::activity
