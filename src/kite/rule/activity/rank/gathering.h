#pragma once
#include "kite/rule/activity/descriptor.h"

// The gathering race has goals and a ranking for each resource. Resources count from 1, and each
// has a row in both lists of the detail.
namespace kite::activity {

constexpr std::int32_t gatheringRace = 12020, gatheredResources = 5;
constexpr std::int32_t rankRewardClaim = 1;  // the `type` of the request

constexpr std::int32_t gatheredItem(std::int32_t resource) {
  return GameDef::ITEM_GEM + resource - 1;
}
const char* resourceName(std::int32_t resource);  // text key
std::vector<Goal> gatheringGoals(const ActivityState& state, std::int32_t resource);
Ranks gatheringRanks(std::int32_t resource);

}  // namespace kite::activity
