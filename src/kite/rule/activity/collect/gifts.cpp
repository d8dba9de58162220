/*
 * Registers the festive gifts and the paper cranes, and picks the records of gifts out of a
 * detail. These records share one list with the other rows of the activity, so giftRecords relies
 * on firstRecord for the index at which they begin.
 */
#include "kite/rule/activity/collect/gifts.h"

#include "kite/rule/activity/task/goal_tabs.h"

// Gifts that players send to each other.
namespace kite::activity {
namespace {

using namespace GameDef;

constexpr auto hatTab = "activity_1141", craneTab = "activity_2020";

Goals festiveTasks() {
  Goals goals = taskGoals("canshu", "taskReward", "activity_1973");
  goals.tab = "activity_1954";
  return goals;
}

const ActivityRow festiveGifts({
    .id = YYHD_ACT_12182_ID,
    .parts = {OwnPart{hatTab, "stage"},
              Goals{.tab = hatTab,
                    .need = "targetNum",
                    .reward = "targetReward",
                    .title = "activity_1970",
                    .rule = GoalRule::RowValue,
                    .counts = own("exchanged"),
                    .layout = GoalLayout::Chests,
                    .chest = "activity_1971"},
              OwnPart{hatTab, "hat"}, festiveTasks()},
});

// Parameter 2 serves both the goals and the ranking, as counterIn and scoreIn name it. Whether
// cranes are left over is judged by parameter 1 alone.
const ActivityRow paperCranes({
    .id = YYHD_ACT_12192_ID,
    .parts = {OwnPart{craneTab, "stage"}, OwnPart{craneTab, "hint"},
              Goals{.tab = craneTab,
                    .need = "taskCondition",
                    .reward = "taskReward",
                    .title = "activity_2017",
                    .rule = GoalRule::AnyRow,
                    .counts = own("given"),
                    .counterIn = 2},
              Ranks{.tab = "rank_title",
                    .bandsTab = "activity_1207",
                    .counts = own("given"),
                    .pace = 30,
                    .claimKey = 0,
                    .scoreIn = 2,
                    .scoreTitle = "manor_5",
                    .ownScore = "activity_2022",
                    .showsLevels = true}},
    .leftovers = {"leftover_cranes", [](auto& state) { return state.param(1) > 0; }},
});

}  // namespace

std::int32_t firstRecord(std::int32_t actId) { return actId == YYHD_ACT_12192_ID ? 1001 : 201; }

// hatRow is 1000, which lies above the start at 201 and has to be left out by name. The cranes
// start at 1001, just behind it. The rows are copied, and a detail without records gives an empty
// list.
std::vector<ActDetailRow> giftRecords(const ActivityState& state) {
  std::vector<ActDetailRow> records;
  for (const auto& row : state.detail.detailList)
    if (row.index >= firstRecord(state.id()) && row.index != hatRow) records.push_back(row);
  // Only the index decides the order; rows with the same index stay as the detail lists them.
  std::ranges::stable_sort(records, {}, &ActDetailRow::index);
  return records;
}

}  // namespace kite::activity
