#pragma once
#include "kite/config/service/task.h"
#include "kite/kit/parts/rewards.h"

namespace kite {

// A task with its progress, its reward and one button: "Go", "Claim" or "Claimed".
struct TaskRow {
  std::int32_t id = 0;  // in RenWuCfg
  std::int64_t progress = 0;
  Claim status = Claim::Unmet;
  std::function<void()> claim;
  std::vector<ItemCount> award = {};  // absent: the task's own
  std::function<void()> left = {};    // called after "Go" has led elsewhere
  std::string tag = {};               // a word before the rewards
  engine::NodeRef button = {};        // in place of the usual one
};
engine::NodeRef taskRow(TaskRow task);

// A framed block at the top of a page.
engine::NodeRef headPanel(std::vector<engine::NodeRef> parts);
// A title with a reward and the button that claims it.
engine::NodeRef rewardBar(const std::string& title, const std::vector<ItemCount>& items,
                          engine::NodeRef button);

}  // namespace kite
