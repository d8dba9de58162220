#pragma once
#include "kite/rule/activity/parts.h"

// The parts exploration: each draw finds one of several sites, and something there.
namespace kite::activity {

constexpr std::int32_t partsExploration = 12018;

struct Site {
  std::int32_t item = 0;  // whose icon stands for it
  std::vector<Prize> prizes;
  std::int64_t fewest = 0, most = 0;  // points for finding it
};
std::vector<Site> sitesOf(const ActivityState& state);

}  // namespace kite::activity
