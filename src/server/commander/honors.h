#pragma once
#include "kite/config/commander/honors.h"
#include "server/deeds.h"

namespace server {

// The uniforms that a player has bought, and the one in use.
struct Uniforms {
  std::map<std::int32_t, std::int64_t> endsAt;
  std::int32_t inUse = 0;
};

inline bool hasReached(const State& role, const kite::HonorGoal& goal) {
  return goal.deed.empty() || counted(role, goal.deed) >= goal.target;
}

// Whether a player has earned a title, and so may wear it as a pendant.
bool ownsTitle(const State& role, std::int32_t titleId);

}  // namespace server
