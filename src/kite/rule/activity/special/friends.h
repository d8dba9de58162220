#pragma once
#include "kite/rule/activity/descriptor.h"

namespace kite::activity {

// Up to four friends take part with the player. Rows 1 to 4 are theirs: name, activeness, and how
// often the player has cheered them on today. Step i of friend k has the key 10k + i. The
// traditional Chinese edition also exchanges points for rewards, which have the keys from 101 on.
inline constexpr std::int32_t mostBoundFriends = 4, friendSteps = 10, pointRewards = 100;
inline constexpr int pointsIn = 1, allPointsIn = 2;

struct BoundFriend {
  std::int32_t slot = 0;
  std::string name = {};
  std::int64_t activeness = 0, cheers = 0;
  Goal next = {};  // the first step that is not claimed, else the last one
};
std::vector<BoundFriend> boundFriends(const ActivityState& state);
// What everybody can claim for each friend.
std::vector<Goal> stepsOfFriends(const ActivityState& state);
// For points; `need` is what it costs.
std::vector<Goal> pointGoals(const ActivityState& state);

}  // namespace kite::activity
