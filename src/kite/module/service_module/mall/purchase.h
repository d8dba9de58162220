#pragma once
#include "kite/core/item_count.h"
#include "look/widgets/button.h"

namespace kite {

// "Buy" above its price.
engine::NodeRef buyButton(ItemCount price, std::function<void()> pressed);
// "5 × Medal"
std::string itemsText(ItemCount items);
// Asks before buying, or says what is short.
void askToBuy(std::string alertName, const std::string& goods, ItemCount price,
              std::function<void()> buy);

}  // namespace kite
