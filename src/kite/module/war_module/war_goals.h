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
// Its button claims the reward, and is grey until then.
engine::NodeRef warGoalRow(const WarGoal& goal, std::function<void()> claim);

}  // namespace kite
