#pragma once
#include "kite/rule/activity/descriptor.h"

namespace kite::activity {

// Daily play that the player missed yesterday, and what it takes to get part of it back. A detail
// row tells the missed amount; its status is ActClaimed once it was retrieved.
// The other kinds are the expedition chapters, each with the chapter in its row of the table.
enum MissedKind : std::int32_t {
  MissedEnergy = 6,
  MissedPirates = 7,
  MissedDailyTasks,
  MissedTasks
};

struct Retrieval {
  std::int32_t kind = 0;
  std::string name = {}, icon = {};
  std::int64_t amount = 0;
  std::int64_t gems = 0, gold = 0;  // either of them
  ItemCount reward = {};            // or, for the battles of chapters,
  std::int64_t attempts = 0;        // attempts for today
  std::int32_t chapter = 0;
  bool isDone = false;
};
std::vector<Retrieval> retrievalsOf(const ActivityState& state, std::int64_t level);

}  // namespace kite::activity
