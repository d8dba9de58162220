#include "kite/module/service_module/mall/purchase.h"

#include "kite/kit/parts/costs.h"
#include "kite/kit/screen/alert_manager.h"

namespace kite {

engine::NodeRef buyButton(ItemCount price, std::function<void()> pressed) {
  auto button =
      look::button(getLang("store_buy"), std::move(pressed), {.height = 62, .width = 136});
  setPrice(*button, price);
  return button;
}

std::string itemsText(ItemCount items) {
  return getLang("store_items", items.count, itemThing(items.id).name);
}

void askToBuy(std::string alertName, const std::string& goods, ItemCount price,
              std::function<void()> buy) {
  if (itemThing(price.id).owned < price.count) return doNotEnoughItem(price);
  ask({.name = std::move(alertName),
       .text = getLang("store_ask", colored(goods, COLOR_5), price.count, nameInText(price.id)),
       .yes = std::move(buy)});
}

}  // namespace kite
