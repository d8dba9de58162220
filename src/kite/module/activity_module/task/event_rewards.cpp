/*
 * Puts one framed line of figures above the goals of three events. All three register the same
 * part, and standing chooses captions and format by the activity's id. The player's own figure is
 * param(1), and two of the events add the winner's name with the reward of goal 1.
 */
#include "kite/module/activity_module/recharge/parts.h"
#include "kite/rule/activity/task/goals.h"

// The player's standing in an event, above the rewards for its results.
namespace kite::activity {
namespace {

using namespace engine;
using namespace GameDef;

NodeRef figure(const std::string& caption, const std::string& value) {
  return grow(column({.gap = 4},
                     {make<Label>(getLang(caption), look::quietText()),
                      make<Label>(value, look::fitted(value, look::bodyText(24, COLOR_5), 210))}));
}

// With the rewards for it.
NodeRef winner(const ActivityState& state, const char* caption) {
  constexpr std::int32_t winning = 1;
  // The row may be absent, and then a fixed text stands in place of the name.
  const auto* named = state.find(winnerRow);
  return grow(column({.gap = 8}, {figure(caption, named ? named->value1 : getLang("common_10068")),
                                  itemLine(goalWithKey(state, winning).reward, 210, 56)}));
}

NodeRef standing(const Context& context) {
  const auto& state = context.state;
  const auto own = state.param(1);
  Nodes figures;
  if (state.id() == YYHD_BOSS_REWARDS) {
    // Here param(1) is a rank: 5 is shown as a rank, while 0 or less reads as unranked.
    figures = {figure("activity_1445",
                      own > 0 ? getLang("activity_1453", own) : getLang("act12107_unranked")),
               winner(state, "activity_1446")};
  } else if (state.id() == YYHD_CORPS_WAR_REWARDS) {
    figures = {figure("activity_1448", getLang("activity_1449", formatNumber(double(own)))),
               winner(state, "activity_1450")};
  } else {
    // Reached by the merit event, and by any further id that is registered with this part.
    figures = {figure("activity_1451", getLang("activity_1452", formatNumber(double(own))))};
  }
  return framed({row({.across = Align::Start}, std::move(figures))});
}

const ViewRow worldBoss(YYHD_BOSS_REWARDS, {.parts = {{"standing", standing}}});
const ViewRow corpsWar(YYHD_CORPS_WAR_REWARDS, {.parts = {{"standing", standing}}});
const ViewRow cityWar(YYHD_MERIT_REWARDS, {.parts = {{"standing", standing}}});

}  // namespace
}  // namespace kite::activity
