/*
 * Lets the player pick an amount, shows what it costs and how long it takes, and sends the order.
 * Each move of the picker redraws the costs and times, and a press hands the picked amount to
 * submit. There the owned amounts are looked up again, so the figures from the time of building
 * don't decide the payment. Depending on `whenShort`, a shortage goes to the server as it is or
 * leads to a question about gold.
 */
#include "kite/module/armory_module/order_sheet.h"

#include "kite/event/armory/armory.h"
#include "kite/kit/colors.h"
#include "kite/kit/parts/costs.h"
#include "kite/kit/parts/inputs.h"
#include "kite/kit/screen/alert_manager.h"
#include "kite/kit/text/lang.h"
#include "kite/kit/text/time_text.h"
#include "kite/kit/things.h"
#include "kite/rule/bag/item.h"
#include "look/widgets/button.h"

namespace kite {

using namespace engine;

namespace {

// The event is a question to its listeners: the discount is read back from it after the dispatch,
// so each call gets the current value.
std::int64_t eventDiscount() {
  EventName::PRODUCTION_BONUS bonus;
  dispatchEvent(bonus);
  return bonus.discount;
}

void submit(const OrderSheet& sheet, int amount) {
  if (!sheet.allowed() || amount == 0) return;
  const auto gold = sheet.terms.goldFor(amount, ownedAmount);
  const auto lacking = missingText(sheet.terms.costOf(amount));
  // Gold of 0 means that nothing has to be bought, so the order goes out as paid in items even
  // where gold is allowed.
  if (sheet.whenShort == Pay::Items || gold == 0) {
    // The server's refusal tells which item is short, but not by how much.
    if (!lacking.empty()) the<TipsWordManager>().showKeyWithTime("armory_lacking", 3, lacking);
    return sheet.send(amount, Pay::Items);
  }
  // A function, so the missing items and the gold can be worked out again whenever the text is
  // needed.
  const auto question = [=] {
    return getLang("armory_cost_buy", missingText(sheet.terms.costOf(amount)),
                   sheet.terms.goldFor(amount, ownedAmount));
  };
  // `told` keeps the discount from the moment of asking. If an event starts or ends meanwhile, the
  // question lapses and no order goes out on old terms.
  ask({.name = "ArmoryClassifyPanel:onSureClick",
       .text = question,
       .still = [told = eventDiscount()] { return eventDiscount() == told; },
       .yes = [=] { sheet.send(amount, Pay::GoldForMissing); },
       .noShowTip = AlertNoShowTips::NO_TIP_TODAY,
       .price = {GameDef::ITEM_GOLD, gold}});
}

}  // namespace

NodeRef orderSheet(OrderSheet sheet) {
  constexpr int orderSound = 3043;
  const bool buys = sheet.whenShort == Pay::GoldForMissing;
  const int affordable = int(sheet.terms.affordable(ownedAmount));
  auto costs = column({.across = Align::Fill}, {});
  auto usually = make<Label>("", look::bodyText(look::type::count, COLOR_2));
  auto button =
      look::button(getLang(sheet.button), {},
                   {.height = look::measure::hugeButton, .width = 300, .sound = orderSound});
  // At least 1, so that the slider has a valid position when nothing can be paid.
  const int most = std::max(affordable, 1);
  // False while the picker is being built, so that its first call of `write` isn't reported as a
  // choice of the player.
  const auto isReady = std::make_shared<bool>(false);  // from then on it is the player who chooses
  const auto write = [=, &costs = *costs, &usually = *usually, &button = *button](int amount) {
    // The highest affordable amount is reported as 0, which `wanted` reads as the most. If the
    // player picks 40 of 40 and can later pay 55, a sheet with that 0 begins at 55.
    if (*isReady && sheet.chosen) sheet.chosen(amount == most ? 0 : amount);
    // A copy with the event's speed added; sheet.terms keeps the usual speed for the comparison
    // below.
    OrderTerms quicker = sheet.terms;
    quicker.speed += sheet.eventSpeed;
    costs.removeChildren();
    costs.add(costStrip(sheet.terms.costOf(amount)));
    button.setDetail(formatTime(double(quicker.timeOf(amount))), "stopwatch");
    // An event can't hurry units that take few seconds anyway.
    usually.setVisible(quicker.timeOf(amount) < sheet.terms.timeOf(amount));
    usually.setText(getLang("activity_2103", formatTime(double(sheet.terms.timeOf(amount)))));
  };
  // With gold the slider reaches the cap, as the missing items can be bought; without it, it ends
  // at what can be paid. A `wanted` above that is cut down to it.
  const int highest = std::max(buys ? int(sheet.terms.cap) : affordable, 1);
  auto picker = amountPicker(sheet.least, highest,
                             sheet.wanted > 0 ? std::min(sheet.wanted, highest) : most, write);
  *isReady = true;
  picker->setCaption("common_10035");
  button->setName("produce");
  // Only the look changes: a press still reaches submit, which tells what is lacking.
  button->setGrayLook(affordable == 0 && !buys);
  button->onPress([sheet, &picker = *picker] { submit(sheet, picker.value()); });
  return column({.gap = 14, .across = Align::Fill},
                {picker, costs, row({.gap = 12}, {button, usually})});
}

}  // namespace kite
