#pragma once
#include <functional>
#include <source_location>

#include "server/player.h"

namespace server {

// The rows of xmsMainCfg.
enum class Chore : std::int32_t { Tasks = 1, DailyTasks, MilitaryTasks, SendWishes, CollectWishes };

// What the assistant does for a chore. The handler pushes the answers that the client would have
// got, and refuses nothing when there is nothing to do.
void doesChore(Chore chore, std::function<void(Player& p)> handler,
               std::source_location where = std::source_location::current());

}  // namespace server
