#include "kite/rule/service/mall.h"

#include "kite/config/service/shop.h"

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

}  // namespace kite
