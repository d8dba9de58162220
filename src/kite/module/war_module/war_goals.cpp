/*
 * Draws one personal goal as a row with its progress, its rewards and a claim button, and derives
 * the button's state from the goal alone.
 */
#include "kite/module/war_module/war_goals.h"

#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/rewards.h"
#include "kite/kit/parts/rows.h"

namespace kite {

engine::NodeRef warGoalRow(const WarGoal& goal, std::function<void()> claim) {
  // Claimed is tested first, since a claimed goal has usually reached its need as well. 5 of 5 is
  // ready and 4 of 5 is not.
  const auto status = goal.isClaimed            ? Claim::Done
                      : goal.value >= goal.need ? Claim::Ready
                                                : Claim::Unmet;
  return infoRow({.title = goal.title,
                  .text = progressText(goal.value, goal.need),
                  .under = rewards(goal.rewards, {.side = 60, .gap = 8}),
                  .right = claimButton(status, std::move(claim)),
                  .isNew = status == Claim::Ready});
}

}  // namespace kite
