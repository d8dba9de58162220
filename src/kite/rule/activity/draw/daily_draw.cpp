#include "kite/rule/activity/descriptor.h"
#include "kite/rule/activity/ids.h"

namespace kite::activity {
namespace {

constexpr auto drawTab = "activity_1056", rewardTab = "activity_1055";

// The one reward for drawing often on one day.
std::vector<Goal> dailyReward(const ActivityState& state) {
  return {{.key = 1,
           .need = state.common().mrshuliang,
           .reward = state.cell("dayReward").items(),
           .title = "activity_1062",
           .number = 1}};
}

// Daily draws cost nothing. The server hands them out, for days and for gold that was spent.
const ActivityRow dailyDraw({
    .id = GameDef::YYHD_DAILY_DRAW_ID,
    .parts = {Draw{.tab = drawTab,
                   .freeIn = 4,
                   .light = Light{.slowFromLap = 3,
                                  .testAfter = 13,
                                  .skips = false,
                                  .hasMiddleFirst = true},
                   .ending = Ending::Blink,
                   .offersAgain = false,
                   .oneLabel = "activity_1033",
                   .manyLabel = "activity_1034"},
              OwnPart{drawTab, "counts"}, OwnPart{rewardTab, "counts"},
              Goals{.tab = rewardTab,
                    .rule = GoalRule::RowStatus,
                    .counts = daily(Deed::Drew, GameDef::YYHD_DAILY_DRAW_ID),
                    .isDaily = true,
                    .read = dailyReward}},
    .params = {{2, during(Deed::Spent, GameDef::ITEM_GOLD)}, {3, own("draws")}},
    .counters = {.param1 = 3, .param2 = 4},
});

}  // namespace
}  // namespace kite::activity
