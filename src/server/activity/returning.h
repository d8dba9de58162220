#pragma once
#include "server/player.h"

// A player who logs in after a week away counts as returning for the next seven days. Tours say
// "cheat comeBack", with the days away if they matter.
namespace server {

constexpr std::int32_t welcomeDays = 7;

bool isReturning(const Player& p);
double returnedAt(const Player& p);  // 0: never
std::int32_t daysAwayOf(const Player& p);

}  // namespace server
