#pragma once
#include "server/activity/run.h"

// Activities that the calendar keeps always on, but that each player has at a time of their own.
namespace server {

// Lets the run begin on that day, for `span`. After the days of play come those for claims.
void runFrom(Run& run, std::int32_t firstDay, int playDays, int claimDays = 0);

// The first days of a new player.
ActivityRules forNewcomers(int playDays, int claimDays, ActivityRules rules = {});
// The week after a return. Everything that the run keeps begins anew with each return, and the time
// away decides on the grade.
ActivityRules forReturners(ActivityRules rules);

}  // namespace server
