/*
 * Lists what the player can retrieve at the present level, with one button for gems and one for
 * gold in a row, and sends the request for the one pressed. Gems lead straight to the request,
 * while gold first goes through a question. The list and the check behind that question both use
 * retrievalsOf with the role's level, so they agree on what is on offer.
 */
#include "kite/rule/activity/special/retrieval.h"

#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/item_compoment.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/manager/activity/activity_manager.h"
#include "kite/manager/role/role_manager.h"
#include "kite/module/activity_module/recharge/parts.h"
#include "kite/rule/activity/special/ids.h"

// Buying back what was missed yesterday, for gems or for gold.
namespace kite::activity {
namespace {

using namespace engine;
using namespace GameDef;

// Looks the offer up in the current state, because the copy held by a closure may be out of date.
// The result is empty when the kind is no longer listed.
std::optional<Retrieval> retrievalNow(std::int32_t kind) {
  const auto state = the<ActivityManager>().stateOf(YYHD_ACT_12135_ID);
  for (auto& one : retrievalsOf(state, the<RoleManager>().getLevel()))
    if (one.kind == kind) return one;
  return {};
}

void retrieveForGold(const Retrieval& one) {
  ask({.name = "Act12135Cell.DoBuy",
       .text = getLang("activity_1598", one.gold),
       .still =
           [one] {
             // True only while the offer is listed, not done and priced as in the question. If the
             // text said 500 gold and the price is now 600, this gives false.
             const auto now = retrievalNow(one.kind);
             return now && !now->isDone && now->gold == one.gold;
           },
       .yes =
           [one] { the<ActivityManager>().reqActRewardDrawReq(YYHD_ACT_12135_ID, one.kind, 0, 1); },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
       .price = {GameDef::ITEM_GOLD, one.gold}});
}

NodeRef payButton(const Retrieval& one, ItemCount price, std::function<void()> pay) {
  auto button = look::button(getLang(one.isDone ? "activity_1636" : "activity_1599"),
                             std::move(pay), {.height = 58, .width = 150});
  if (!one.isDone) setPrice(*button, price);
  // A finished retrieval shows no price and stays grey; only an open one is tied to the time of
  // play.
  one.isDone ? button->setGray(true) : blockAfterPlay(*button, YYHD_ACT_12135_ID);
  button->setName("retrieve" + std::to_string(one.kind) +
                  (price.id == ITEM_GOLD ? "gold" : "gems"));
  return button;
}

NodeRef missedRow(const Context& context, const Retrieval& one) {
  // The closures copy what they need, because `one` refers to a list that is gone once missed()
  // has built the rows.
  const auto forGems = [kind = one.kind] {
    the<ActivityManager>().reqActRewardDrawReq(YYHD_ACT_12135_ID, kind);
  };
  // Attempts above zero decide both the text and the picture; otherwise both come from the reward
  // item.
  const auto back = one.attempts > 0 ? getLang("act12135_attempts", one.attempts)
                                     : getLang("act12135_items", itemThing(one.reward.id).name,
                                               amountText(one.reward.count));
  auto texts = column(
      {.gap = 4, .across = Align::Start},
      {make<Label>(getLang(one.name), look::bodyText(20, COLOR_5)),
       make<Label>(getLang("activity_1597", amountText(one.amount)), look::quietText(17)),
       make<Label>(back, look::fitted(back, look::bodyText(17, COLOR_2), context.width - 300))});
  return look::listRow(
      {one.attempts > 0 ? NodeRef(look::item(5, one.icon)) : itemIcon(one.reward, 76), grow(texts),
       column({.gap = 6},
              {payButton(one, {ITEM_GEM, one.gems}, forGems),
               payButton(one, {ITEM_GOLD, one.gold}, [one] { retrieveForGold(one); })})},
      look::picture::RowKind::Normal, 144);
}

NodeRef missed(const Context& context) {
  if (!context.state.hasDetail) return nullptr;
  Nodes rows;
  for (const auto& one : retrievalsOf(context.state, the<RoleManager>().getLevel()))
    rows.push_back(missedRow(context, one));
  if (rows.empty())
    return below({heroOn("jade", "trophy-cup", {context.width - 28, 260}),
                  frameText(context, getLang("act12135_none"), 22)});
  // The balance goes in front only now, so that the check for an empty list counts retrievals
  // alone.
  rows.insert(rows.begin(), row({balance({ITEM_GEM, ITEM_GOLD})}));
  return below(std::move(rows));
}

const ViewRow retrieval(YYHD_ACT_12135_ID, {.parts = {{"missed", missed}}});

}  // namespace
}  // namespace kite::activity
