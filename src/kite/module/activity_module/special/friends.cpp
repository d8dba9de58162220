/*
 * Provides two parts for the activity of bound friends: one row per friend with progress and the
 * next reward, and a table of what each step gives. Both read the same state, in which the steps
 * of a friend follow each other from slot * friendSteps on. Where isFanti() holds, a friend can
 * also be cheered, each step tells how many friends have its reward ready, and a list of rewards
 * for points follows.
 */
#include "kite/rule/activity/special/friends.h"

#include "kite/event/service/friends.h"
#include "kite/kit/edition.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "kite/rule/activity/special/ids.h"
#include "look/widgets/bar.h"

// Friends who are active together, and what each of them is worth.
namespace kite::activity {
namespace {

using namespace engine;
using GameDef::YYHD_ACT_12128_ID;

void cheer(std::int32_t slot) {
  // Nothing is sent before the player answers yes. The slot is copied, since the row it came from
  // may have been rebuilt by then.
  ask({.name = "Act12128NewCell:onBtnClick",
       .text = getLang("activity_1934"),
       .yes = [slot] { the<ActivityManager>().reqActRewardDrawReq(YYHD_ACT_12128_ID, slot); },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
}

NodeRef friendRow(const Context& context, const BoundFriend& one) {
  auto button = goalButton(YYHD_ACT_12128_ID, one.next);
  if (isFanti()) {
    auto cheerOn = look::button(getLang("activity_1932"), [slot = one.slot] { cheer(slot); },
                                {.kind = look::ButtonKind::Blue, .height = 48, .width = 116});
    // The cell holds the limit of cheers per friend: with a limit of 3, a friend with 2 can still
    // be cheered and one with 3 is blocked.
    if (one.cheers >= context.state.cell("jifenGet2")[2].number())
      block(*cheerOn, getLang("act12128_cheered", one.name));
    blockAfterPlay(*cheerOn, YYHD_ACT_12128_ID);
    cheerOn->setName("cheer" + std::to_string(one.slot));
    // Both buttons are wrapped into one node, so the row below is built the same way in either
    // case.
    button = column({.gap = 6}, {button, cheerOn});
  }
  // Two buttons need a higher row.
  const auto room = isFanti() ? make<Node>(Size{1, 24}) : nullptr;
  // The need caps the filling of the bar but not its text: 130 of 100 fills the bar exactly and
  // still names 130.
  const auto need = one.next.need;
  return infoRow({.left = look::item(5, "backup"),
                  .title = colored(one.name, COLOR_5),
                  .text = isFanti() ? getLang("activity_1938", one.cheers) : "",
                  .under = column({.across = Align::Start},
                                  {look::bar({look::BarKind::Yellow, context.width - 280, 22},
                                             double(std::min(one.activeness, need)), double(need),
                                             getLang("activity_1540", one.activeness, need)),
                                   room}),
                  .right = button});
}

NodeRef noFriends(const Context& context) {
  return framed({heroOn("jade", "backup", {context.width - 60, 180}),
                 frameText(context, getLang("act12128_none")),
                 row({wideButton("act12128_find", [] { open(FriendsMod{.index = 3}); })})});
}

NodeRef friends(const Context& context) {
  if (!context.state.hasDetail) return nullptr;
  Nodes rows{look::sectionHead(getLang("activity_1541"))};
  for (const auto& one : boundFriends(context.state)) rows.push_back(friendRow(context, one));
  // The heading is always in the list, so a size of 1 means that there was no friend to add.
  if (rows.size() == 1) rows.push_back(noFriends(context));
  return below(std::move(rows));
}

NodeRef prizeRow(const Context& context, const Goal& goal, NodeRef right) {
  // The key alone tells the two kinds apart: above pointRewards the title names a cost, otherwise
  // it is the goal's own. Keys of steps must therefore not go beyond that value.
  const bool isCost = goal.key > pointRewards;
  return look::listRow(
      {row({.width = 150}, {richText(getLang(isCost ? "activity_1935" : goal.title, goal.need))}),
       grow(itemLine(goal.reward, context.width - 330, 64)), right});
}

// The friends for whom the reward of a step can be claimed.
NodeRef waitingFor(const ActivityState& state, const Goal& step) {
  int waiting = 0;
  // All slots are checked, whether a friend is bound there or not. If friendSteps were 5, step 3
  // of slot 2 would be read from status 13.
  for (std::int32_t slot = 1; slot <= mostBoundFriends; ++slot)
    waiting += state.status(slot * friendSteps + step.number) == ActClaimable;
  return row({.width = 124}, {make<Label>(getLang("activity_1933", waiting), look::quietText(16))});
}

void exchange(const Goal& goal) {
  // Too few points lead to a tip, so the button can stay active for goals that are not met.
  if (goal.status == ActUnmet) return showTip("activity_1936");
  claim(YYHD_ACT_12128_ID, goal);
}

NodeRef steps(const Context& context) {
  const auto& state = context.state;
  Nodes rows{look::sectionHead(getLang("activity_1514"))};
  for (const Goal& step : stepsOfFriends(state))
    rows.push_back(prizeRow(context, step, isFanti() ? waitingFor(state, step) : nullptr));
  if (!isFanti()) return below(std::move(rows));
  rows.push_back(look::sectionHead(getLang("activity_1057", amountText(state.param(pointsIn)))));
  rows.push_back(note(getLang("activity_1937", amountText(state.param(allPointsIn)))));
  for (Goal goal : pointGoals(state)) {
    // This must be set before the button is made, because its action takes a copy of the goal. The
    // loop works on copies too, so the list itself does not change.
    goal.claimIndex = goal.key;
    auto button =
        look::button(getLang(goal.status == ActClaimed ? "common_10002" : "install_exchange"),
                     [goal] { exchange(goal); }, {.width = 124});
    // A claimed goal is grayed for good; only the others depend on the end of the activity.
    goal.status == ActClaimed ? button->setGray(true) : blockAfterEnd(*button, state.id());
    button->setName("exchange" + std::to_string(goal.key));
    rows.push_back(prizeRow(context, goal, button));
  }
  return below(std::move(rows));
}

const ViewRow view(YYHD_ACT_12128_ID, {.parts = {{"friends", friends}, {"steps", steps}}});

}  // namespace
}  // namespace kite::activity
