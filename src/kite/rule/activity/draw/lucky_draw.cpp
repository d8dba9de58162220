/*
 * Describes a draw with a single pool and a price column each for one and ten draws, whose light
 * cannot be skipped and which has no goals, ranking or counters in its row.
 */
#include "kite/rule/activity/descriptor.h"

namespace kite::activity {
namespace {

const ActivityRow luckyDraw({
    .id = 12005,
    .period = Period::Whole,
    .ignoresGrade = true,
    .parts = {Draw{.pool = "lotteryreward",
                   .one = "onecost",
                   .ten = "tencost",
                   .light = Light{.slowFromLap = 6, .testAfter = 10, .skips = false},
                   .ending = Ending::Blink,
                   .oneLabel = "activity_1033",
                   .manyLabel = "activity_1034"},
              TextLine{"activity_tab_draw", "activity_1557"}},
});

}  // namespace
}  // namespace kite::activity
