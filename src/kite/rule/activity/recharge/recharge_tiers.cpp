/*
 * Describes activity 12120 by its items on show, goals for the amount recharged, and a recharge
 * link.
 */
#include "kite/rule/activity/descriptor.h"

namespace kite::activity {
namespace {

const ActivityRow rechargeTiers({
    .id = 12120,
    .parts = {Showing{.title = "activity_1639", .items = "show"},
              Goals{.counts = during(Deed::Recharged), .counterIn = 1}, Link{.way = toRecharge()}},
});

}  // namespace
}  // namespace kite::activity
