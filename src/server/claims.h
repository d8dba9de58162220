#pragma once
#include <algorithm>
#include <cstdint>
#include <vector>

#include "kite/message/service/task.h"
#include "server/world.h"

namespace server {

inline bool holds(const std::vector<std::int32_t>& ids, std::int32_t id) {
  return std::ranges::count(ids, id) > 0;
}

// Adds the id to what has been claimed, or refuses because it is there.
inline void claimOnce(std::vector<std::int32_t>& claimed, std::int32_t id) {
  if (holds(claimed, id)) refuse(kite::Code::RewardTaken);
  claimed.push_back(id);
}

}  // namespace server
