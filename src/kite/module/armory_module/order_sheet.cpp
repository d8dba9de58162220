#include "kite/module/armory_module/order_sheet.h"

#include "kite/event/recharge.h"
#include "kite/kit/costs.h"
#include "kite/kit/inputs.h"
#include "kite/kit/lang.h"
#include "kite/kit/module_manager.h"
#include "kite/kit/time_text.h"
#include "kite/kit/tips_word_manager.h"
#include "kite/manager/armory_manager.h"
#include "kite/manager/build_manager.h"
#include "kite/manager/owned.h"
#include "kite/manager/role_manager.h"
#include "kite/manager/vip_manager.h"
#include "look/widgets/button.h"

namespace kite {

using namespace engine;

NodeRef orderSheet(OrderSheet sheet) {
  std::int64_t affordable = sheet.cap;
  for (const auto& need : needsOf(sheet.price))
    if (need.count > 0) affordable = std::min(affordable, ownedAmount(need.kind, need.id) / need.count);

  const int most = int(std::max<std::int64_t>(affordable, 1));
  auto costs = stack({});
  auto button = look::button("", {}, {.height = look::measure::hugeButton, .width = 300});
  const auto write = [&costs = *costs, &button = *button, price = sheet.price,
                      time = sheet.pieceTime](int amount) {
    costs.removeChildren();
    costs.add(costStrip(needsOf(price, amount)));
    button.setDetail(formatTime(double(time * amount)), "stopwatch");
  };
  auto picker = amountPicker(1, most, most, write);
  button->setText(getLang("armory_produce"));
  button->setGrayLook(affordable == 0);  // the press leads to what is short
  button->guard(1);
  button->onPress([picker = picker.get(), order = std::move(sheet.order), price = sheet.price] {
    const auto short_ = missing(needsOf(price, picker->value()), ownedAmount);
    if (!short_.empty()) return doNotEnoughItem(short_.front().id);
    order(picker->value());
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

NodeRef queueHead(std::int64_t orders) {
  auto text = make<Label>(getLang("diy_list_info1", orders, the<ArmoryManager>().getListMax()),
                          look::bodyText(look::type::rowTitle));
  std::vector<NodeRef> parts{grow(text)};
  if (the<VipManager>().getNextVipOpen(1) != 0) {
    parts.push_back(look::button(
        getLang("common_upLable_text"), [] { open(RechargeMod{.index = 2}); },
        {.kind = look::ButtonKind::Blue, .height = 40}));
  }
  return row({.padding = {14, 8}}, std::move(parts));
}

}  // namespace kite
