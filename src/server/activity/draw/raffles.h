#pragma once
#include "server/activity/run.h"

namespace server {

// Tickets, entries and the winner, who gets the prize by mail when the time for claims begins.
ActivityRules raffleRules();

}  // namespace server
