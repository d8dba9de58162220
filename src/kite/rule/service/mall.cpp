/*
 * Prices goods by their ShopCfg rows, either a whole list of needs or one offer at a player's
 * level.
 */
#include "kite/rule/service/mall.h"

namespace kite {

std::optional<std::int64_t> mallPrice(const Needs& missing) {
  std::int64_t sum = 0;
  for (const auto& [kind, id, count] : missing) {
    const auto* offer = kind == NeedKind::Item ? config<ShopCfg>().find(id) : nullptr;
    // One need without an offer leaves the whole list without a price.
    if (!offer) return {};
    sum += count * offer->price;
  }
  return sum;
}

std::int64_t levelPrice(const ShopCfg& goods, std::int64_t level) {
  // From the back, so steps must rise: with steps at 1, 10 and 20, level 15 pays that of 10.
  const auto found = std::find_if(goods.level_price.rbegin(), goods.level_price.rend(),
                                  [level](const auto& step) { return step.level <= level; });
  return found == goods.level_price.rend() ? goods.price : found->price;
}

}  // namespace kite
