#pragma once
#include <vector>

#include "kite/core/item_count.h"
#include "kite/rule/bag/item.h"

namespace kite {

// The price in a table row that has a column for each of the five resources; zeros are left out.
template <class Row>
std::vector<ItemCount> resourcePrice(const Row& row) {
  std::vector<ItemCount> price{{GameDef::ITEM_GEM, row.gem},
                               {GameDef::ITEM_IRON, row.iron},
                               {GameDef::ITEM_PETROLEUM, row.petroleum},
                               {GameDef::ITEM_COPPER, row.copper},
                               {GameDef::ITEM_SILICON, row.silicon}};
  std::erase_if(price, [](const ItemCount& one) { return one.count <= 0; });
  return price;
}

}  // namespace kite
