/*
 * Describes the anniversary's hidden page rewards, its login-day goals and its own parts, and
 * counts the units of time that have begun.
 */
#include "kite/rule/activity/special/anniversary.h"

#include <cmath>

#include "kite/rule/activity/special/ids.h"

namespace kite::activity {
namespace {

const ActivityRow anniversary({
    .id = GameDef::YYHD_ACT_12150_ID,
    .period = Period::Play,
    .parts = {OwnPart{recordTab},
              Goals{.need = "",
                    .rule = GoalRule::RowStatus,
                    .layout = GoalLayout::Hidden,
                    .adjust = [](auto&, Goal& page) { page.need = 0; }},
              Goals{.tab = "activity_1686",
                    .need = "",
                    .reward = "qdreward_",
                    .title = "common_10064",
                    .keyBase = 10,
                    .rule = GoalRule::RowStatus,
                    .counts = daysWith(Deed::LoginDay),
                    .showsProgress = false},
              OwnPart{huntTab}},
});

}  // namespace

std::int64_t begunSince(double from, double now, std::int64_t unit) {
  // Rounds up, so a unit counts from its first moment: with `unit` 86400, a difference of 90000
  // gives 2 and a difference of 0 gives 0. `unit` must not be 0.
  return std::int64_t(std::ceil(std::max(now - from, 0.0) / double(unit)));
}

}  // namespace kite::activity
