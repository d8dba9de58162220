#pragma once
#include "kite/message/build/timer.h"
#include "kite/rule/activity/bonuses.h"
#include "server/world.h"

// What running activities change in the server's other features.
namespace server {

// Seconds that a tap may need to reach the server. What was free or cheaper then still is.
constexpr std::int64_t lateTaps = 2;

// For the rules of kite/rule/activity/bonuses.h. What has ended while a tap was on its way counts.
kite::activity::Running activitiesIn(const World& world);

// The gold that finishes a timer. During the sale it is a price within the announced range.
std::int64_t rollSalePrice(const World& world, kite::TimerKind kind, std::int64_t gold);
std::int64_t rollSalePrice(const World& world, int tier, std::int64_t gold);

// Whether repairs have the prices of a server that was just merged.
bool hasMergePrices(const World& world);

}  // namespace server
