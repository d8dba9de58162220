#include "kite/rule/armory/stock.h"

#include <algorithm>

namespace kite {
namespace {

Stock sumOf(const std::vector<WeaponUnit>& lineUp) {
  Stock sum;
  for (const auto& unit : lineUp) sum[unit.id] += unit.amount;
  return sum;
}

}  // namespace

Stock joined(Stock stock, const std::vector<WeaponUnit>& lineUp) {
  for (const auto& unit : lineUp) stock[unit.id] += unit.amount;
  return stock;
}

Stock covering(Stock stock, const std::vector<WeaponUnit>& lineUp) {
  for (const auto& [id, amount] : sumOf(lineUp)) stock[id] = std::max(stock[id], amount);
  return stock;
}

Stock besides(Stock stock, const std::vector<std::vector<WeaponUnit>>& troops,
              std::size_t current) {
  const Stock own = current < troops.size() ? sumOf(troops[current]) : Stock();
  for (std::size_t i = 0; i < troops.size(); ++i) {
    if (i == current) {
      stock = joined(std::move(stock), troops[i]);
      continue;
    }
    for (const auto& unit : troops[i]) {
      const auto held = stock.find(unit.id);
      if (held == stock.end()) {
        stock[unit.id] = unit.amount;
        continue;
      }
      const auto mine = own.find(unit.id);
      held->second = std::max(mine == own.end() ? 0 : mine->second, held->second - unit.amount);
      if (held->second <= 0) stock.erase(held);
    }
  }
  return stock;
}

}  // namespace kite
