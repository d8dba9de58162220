#pragma once
#include "server/player.h"

// A player who logs in after a week away counts as returning for the next seven days. Tours say
// "cheat comeBack".
namespace server {

bool isReturning(const Player& p);
double returnedAt(const Player& p);  // 0: never

}  // namespace server
