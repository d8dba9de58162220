/*
 * Describes a draw that earns points and shows its goals as chests on the same tab.
 */
#include "kite/rule/activity/descriptor.h"

namespace kite::activity {
namespace {

// The goals count points, not draws: with `pointsEach` at 2, ten draws bring 20 towards
// `jfrequire_`.
const ActivityRow festivalDraw({
    .id = 12058,
    .parts = {Draw{.freeIn = 2,
                   .pointsEach = 2,
                   .light = Light{.slowFromLap = 6, .testAfter = 12, .skips = false},
                   .ending = Ending::Blink},
              TextLine{"activity_tab_draw", "activity_1008"},
              Goals{.tab = "activity_tab_draw",
                    .need = "jfrequire_",
                    .reward = "jfreward_",
                    .title = "activity_1268",
                    .counts = own("points"),
                    .counterIn = 1,
                    .layout = GoalLayout::Chests}},
    .counters = {.param1 = 1, .param2 = 2},
});

}  // namespace
}  // namespace kite::activity
