#include "kite/rule/service/mall.h"

#include "kite/rule/rates.h"

namespace kite {

std::optional<std::int64_t> mallPrice(const Needs& missing) {
  std::int64_t sum = 0;
  for (const auto& [kind, id, count] : missing) {
    const auto* offer = kind == NeedKind::Item ? config<ShopCfg>().find(id) : nullptr;
    if (!offer) return {};
    sum += count * offer->price;
  }
  return sum;
}

std::int64_t levelPrice(const ShopCfg& goods, std::int64_t level) {
  const auto found = std::find_if(goods.level_price.rbegin(), goods.level_price.rend(),
                                  [level](const auto& step) { return step.level <= level; });
  return found == goods.level_price.rend() ? goods.price : found->price;
}

std::optional<std::int64_t> cratePrice(std::int32_t resource, std::int64_t count,
                                       std::int64_t level) {
  std::optional<std::int64_t> lowest;
  for (const auto& goods : config<ShopCfg>()) {
    const auto* crate = config<DaoJlibaoCfg>().find(goods.id);
    if (!crate || crate->item_list.size() != 1 || crate->item_list[0].id != resource) continue;
    const auto price =
        divided(count * levelPrice(goods, level), crate->item_list[0].count, Round::Up);
    lowest = std::min(lowest.value_or(price), price);
  }
  return lowest;
}

}  // namespace kite
