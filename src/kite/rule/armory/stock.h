#pragma once
#include <map>
#include <vector>

#include "kite/message/troop/formation.h"

// The units that a troop may draw on. In some fights those of other formations count as well.
namespace kite {

using Stock = std::map<std::int32_t, std::int64_t>;  // amounts by unit

// With the units of a line-up beside it.
Stock joined(Stock stock, const std::vector<WeaponUnit>& lineUp);
// At least as many as a line-up holds: its units are part of the stock.
Stock covering(Stock stock, const std::vector<WeaponUnit>& lineUp);
// For one of several troops that are set up side by side: its own units are free for it, those of
// the others are not.
Stock besides(Stock stock, const std::vector<std::vector<WeaponUnit>>& troops, std::size_t current);

}  // namespace kite
