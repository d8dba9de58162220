/*
 * Pairs the current value of each raid island with its full value, and registers two activities, a
 * bombing run and a voyage. Both offer single and tenfold draws and have goals that count the
 * draws.
 */
#include "kite/rule/activity/descriptor.h"
#include "kite/rule/activity/draw/bombing_run.h"
#include "kite/rule/activity/draw/ids.h"
#include "kite/rule/activity/task/goal_tabs.h"

namespace kite::activity {

std::vector<RaidIsland> raidIslandsOf(const ActivityState& state) {
  std::vector<RaidIsland> islands;
  const auto& rows = state.detail.detailList;
  for (std::size_t i = 0; i < raidIslands; ++i) {
    // At least 1, so that the limits of the clamp below stay in order even if the column is empty
    // or 0.
    const auto full = std::max<std::int64_t>(state.row().at("base_", int(i) + 1).number(), 1);
    // An island without a row in the detail counts as full. Otherwise, with 500 as the full value,
    // 620 becomes 500 and -3 becomes 0.
    islands.push_back(
        {i < rows.size() ? std::clamp<std::int64_t>(rows[i].value, 0, full) : full, full});
  }
  return islands;
}

namespace {

// The first rows of the detail belong to the islands, hence the key base of the goals, while
// `claimIndex` is set to the goal's plain number.
const ActivityRow bombingRun({
    .id = YYHD_BOMBING_RUN,
    .parts = {Draw{.tab = "activity_1673",
                   .one = "price_1",
                   .ten = "price_10",
                   .freeIn = 2,
                   .stagesMany = true,
                   .oneLabel = "act12151_attack",
                   .manyLabel = "act12151_attack_ten"},
              Goals{.title = "activity_1683",
                    .keyBase = raidIslands,
                    .rule = GoalRule::RowStatus,
                    .counts = own("draws"),
                    .counterIn = 1,
                    .adjust = [](const ActivityState&,
                                 Goal& goal) { goal.claimIndex = goal.number; }}},
    // The extra prize was that of the raid before. The detail tells of a new one.
    .drawn = [](auto&, auto& state) { state.detail.param3 = 0; },
});

const ActivityRow voyage({
    .id = YYHD_VOYAGE,
    .parts = {Draw{.tab = "activity_1687",
                   .one = "price_1",
                   .ten = "price_10",
                   .freeIn = 2,
                   .stagesMany = true,
                   .oneLabel = "act12151_attack",
                   .manyLabel = "act12151_attack_ten"},
              Goals{.title = "des_", .counts = own("draws"), .counterIn = 1}},
});

}  // namespace
}  // namespace kite::activity
