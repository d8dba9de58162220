#include "kite/rule/activity/descriptor.h"

namespace kite::activity {
namespace {

const ActivityRow harborFestival({
    .id = 12170,
    .parts = {Draw{.tab = "activity_1871",
                   .one = "price_1",
                   .ten = "price_2",
                   .freeIn = 2,
                   .light = Light{.tick = 0.06, .testAfter = 11},
                   .ending = Ending::Strip},
              Goals{.title = "activity_1872",
                    .rule = GoalRule::AnyRow,
                    .counts = own("draws"),
                    .counterIn = 1}},
});

}  // namespace
}  // namespace kite::activity
