#pragma once
#include <string>
#include <vector>

#include "kite/core/item_count.h"

namespace kite {

// Shows a pack that costs money, and starts its purchase.
struct MoneyBuyMod {
  std::string title, tips;
  std::vector<ItemCount> items;
  int price = 0;
  int ext = 0, actId = 0, index = 0;  // together they make the tag of the purchase
};

}  // namespace kite
