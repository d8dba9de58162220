#include "kite/module/armory_module/order_sheet.h"

#include "kite/event/recharge.h"
#include "kite/kit/alert_manager.h"
#include "kite/kit/colors.h"
#include "kite/kit/costs.h"
#include "kite/kit/edition.h"
#include "kite/kit/inputs.h"
#include "kite/kit/item_compoment.h"
#include "kite/kit/lang.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/time_text.h"
#include "kite/kit/tips_word_manager.h"
#include "kite/manager/armory_manager.h"
#include "kite/manager/build_manager.h"
#include "kite/manager/owned.h"
#include "kite/manager/role_manager.h"
#include "kite/manager/vip_manager.h"
#include "kite/module/build_module/timed_row.h"
#include "look/widgets/button.h"

namespace kite {

using namespace engine;

NodeRef orderSheet(OrderSheet sheet) {
  std::int64_t affordable = sheet.cap;
  for (const auto& need : needsOf(sheet.price))
    if (need.count > 0)
      affordable = std::min(affordable, ownedAmount(need.kind, need.id) / need.count);

  // In some editions gold stands in for what is short.
  const bool buys = isFanti() || the<Settings>().LANGUAGE == GameDef::JAPAN;
  const int most = int(std::max<std::int64_t>(buys ? sheet.cap : affordable, 1));
  auto costs = stack({});
  auto button = look::button("", {}, {.height = look::measure::hugeButton, .width = 300});
  const auto write = [&costs = *costs, &button = *button, price = sheet.price,
                      time = sheet.pieceTime](int amount) {
    costs.removeChildren();
    costs.add(costStrip(needsOf(price, amount)));
    button.setDetail(formatTime(double(time * amount)), "stopwatch");
  };
  auto picker = amountPicker(1, most, int(std::max<std::int64_t>(affordable, 1)), write);
  button->setText(getLang("armory_produce"));
  button->setGrayLook(affordable == 0 && !buys);  // the press leads to what is short
  button->guard(1);
  button->onPress([=, picker = picker.get(), order = std::move(sheet.order), price = sheet.price] {
    const int amount = picker->value();
    const auto lacking = missing(needsOf(price, amount), ownedAmount);
    if (lacking.empty()) return order(amount, Pay::Items);
    const auto gold = buys ? goldFor(lacking) : std::nullopt;
    if (!gold) return doNotEnoughItem(lacking.front().id);
    ask({.name = "ArmoryClassifyPanel:onSureClick",
         .text = getLang("armory_cost_buy", *gold),
         .yes = [=] { order(amount, Pay::GoldForMissing); },
         .noShowTip = AlertNoShowTips::NO_TIP_TODAY});
  });
  return column({.gap = 14, .across = Lie::Fill}, {picker, costs, row({button})});
}

bool hasOrderPlace(std::int64_t orders) {
  if (orders < the<ArmoryManager>().getListMax()) return true;
  auto& base = the<BuildManager>();
  if (the<ArmoryManager>().getListMax() >= RoleManager::getQueueLimitNum(Queue::ShengChanDL)) {
    the<TipsWordManager>().showKey("armory_produce_list_full");
  } else if (base.isExtraGiveVipGet()) {
    base.reqExtraGiveVipExp();
  } else {
    the<TipsWordManager>().showKey("build_buy_list_tips");
  }
  return false;
}

void showQueue(Box& content, TimerKind kind, const std::vector<ProduceUnit>& orders) {
  auto head =
      make<Label>(getLang("diy_list_info1", orders.size(), the<ArmoryManager>().getListMax()),
                  look::bodyText(look::type::rowTitle));
  std::vector<NodeRef> parts{grow(head)};
  if (VipManager::getNextVipOpen(1) != 0) {
    parts.push_back(look::button(getLang("common_upLable_text"),
                                 [] { open(RechargeMod{.index = 2}); },
                                 {.kind = look::ButtonKind::Blue, .height = 40}));
  }
  content.removeChildren();
  content.add(row({.padding = {14, 8}}, std::move(parts)));
  for (const auto& order : orders) {
    const Thing thing = itemThing(order.weaponId);
    content.add(timedRow(
        {.timer = timerOf(kind, order),
         .asker = "ArmoryProducingCell:onSpeedClick",
         .left = itemIcon({order.weaponId, 0}, 72),
         .title = getQualityRGB(thing.quality) + thing.name + " ×" + std::to_string(order.amount),
         .offers = {Offer::Items, Offer::Gold},
         .waits = order.status == Waiting}));
  }
  if (orders.empty()) content.add(make<Label>(getLang("armory_no_orders"), look::quietText()));
}

}  // namespace kite
