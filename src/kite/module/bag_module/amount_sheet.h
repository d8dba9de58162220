#pragma once
#include "engine/box.h"
#include "kite/core/item_count.h"

namespace kite {

// Asks how many of an item to use, of at most as many as are given. Fills a dialog.
engine::NodeRef amountSheet(ItemCount most, std::function<void(int count)> use);

}  // namespace kite
