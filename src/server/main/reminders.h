#pragma once
#include <functional>
#include <source_location>

#include "server/player.h"

namespace server {

// A reward of which the main screen reminds the player. When one begins to wait between logins and
// midnights, its feature pushes RewardReminderDrawNotify.
struct Reminder {
  std::function<bool(const Player& p)> waits;
  std::function<void(Player& p)> claim;  // called only while it waits
};
void reminds(std::int32_t id, Reminder reminder,
             std::source_location where = std::source_location::current());

}  // namespace server
