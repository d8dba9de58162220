#pragma once
#include "kite/config/bag/item.h"
#include "kite/config/service/shop.h"
#include "kite/rule/need.h"

namespace kite {

// The gold for which the mall sells all that is short; none when it lacks one of them.
std::optional<std::int64_t> mallPrice(const Needs& missing);

// The gold for one of the goods, for a player of that level.
std::int64_t levelPrice(const ShopCfg& goods, std::int64_t level);

constexpr std::int32_t mostInOnePurchase = 999;
// Whether the item needs no choice and no window of its own to be used.
inline bool canBeUsedAtOnce(const DaoJbiaoCfg& item) {
  return item.use == 1 && item.itemType == 0 && item.batch_use == 1;
}

}  // namespace kite
