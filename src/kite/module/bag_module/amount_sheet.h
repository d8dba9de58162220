#pragma once
#include "engine/box.h"
#include "kite/core/item_count.h"
#include "look/widgets/button.h"

namespace kite {

// Asks how many of an item to use, of at most as many as are given. Fills a dialog.
struct AmountSheet {
  engine::NodeRef node;
  engine::Ref<look::Button> button;
};
AmountSheet amountSheet(ItemCount most, std::function<void(int count)> use);

}  // namespace kite
