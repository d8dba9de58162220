/*
 * Describes a draw that opens gift boxes, with one price column for a single box and another for
 * ten, and goals that count the draws made.
 */
#include "kite/rule/activity/descriptor.h"

namespace kite::activity {
namespace {

const ActivityRow giftBoxes({
    .id = 12118,
    .parts = {Draw{.tab = "activity_1481",
                   .one = "price_1",
                   .ten = "price_2",
                   .freeIn = 2,
                   .highlights = "texiao",
                   .oneLabel = "draw_open",
                   .manyLabel = "treasure_buyTenBtn"},
              TextLine{"activity_1481", "activity_1482"},
              Goals{.title = "activity_1480", .counts = own("draws"), .counterIn = 1}},
    .counters = {.param2 = 2},
});

}  // namespace
}  // namespace kite::activity
