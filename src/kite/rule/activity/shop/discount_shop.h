#pragma once
#include "kite/rule/activity/descriptor.h"

namespace kite::activity {

// A row of a discount shop's table as its next purchase: `purchase`, `price`, `saleoff`, `purnum`.
Pack discountPack(const ActivityState& state, Cell row, std::int32_t key);

// A discountPack() for shops that sell a row only while the detail carries it.
Pack offeredPack(const ActivityState& state, Cell row, std::int32_t key);

// The rows of the grade, sorted by a column.
std::vector<Cell> rowsInOrder(const ActivityState& state, std::string_view column);

// A shop whose rows stand in the order of their `rank`. A row that is sold out may give its place
// to a follow-up row.
Offers discountShop();

}  // namespace kite::activity
