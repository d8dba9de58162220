/*
 * Raises each unit's stock to what a line-up holds, first summing slots that share a unit.
 */
#include "kite/rule/armory/stock.h"

#include <algorithm>

namespace kite {

Stock covering(Stock stock, const std::vector<WeaponUnit>& lineUp) {
  Stock held;
  for (const auto& unit : lineUp) held[unit.id] += unit.amount;
  for (const auto& [id, amount] : held) stock[id] = std::max(stock[id], amount);
  return stock;
}

}  // namespace kite
