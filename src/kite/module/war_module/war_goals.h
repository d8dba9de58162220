#pragma once
#include "kite/core/item_count.h"
#include "kite/kit/parts/page_parts.h"

namespace kite {

// A personal target of a war, with its reward.
struct WarGoal {
  std::string title;
  std::int64_t value = 0, need = 0;
  bool isClaimed = false;
  std::vector<ItemCount> rewards;
};
// The button claims the reward. It is gray until the goal is reached.
engine::NodeRef warGoalRow(const WarGoal& goal, std::function<void()> claim);

}  // namespace kite
