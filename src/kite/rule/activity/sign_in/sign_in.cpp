/*
 * Describes the sign-in program as one static row: its goals come one for each table row, are
 * shown as days and count login days, and markVipDay then touches up each of them.
 */
#include "kite/rule/activity/descriptor.h"
#include "kite/rule/activity/ids.h"

namespace kite::activity {
namespace {

void markVipDay(const ActivityState& state, Goal& day) {
  // A `vip` of 0 stays in tagValue, but the day then gets no tag.
  day.tagValue = state.table()[day.number]["vip"].number();
  if (day.tagValue > 0) day.tag = "activity_1798";
}

const ActivityRow signIn({
    .id = GameDef::ACTIVITY_SIGNIN_ID,
    .period = Period::None,
    .table = "KaiFuLiBaoCfg",
    .parts = {TextLine{"activity_tab_goals", "activity_1266"},
              Goals{.need = "",
                    .reward = "*award",
                    .title = "activity_day",
                    .rule = GoalRule::RowStatus,
                    .counts = inAll(Deed::LoginDay),
                    .layout = GoalLayout::Days,
                    .adjust = markVipDay}},
});

}  // namespace
}  // namespace kite::activity
