#pragma once
#include <cstdint>
#include <vector>

#include "kite/core/find.h"
#include "kite/message/service/task.h"
#include "server/world.h"

namespace server {

// Adds the id to what has been claimed, or refuses because it is there.
inline void claimOnce(std::vector<std::int32_t>& claimed, std::int32_t id) {
  if (contains(claimed, id)) refuse(kite::Code::RewardTaken);
  claimed.push_back(id);
}

}  // namespace server
