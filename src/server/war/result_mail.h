#pragma once
#include <functional>

#include "server/tournament.h"

namespace server {

// The templates for both sides of a match; they name the other side.
struct ResultMail {
  std::int32_t won = 0, lost = 0;
};
// Tells all players of both sides how their match has ended, even those who are away.
void mailResult(World& world, const Tournament& cup, const Match& match, ResultMail mail,
                const std::function<std::vector<RoleId>(std::int64_t sideId)>& playersOf);

}  // namespace server
