/*
 * Describes a draw that takes its whole board from elevenPrizes and adds only goals for the number
 * of draws, so a change to that board shows here too.
 */
#include "kite/rule/activity/descriptor.h"
#include "kite/rule/activity/draw/prize_boards.h"

namespace kite::activity {
namespace {

const ActivityRow harborFestival({
    .id = 12170,
    .parts = {elevenPrizes("activity_1871"), Goals{.title = "activity_1872",
                                                   .rule = GoalRule::AnyRow,
                                                   .counts = own("draws"),
                                                   .counterIn = 1}},
    .counters = {.param1 = 1, .param2 = 2},
});

}  // namespace
}  // namespace kite::activity
