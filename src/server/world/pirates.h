#pragma once
#include "server/activity/special/benefits.h"

namespace server {

// How often the player may attack pirates on that day, without the attacks that gold buys.
std::int32_t pirateAttacksADay(const Player& p, BonusDay day = BonusDay::Today);
// Counts a victory over pirates or raiders; both count in the pirates' ranking of the week.
void beatMonsters(Player& p, std::int32_t level);

}  // namespace server
