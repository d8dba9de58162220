#include "kite/rule/activity/descriptor.h"
#include "kite/rule/activity/draw/bombing_run.h"
#include "kite/rule/activity/draw/ids.h"
#include "kite/rule/activity/task/goal_tabs.h"

namespace kite::activity {

std::vector<RaidIsland> raidIslandsOf(const ActivityState& state) {
  std::vector<RaidIsland> islands;
  for (int island = 1; island <= raidIslands; ++island) {
    const auto full = std::max<std::int64_t>(state.row().at("base_", island).number(), 1);
    const auto* row = state.find(islandRow(island));
    islands.push_back({row ? std::clamp<std::int64_t>(row->value, 0, full) : full, full});
  }
  return islands;
}

namespace {

const ActivityRow bombingRun({
    .id = YYHD_BOMBING_RUN,
    .parts = {Draw{.tab = "activity_1673",
                   .one = "price_1",
                   .ten = "price_10",
                   .freeIn = 2,
                   .stagesMany = true},
              Goals{.title = "activity_1683", .counts = own("draws"), .counterIn = 1}},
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
              goalTabOf(YYHD_VOYAGE)},
});

}  // namespace
}  // namespace kite::activity
